// Weekly challenges: each consists of several tasks, and the player gets a reward for certain numbers of finished
// tasks.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "gamedata/SequenceUtil.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace weekly {

using namespace demo;

constexpr int32_t handInEquipment = 40;  // the kind of task for which the player hands in equipment
constexpr int32_t lastPart = 11;         // of the equipment that counts for it

// The progress of a player in one week, which is counted from the opening of the server.
struct Week {
    static constexpr const char* saved = "week";
    int32_t week = -1;
    std::map<int32_t, int32_t> done;  // the progress, by key() of the task
    std::vector<int32_t> taken;       // the claimed rewards, as key() of the challenge and the step
};
// A number for a task of a challenge, or for a step. A step is a number of finished tasks for which there is a reward.
int32_t key(int32_t challenge, int32_t taskOrStep) { return challenge * 1000 + taskOrStep; }

Week& weekOf(Role& role) {
    auto& thisWeek = role.get<Week>();
    int32_t week = (role.server.day() - 1) / 7;
    if (thisWeek.week != week) {
        thisWeek.week = week;
        thisWeek.done.clear();
        thisWeek.taken.clear();
    }
    return thisWeek;
}
const Value& challenges(const Role& role) { return Period::rows(table("achievement"), role.server.day()); }

// Returns how many tasks of a challenge the player has finished.
int32_t tasksDone(const Role& role, int32_t challenge) {
    const auto& done = role.get<Week>().done;
    int32_t count = 0, task = 0;
    for (const Value& row : challenges(role)[challenge]["info"].items()) {
        if (valueIn(done, key(challenge, task)) >= row.i("amount")) ++count;
        ++task;
    }
    return count;
}

// Adds progress to a task. The client is told when the task is done, and when this earns a reward.
void add(Role& role, int32_t challenge, int32_t task, int32_t times) {
    const Value& row = challenges(role)[challenge];
    int32_t& done = weekOf(role).done[key(challenge, task)];
    int32_t needed = row["info"][task].i("amount");
    if (done >= needed) return;
    done += times;
    if (done < needed) return;
    role.send(weeklyTaskDone);
    int32_t count = tasksDone(role, challenge);
    bool isStep = any(row["award_count"].items(), [&](const Value& step) { return step.i() == count; });
    if (isStep) role.send(newWeeklyProgress);
}

// Calls f(challenge, task) for all tasks.
template <class F> void eachTask(const Value& rows, F f) {
    for (int32_t challenge = 0; challenge < static_cast<int32_t>(rows.size()); ++challenge)
        for (int32_t task = 0; task < static_cast<int32_t>(rows[challenge]["info"].size()); ++task) f(challenge, task);
}

const OnDeed count([](Role& role, Deed deed, int32_t what, int32_t times) {
    const Value& rows = challenges(role);
    eachTask(rows, [&](int32_t challenge, int32_t task) {
        const Value& row = rows[challenge]["info"][task];
        if (row.b("boss") && !table("robot")[what].i("boss")) return;
        if (isCalled(deed, row["deed"].view())) add(role, challenge, task, times);
    });
});

// Returns the player's progress in the tasks of one challenge, for the client. The progress of a finished task is -1.
WeekState::Tasks tasksOf(Role& role, int32_t challenge, const Value& rows) {
    constexpr int32_t finished = -1;
    WeekState::Tasks state{challenge, {}};
    for (const Value& row : rows.items()) {
        auto task = static_cast<int32_t>(state.tasks.size());
        int32_t done = weekOf(role).done[key(challenge, task)];
        state.tasks.push_back({task, done >= row.i("amount") ? finished : done});
    }
    return state;
}
// Each challenge has rewards for certain numbers of finished tasks, which are called steps. This lists the steps that
// the player has reached, and whether he has claimed their rewards.
WeekState::Awards stepsOf(Role& role, int32_t challenge, const Value& steps) {
    WeekState::Awards state{challenge, {}};
    for (const Value& step : steps.items()) {
        bool isClaimed = has(weekOf(role).taken, key(challenge, step.i()));
        if (step.i() <= tasksDone(role, challenge)) state.steps.push_back({step.i(), isClaimed});
    }
    return state;
}
const OnCommand list(listWeeklyChallenges, [](Role& role) {
    WeekState state;
    int32_t challenge = 0;
    for (const Value& row : challenges(role).items()) {
        state.list.push_back(tasksOf(role, challenge, row["info"]));
        state.awardList.push_back(stepsOf(role, challenge, row["award_count"]));
        ++challenge;
    }
    return state;
});

// Claims the reward for a number of finished tasks.
const OnCommand claim(claimWeeklyStep, [](Role& role, int32_t challenge, int32_t step) {
    Week& thisWeek = weekOf(role);
    const Value& row = challenges(role)[challenge];
    bool isStep = any(row["award_count"].items(), [&](const Value& known) { return known.i() == step; });
    if (!isStep || step > tasksDone(role, challenge)) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().claim(thisWeek.taken, key(challenge, step), row["award_item"], row["award_num"]);
});

// Refuses a piece of equipment that the player can't hand in for the task. It must lie in his bag and have the level
// that the task requires.
void mustBeWanted(Role& role, const Value& task, int32_t seq) {
    const Value& item = table("item")[role.get<Bag>().at(seq).cid];
    int32_t part = item.i("part");
    bool isWanted = part > 0 && part <= lastPart && item.i("lvl") == task.i("value");
    bool isInBag = SequenceUtil::Check(seq, SequenceUtil::sBag);
    if (!isWanted || !isInBag) throw Refused{Texts::conditionsNotMet};
}
using Pieces = std::vector<OwnSlot>;
// Hands in equipment for a task, at most as many pieces as the task still needs.
const OnCommand handIn(handInForWeek, [](Role& role, int32_t challenge, int32_t task, const Pieces& pieces) {
    const Value& row = challenges(role)[challenge]["info"][task];
    if (row.isNull()) throw Refused{Texts::conditionsNotMet};
    std::vector<int32_t> slots;
    for (const OwnSlot& piece : pieces) slots.push_back(usualSlot(role, piece));
    std::ranges::sort(slots);
    bool isAnyNamedTwice = std::ranges::adjacent_find(slots) != slots.end();
    int32_t missing = row.i("amount") - weekOf(role).done[key(challenge, task)];
    bool isPossibleCount = !slots.empty() && std::ssize(slots) <= missing;
    bool isForEquipment = row.i("child") == handInEquipment;
    if (!isForEquipment || !isPossibleCount || isAnyNamedTwice) throw Refused{Texts::conditionsNotMet};
    for (int32_t seq : slots) mustBeWanted(role, row, seq);
    for (int32_t seq : slots) role.get<Bag>().take(seq, 1, Went::Spent);
    add(role, challenge, task, static_cast<int32_t>(slots.size()));
});

// Lists the rewards of all reached steps that weren't claimed.
void listDue(const Role& role, DueList& due) {
    const auto& thisWeek = role.get<Week>();
    int32_t challenge = 0;
    for (const Value& row : challenges(role).items()) {
        for (const Value& step : row["award_count"].items()) {
            int32_t id = key(challenge, step.i());
            bool isReached = step.i() <= tasksDone(role, challenge);
            if (isReached && !has(thisWeek.taken, id)) due.add(id, thisWeek.week, row["award_item"], row["award_num"]);
        }
        ++challenge;
    }
}
const OnDue awards("本周挑战", {.list = listDue, .begin = [](Role& role) { weekOf(role); }});

}  // namespace weekly
