#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "gamedata/SequenceUtil.h"
#include "OnCommand.h"
#include "Server.h"

namespace weekly {

using namespace demo;

constexpr int32_t notYet = -2222;
constexpr int32_t takesEquipment = 40, lastPart = 11;

struct Week {
    static constexpr const char* saved = "week";
    int32_t week = -1;
    std::map<int32_t, int32_t> done;
    std::vector<int32_t> taken;
};
int32_t key(int32_t challenge, int32_t part) { return challenge * 1000 + part; }

Week& weekOf(Role& role) {
    auto& own = role.get<Week>();
    int32_t week = (role.server.day() - 1) / 7;
    if (own.week != week) {
        own.week = week;
        own.done.clear();
        own.taken.clear();
    }
    return own;
}
const Value& challenges(const Role& role) { return Period::rows(table("achievement"), role.server.day()); }

// An award has a step for so many tasks that are done.
int32_t tasksDone(const Role& role, int32_t challenge) {
    int32_t count = 0, task = 0;
    for (const Value& row : challenges(role)[challenge]["info"].items())
        count += valueIn(role.get<Week>().done, key(challenge, task++)) >= row.i("amount");
    return count;
}

void add(Role& role, int32_t challenge, int32_t task, int32_t times) {
    const Value& row = challenges(role)[challenge];
    int32_t &done = weekOf(role).done[key(challenge, task)], needed = row["info"][task].i("amount");
    if (done >= needed) return;
    done += times;
    if (done < needed) return;
    role.send(weeklyTaskDone);
    int32_t count = tasksDone(role, challenge);
    if (any(row["award_count"].items(), [&](const Value& step) { return step.i() == count; }))
        role.send(newWeeklyProgress);
}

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

const OnCommand list(listWeeklyChallenges, [](Role& role) {
    WeekState shown;
    int32_t index = 0;
    for (const Value& challenge : challenges(role).items()) {
        auto& tasks = shown.list.emplace_back(WeekState::Tasks{index, {}}).tasks;
        for (const Value& row : challenge["info"].items()) {
            auto task = static_cast<int32_t>(tasks.size());
            int32_t done = weekOf(role).done[key(index, task)];
            tasks.push_back({task, done >= row.i("amount") ? -1 : done});
        }
        auto& steps = shown.awardList.emplace_back(WeekState::Awards{index, {}}).steps;
        for (const Value& step : challenge["award_count"].items())
            if (step.i() <= tasksDone(role, index))
                steps.push_back({step.i(), has(weekOf(role).taken, key(index, step.i()))});
        ++index;
    }
    return shown;
});

const OnCommand claim(claimWeeklyStep, [](Role& role, int32_t challenge, int32_t step) {
    Week& own = weekOf(role);
    const Value& row = challenges(role)[challenge];
    bool isStep = any(row["award_count"].items(), [&](const Value& known) { return known.i() == step; });
    if (!isStep || step > tasksDone(role, challenge)) throw Refused{notYet};
    role.get<Bag>().claim(own.taken, key(challenge, step), row["award_item"], row["award_num"]);
});

const OnCommand handIn(handInForWeek, [](Role& role, int32_t challenge, int32_t task,
                                         const std::vector<OwnSlot>& pieces) {
    const Value& wanted = challenges(role)[challenge]["info"][task];
    if (wanted.isNull()) throw Refused{notYet};
    auto& bag = role.get<Bag>();
    std::vector<int32_t> slots;
    for (const OwnSlot& piece : pieces) slots.push_back(usualSlot(role, piece));
    std::ranges::sort(slots);
    int32_t missing = wanted.i("amount") - weekOf(role).done[key(challenge, task)];
    bool isSound = wanted.i("child") == takesEquipment && !slots.empty() && std::ssize(slots) <= missing &&
                   std::ranges::adjacent_find(slots) == slots.end();
    if (!isSound) throw Refused{notYet};
    for (int32_t seq : slots) {
        const Value& item = table("item")[bag.at(seq).cid];
        bool isWanted = item.i("part") > 0 && item.i("part") <= lastPart && item.i("lvl") == wanted.i("value");
        if (!isWanted || !SequenceUtil::Check(seq, SequenceUtil::sBag)) throw Refused{notYet};
    }
    for (int32_t seq : slots) bag.take(seq, 1, Went::Spent);
    add(role, challenge, task, static_cast<int32_t>(slots.size()));
});

void listDue(const Role& role, DueList& due) {
    const auto& own = role.get<Week>();
    int32_t challenge = 0;
    for (const Value& row : challenges(role).items()) {
        for (const Value& step : row["award_count"].items())
            if (int32_t id = key(challenge, step.i()); step.i() <= tasksDone(role, challenge) && !has(own.taken, id))
                due.add(id, own.week, row["award_item"], row["award_num"]);
        ++challenge;
    }
}
const OnDue awards("本周挑战", {.list = listDue, .begin = [](Role& role) { weekOf(role); }});

}  // namespace weekly
