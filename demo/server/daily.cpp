// The daily task: one at a time, a few times a day.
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
constexpr int32_t refusedCode = -1;
enum Claim : int32_t { Double, Triple };

struct Daily {
    static constexpr const char* saved = "daily";
    explicit Daily(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, done, bought, claimed, missed); }

    // What the character is given: the highest task of the table that is for him.
    int32_t task() const {
        int32_t best = 0;
        for (const Value::Field& row : table("t_routine").fields())
            if (row.value["accept"].i("min_level") <= role.record.lvl) best = std::max(best, row.key.i());
        return best;
    }
    void beginDay() {
        int32_t today = role.server.date(), before = std::exchange(day, today);
        if (before == today) return;
        done += isFrom(before);
        missed = leftOut(before, today, done, table("entrust").i("max_accept"));
        bought = std::clamp(left(), 0, bought);  // those that he hasn't used stay his
        done = 0;
    }
    // The one that he has counts for the day on which he has taken it, whenever he hands it in.
    bool isFrom(int32_t date) const {
        const Tasks& tasks = role.get<Tasks>();
        auto open = tasks.ofType(TaskTrackItemVO::T_routine);
        return open && tasks.dayOf(open->id) == date;
    }
    int32_t left() const { return table("entrust").i("max_accept") + bought - done; }
    DailyState state() {
        beginDay();
        auto open = role.get<Tasks>().ofType(TaskTrackItemVO::T_routine);
        if (open) return {open->id, open->state, done, bought};
        return {task(), TaskTrackItemVO::ACCEPT, done, bought};
    }

    Role& role;
    int32_t day = 0, done = 0, bought = 0;
    int32_t claimed = 0;  // the last one, whose reward can still grow
    int32_t missed = 0;   // yesterday
};

const OnMissed rest(Missed::TaskSeries, {.runs =
                                             [](Role& role) {
                                                 auto& daily = role.get<Daily>();
                                                 daily.beginDay();
                                                 return daily.task() ? daily.missed : 0;
                                             },
                                         .task = [](Role& role) { return role.get<Daily>().task(); }});

const OnCommand ask(askDailyTasks, [](Role& role, int32_t) { return role.get<Daily>().state(); });

// The privileged get it three times with the task, whichever button they tap.
bool hasAll(const Role& role) { return privilegeOf(role).b("chumo_double"); }
const OnCommand claimMore(claimDailyTask, [](Role& role, int32_t task, Claim times) {
    Daily& daily = role.get<Daily>();
    if (hasAll(role) && !daily.claimed) return;
    if (!task || task != daily.claimed || times < Double || times > (hasAll(role) ? Triple : Double))
        throw Refused{refusedCode};
    if (!hasAll(role)) role.get<Bag>().spend(coins, table("entrust").i("double_coupon"));
    daily.claimed = 0;
    for (int32_t more = Double; more <= times; ++more) reward(role, Definitions::getTask(task));
});

const OnCommand buy(Events::s_buyRichangnum, [](Role& role) {
    Daily& daily = role.get<Daily>();
    daily.beginDay();
    const Value& rules = table("entrust");
    if (daily.bought >= rules.i("buy_count")) throw Refused{refusedCode};
    role.get<Bag>().spend(ingots, rules.i("buy_gold") + daily.bought * rules.i("add_gold"));
    ++daily.bought;
});

const OnCommand finish(Events::yijianwancheng, [](Role& role) {
    Daily& daily = role.get<Daily>();
    daily.beginDay();
    const Value& price = table("entrust")["bind_gold"];
    Tasks& tasks = role.get<Tasks>();
    bool mayFinish = privilegeOf(role).b("chumo_wancheng") || role.record.lvl >= table("entrust").i("wancheng_level");
    if (!daily.task() || !mayFinish || daily.left() <= 0 || tasks.ofType(TaskTrackItemVO::T_routine))
        throw Refused{refusedCode};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    tasks.take(daily.task());
    tasks.finish(daily.task());
});

const OnTask rounds(TaskTrackItemVO::T_routine, [](Role& role, int32_t task, bool isDone) {
    Daily& daily = role.get<Daily>();
    daily.beginDay();
    if (isDone) {
        daily.done += daily.isFrom(daily.day);
        daily.claimed = hasAll(role) ? 0 : task;
        for (int32_t more = Double; hasAll(role) && more <= Triple; ++more) reward(role, Definitions::getTask(task));
    } else if (task != daily.task() || daily.left() <= 0) throw Refused{refusedCode};
});

}  // namespace daily
