// The road of conquest: whoever has taken all of a stage goes on to the next one.
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "features/goals/road/events.h"
#include "features/goals/road/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Server.h"
#include "session/events.h"
#include "Skills.h"

namespace road {

using namespace demo;

enum State : int32_t { Open, Claimable, Taken };
constexpr int32_t notYet = -2222;
constexpr int64_t complete = -1;

struct Road {
    static constexpr const char* saved = "road";
    int32_t stage = 1;
    std::map<int32_t, int64_t> counts;         // by task
    std::map<int32_t, int32_t> tasks, prizes;  // what was taken
};

const Value& tasksOf(const Road& road) { return table("goal_award")["info"][road.stage]; }
const Value& prizesOf(const Road& road) { return table("goal_award")["award"][road.stage]; }

// What he has reached already counts in each stage.
int64_t countOf(Role& role, const Value& task) {
    int64_t counted = role.get<Road>().counts[task.i("child")];
    auto deed = static_cast<Deed>(task.i("deed"));
    if (deed == Deed::Reached) return std::max<int64_t>(counted, role.record.lvl);
    return deed == Deed::Learned ? std::max(counted, std::ssize(role.get<Skills>().list())) : counted;
}

RoadState stateOf(Role& role) {
    Road& road = role.get<Road>();
    RoadState state{road.stage, {}, {}};
    int32_t done = 0;
    for (const Value& task : tasksOf(road).items()) {
        int32_t id = task.i("child");
        int64_t count = std::min<int64_t>(countOf(role, task), task.i("amount"));
        bool isDone = count >= task.i("amount") && role.server.day() >= task.i("open_day");
        done += isDone;
        state.info.push_back({id, count, road.tasks[id] ? Taken : isDone ? Claimable : Open});
    }
    for (const Value& prize : prizesOf(road).items()) {
        int32_t needs = prize.i("num");
        state.award.push_back({needs, road.prizes[needs] ? Taken : done >= needs ? Claimable : Open});
    }
    return state;
}
const OnCommand info(Events::send_zhengfu_infos, [](Role& role) { return stateOf(role); });

void goOn(Role& role) {
    Road& road = role.get<Road>();
    RoadState now = stateOf(role);
    auto isTaken = [](const auto& part) { return part.state == Taken; };
    if (!std::ranges::all_of(now.info, isTaken) || !std::ranges::all_of(now.award, isTaken)) return;
    if (table("goal_award")["info"][road.stage + 1].isNull()) return;
    ++road.stage;
    road.counts.clear();
    road.tasks.clear();
    road.prizes.clear();
}

void take(Role& role, const Value& rows, const char* key, int32_t id, std::map<int32_t, int32_t>& taken) {
    for (const Value& row : rows.items())
        if (row.i(key) == id) return role.get<Bag>().claim(taken[id], 1, row["award_item"], row["award_num"]);
}

// One of the two is 0.
const OnCommand claim(Events::send_zhengfu_award, [](Role& role, int32_t task, int32_t prize) {
    Road& road = role.get<Road>();
    RoadState state = stateOf(role);
    auto isDue = [](const auto& parts, int32_t id) {
        return any(parts, [id](const auto& now) { return now.id == id && now.state == Claimable; });
    };
    if (!(task ? isDue(state.info, task) : isDue(state.award, prize))) throw Refused{notYet};
    if (task) take(role, tasksOf(road), "child", task, road.tasks);
    else take(role, prizesOf(road), "num", prize, road.prizes);
    goOn(role);
});

const OnDeed count([](Role& role, Deed deed, int32_t what, int32_t times) {
    Road& road = role.get<Road>();
    for (const Value& task : tasksOf(road).items()) {
        int64_t& counted = road.counts[task.i("child")];
        int64_t before = counted, wanted = task.i("amount");
        if (before >= wanted || !counts(task, deed, what, times, counted)) continue;
        role.send(newRoadProgress, task.i("child"), counted < wanted ? counted : complete);
    }
});

const OnActivity road(XinHuoDongGanS::ZhengFuZhiLuId, OnActivity::never);

}  // namespace road
