// The daily task (日常任务): the player does the same task several times a day. After each time he can pay to get the
// reward twice.
#include "Bag.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/messages.h"
#include "features/welfare/retrieval/Missed.h"
#include "gamedata/TaskTrackItemVO.h"
#include "OnCommand.h"
#include "OnMissed.h"
#include "Server.h"
#include "Tasks.h"

namespace daily {

using namespace demo;

constexpr int32_t ingots = 1, coins = 4;
constexpr int32_t notAllowed = -1;
// How often the player gets the reward of a task in all. He has already got it once when he finished the task.
enum Claim : int32_t { Double, Triple };

const Value& rules() { return table("entrust"); }

struct Daily {
    static constexpr const char* saved = "daily";
    explicit Daily(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done, bought, claimed, missed); }

    // The last task in the table for which the player's level is high enough, or 0.
    int32_t task() const {
        int32_t lastTask = 0;
        for (const Value::Field& row : table("t_routine").fields())
            if (row.value["accept"].i("min_level") <= role.record.lvl) lastTask = std::max(lastTask, row.key.i());
        return lastTask;
    }
    // The task that the player has accepted and not finished, or nothing.
    std::optional<TaskState> acceptedTask() const { return role.get<Tasks>().ofType(TaskTrackItemVO::T_routine); }

    // Resets the numbers when a new day has begun.
    void beginDay() {
        int32_t today = role.server.date(), lastDay = day;
        if (lastDay == today) return;
        day = today;
        if (isFrom(lastDay)) ++done;  // an accepted task counts for the day on which the player has accepted it
        missed = leftOut(lastDay, today, done, rules().i("max_accept"));
        bought = std::clamp(timesLeft(), 0, bought);  // unused times that were bought don't expire
        done = 0;
    }
    // True if the player has accepted his task on this day.
    bool isFrom(int32_t date) const {
        auto accepted = acceptedTask();
        return accepted && role.get<Tasks>().dayOf(accepted->id) == date;
    }
    int32_t timesLeft() const { return rules().i("max_accept") + bought - done; }
    DailyState state() {
        beginDay();
        auto accepted = acceptedTask();
        if (accepted) return {accepted->id, accepted->state, done, bought};
        return {task(), TaskTrackItemVO::ACCEPT, done, bought};
    }

    Role& role;
    int32_t day = 0;      // the date to which the other numbers belong
    int32_t done = 0;     // how often the player has done the task on that day
    int32_t bought = 0;   // how many additional times he has bought
    int32_t claimed = 0;  // the last finished task, if he can still get its reward again. Otherwise 0
    int32_t missed = 0;   // how many of yesterday's times he hasn't used
};

int32_t missedRuns(Role& role) {
    auto& daily = role.get<Daily>();
    daily.beginDay();
    return daily.task() ? daily.missed : 0;
}
const OnMissed missedTasks(Missed::TaskSeries,
                           {.runs = missedRuns, .task = [](Role& role) { return role.get<Daily>().task(); }});

const OnCommand ask(askDailyTasks, [](Role& role, int32_t) { return role.get<Daily>().state(); });

// Players with a certain privilege get the reward three times when they finish the task.
bool getsTripleReward(const Role& role) { return privilegeOf(role).b("chumo_double"); }
// Gives the reward of a finished task again: once for Double, twice for Triple.
void rewardAgain(Role& role, int32_t task, Claim times) {
    for (int32_t more = Double; more <= times; ++more) reward(role, Definitions::getTask(task));
}
// The player gets the reward of the last finished task again. Without the privilege he pays coins and can get it only
// once more. With the privilege it is free: he has usually got the triple reward when he finished the task, and nothing
// is left to claim. Only if he got the privilege after that, he can still claim it here.
const OnCommand claimMore(claimDailyTask, [](Role& role, int32_t task, Claim times) {
    Daily& daily = role.get<Daily>();
    bool hasPrivilege = getsTripleReward(role);
    bool hasGotTripleReward = hasPrivilege && !daily.claimed;
    if (hasGotTripleReward) return;
    Claim most = hasPrivilege ? Triple : Double;
    bool isLastTask = task && task == daily.claimed;
    if (!isLastTask || times < Double || times > most) throw Refused{notAllowed};
    if (!hasPrivilege) role.get<Bag>().spend(coins, rules().i("double_coupon"));
    daily.claimed = 0;
    rewardAgain(role, task, times);
});

// Buys another time for today. The price rises each time.
const OnCommand buy(Events::s_buyRichangnum, [](Role& role) {
    Daily& daily = role.get<Daily>();
    daily.beginDay();
    if (daily.bought >= rules().i("buy_count")) throw Refused{notAllowed};
    role.get<Bag>().spend(ingots, rules().i("buy_gold") + daily.bought * rules().i("add_gold"));
    ++daily.bought;
});

// Completes the task at once, without accepting it before. That needs a privilege or a certain level.
const OnCommand finishAtOnce(Events::yijianwancheng, [](Role& role) {
    Daily& daily = role.get<Daily>();
    daily.beginDay();
    bool hasLevel = role.record.lvl >= rules().i("wancheng_level");
    bool mayFinish = hasLevel || privilegeOf(role).b("chumo_wancheng");
    bool isOffered = daily.task() && daily.timesLeft() > 0 && !daily.acceptedTask();
    if (!mayFinish || !isOffered) throw Refused{notAllowed};
    const Value& price = rules()["bind_gold"];
    role.get<Bag>().spend(price[0].i(), price[1].i());
    Tasks& tasks = role.get<Tasks>();
    tasks.take(daily.task());
    tasks.finish(daily.task());
});

// Runs when the player accepts the task, and again, with `isDone`, when he has finished it. Throws Refused if he can't
// accept it.
const OnTask acceptOrFinish(TaskTrackItemVO::T_routine, [](Role& role, int32_t task, bool isDone) {
    Daily& daily = role.get<Daily>();
    daily.beginDay();
    if (!isDone) {
        if (task != daily.task() || daily.timesLeft() <= 0) throw Refused{notAllowed};
        return;
    }
    if (daily.isFrom(daily.day)) ++daily.done;  // beginDay() has counted a task that was accepted on an earlier day
    bool hasPrivilege = getsTripleReward(role);
    daily.claimed = hasPrivilege ? 0 : task;
    if (hasPrivilege) rewardAgain(role, task, Triple);
});

}  // namespace daily
