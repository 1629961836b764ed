// The road of conquest (征服之路): stages of tasks with rewards. When the player has claimed all rewards of a stage,
// the next stage begins.
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "features/goals/road/events.h"
#include "features/goals/road/messages.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "session/events.h"
#include "Skills.h"

namespace road {

using namespace demo;

enum State : int32_t { Open, Claimable, Taken };
constexpr int64_t complete = -1;  // the progress of a finished task, as the client expects it

struct Road {
    static constexpr const char* saved = "road";
    int32_t stage = 1;
    std::map<int32_t, int64_t> counts;  // the progress, by task
    std::map<int32_t, int32_t> tasks;   // 1 for each task whose reward was claimed
    std::map<int32_t, int32_t> prizes;  // by a number of finished tasks: 1 if the prize for it was claimed
};

const Value& tasksOf(const Road& road) { return table("goal_award")["info"][road.stage]; }
const Value& prizesOf(const Road& road) { return table("goal_award")["award"][road.stage]; }

// The progress of a task. Levels and skills that the player already had before this stage count as well.
int64_t countOf(Role& role, const Value& task) {
    int64_t counted = role.get<Road>().counts[task.i("child")];
    auto deed = static_cast<Deed>(task.i("deed"));
    if (deed == Deed::Reached) return std::max<int64_t>(counted, role.record.lvl);
    return deed == Deed::Learned ? std::max(counted, std::ssize(role.get<Skills>().list())) : counted;
}

State stateFor(bool isClaimed, bool isDone) {
    if (isClaimed) return Taken;
    return isDone ? Claimable : Open;
}
// The stage of the player with all its tasks, and the prizes for finishing a number of them.
RoadState stateOf(Role& role) {
    Road& road = role.get<Road>();
    RoadState state{road.stage, {}, {}};
    int32_t doneTasks = 0;
    for (const Value& task : tasksOf(road).items()) {
        int32_t id = task.i("child"), amount = task.i("amount");
        int64_t count = std::min<int64_t>(countOf(role, task), amount);
        bool isDone = count >= amount && role.server.day() >= task.i("open_day");
        if (isDone) ++doneTasks;
        state.info.push_back({id, count, stateFor(road.tasks[id], isDone)});
    }
    for (const Value& prize : prizesOf(road).items()) {
        int32_t neededTasks = prize.i("num");
        state.award.push_back({neededTasks, stateFor(road.prizes[neededTasks], doneTasks >= neededTasks)});
    }
    return state;
}
const OnCommand info(Events::send_zhengfu_infos, [](Role& role) { return stateOf(role); });

// Begins the next stage if all rewards of this one were claimed and there is another one.
void goOn(Role& role) {
    Road& road = role.get<Road>();
    RoadState current = stateOf(role);
    auto isTaken = [](const auto& part) { return part.state == Taken; };
    if (!std::ranges::all_of(current.info, isTaken) || !std::ranges::all_of(current.award, isTaken)) return;
    if (table("goal_award")["info"][road.stage + 1].isNull()) return;
    ++road.stage;
    road.counts.clear();
    road.tasks.clear();
    road.prizes.clear();
}

// Gives the reward of the row whose column `key` has the value `id`, and stores in `taken` that it was claimed.
void take(Role& role, const Value& rows, const char* key, int32_t id, std::map<int32_t, int32_t>& taken) {
    for (const Value& row : rows.items())
        if (row.i(key) == id) return role.get<Bag>().claim(taken[id], 1, row["award_item"], row["award_num"]);
}

// Claims the reward of a task, or, if `task` is 0, the prize for a number of finished tasks. This number is `prize`.
const OnCommand claim(Events::send_zhengfu_award, [](Role& role, int32_t task, int32_t prize) {
    Road& road = role.get<Road>();
    RoadState state = stateOf(role);
    auto isClaimable = [](const auto& rewards, int32_t id) {
        return any(rewards, [id](const auto& reward) { return reward.id == id && reward.state == Claimable; });
    };
    bool isDue = task ? isClaimable(state.info, task) : isClaimable(state.award, prize);
    if (!isDue) throw Refused{Texts::conditionsNotMet};
    if (task) take(role, tasksOf(road), "child", task, road.tasks);
    else take(role, prizesOf(road), "num", prize, road.prizes);
    goOn(role);
});

// Counts what the player does for the unfinished tasks of his stage, and tells his client the progress.
const OnDeed count([](Role& role, Deed deed, int32_t what, int32_t times) {
    Road& road = role.get<Road>();
    for (const Value& task : tasksOf(road).items()) {
        int32_t id = task.i("child");
        int64_t wanted = task.i("amount");
        int64_t& progress = road.counts[id];
        if (progress >= wanted) continue;
        bool hasChanged = counts(task, deed, what, times, progress);  // adds the deed if the task asks for it
        if (hasChanged) role.send(newRoadProgress, id, progress < wanted ? progress : complete);
    }
});

const OnActivity road(XinHuoDongGanS::ZhengFuZhiLuId, OnActivity::never);

}  // namespace road
