// The loop tasks (循环任务): as soon as the player has handed in the task of an NPC, he can take the next one. Each NPC
// gives a limited number of tasks a day.
#include "Asked.h"
#include "Bag.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/TaskTrackItemVO.h"
#include "OnCommand.h"
#include "Server.h"
#include "Tasks.h"
#include "world/player/events.h"

namespace loops {

using namespace demo;

using Task = TaskTrackItemVO;

constexpr int32_t failed = -1;

const Value& rules(int32_t npc) { return table("loop_award")[npc]; }
int32_t npcOf(int32_t task) { return Definitions::getTask(task)["accept"].i("talk"); }

struct Loops {
    static constexpr const char* saved = "loops";
    explicit Loops(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, rounds); }

    // Counts the rounds of a player. Each finished task is a round. Players with a high privilege can claim an extra
    // reward for each round.
    struct Rounds {
        int32_t done = 0;      // today
        int32_t rewarded = 0;  // rounds whose extra reward was claimed
    };
    void beginDay() {
        if (role.server.updateDay(day)) rounds.clear();
    }
    Rounds& of(int32_t npc) {
        beginDay();
        return rounds[npc];
    }
    // Counts a finished task. `takenOn` is the date on which the player had taken it. A task of yesterday doesn't use
    // up a round of today, but it still gives the extra reward. The player can claim `done - rewarded` of them.
    void count(int32_t npc, int32_t takenOn) {
        Rounds& today = of(npc);
        if (takenOn == day) ++today.done;
        else --today.rewarded;
    }
    bool isDoneForToday(int32_t npc) { return of(npc).done >= rules(npc).i("day_count"); }

    // Returns the number of rounds, and the task that the player has from this NPC. If he has none, it is the next task
    // that he can take; 0 if the NPC has no tasks.
    LoopDone state(int32_t npc) {
        LoopDone state{.npc = npc, .most = rules(npc).i("day_count"), .done = of(npc).done, .state = Task::ACCEPT};
        std::vector<int32_t> tasks;
        for (const Value::Field& row : table("t_loop").fields())
            if (npcOf(row.key.i()) == npc) tasks.push_back(row.key.i());
        if (tasks.empty()) return state;
        state.task = tasks[static_cast<size_t>(state.done) % tasks.size()];
        for (const TaskState& task : role.get<Tasks>().list()) {
            bool isLoop = task.id / 100000000 == Task::T_loop;
            if (!isLoop || npcOf(task.id) != npc) continue;
            state.task = task.id;
            state.state = task.state;
        }
        return state;
    }

    Role& role;
    int32_t day = 0;
    std::map<int32_t, Rounds> rounds;  // by NPC
};

const OnCommand list(Events::S_set_Loop, [](Role& role) {
    std::vector<LoopState> loops;
    if (role.record.lvl < table("loop_award").i("open_level")) return loops;
    for (const Value::Field& row : table("loop_award").fields()) {
        int32_t npc = row.key.i();
        if (!npc) continue;  // not an NPC, but the field "open_level"
        LoopDone loop = role.get<Loops>().state(npc);
        loops.push_back({npc, loop.task, loop.state, loop.done});
    }
    return loops;
});

// The player pays to finish the next task at once.
const OnCommand finish(Events::S_get_Loop, [](Role& role, Known<"loop_award"> npc) {
    auto& loops = role.get<Loops>();
    const Value& price = rules(npc)["bind_gold"];
    LoopDone loop = loops.state(npc);
    bool hasNextTask = loop.task && !loops.isDoneForToday(npc) && loop.state <= Task::ACCEPT;
    if (price.isNull() || !hasNextTask) throw Refused{failed};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    role.get<Tasks>().take(loop.task);
    role.get<Tasks>().finish(loop.task);
    return loops.state(npc);
});

// The extra rewards that weren't claimed yet.
bool hasExtraReward(const Role& role, const Loops::Rounds& rounds) {
    return privilegeOf(role).b("birnal_double") && rounds.rewarded < rounds.done;
}
Value extraCounts(int32_t npc, const Loops::Rounds& rounds) {
    Value counts;
    for (const Value& count : rules(npc)["award_num"].items()) counts.push(count.i() * (rounds.done - rounds.rewarded));
    return counts;
}
const OnCommand claim(Events::lingquloop, [](Role& role, Known<"loop_award"> npc) {
    auto& rounds = role.get<Loops>().of(npc);
    if (!hasExtraReward(role, rounds)) throw Refused{failed};
    role.get<Bag>().claim(rounds.rewarded, rounds.done, rules(npc)["award_item"], extraCounts(npc, rounds));
});

// Runs when the player takes a loop task or hands it in. He can only take the one whose turn it is.
const OnTask turns(Task::T_loop, [](Role& role, int32_t task, bool isDone) {
    auto& loops = role.get<Loops>();
    int32_t npc = npcOf(task);
    if (isDone) {
        loops.count(npc, role.get<Tasks>().dayOf(task));
        return;
    }
    if (loops.isDoneForToday(npc) || loops.state(npc).task != task) throw Refused{failed};
});

// Extra rewards that the player hasn't claimed until midnight are sent by mail.
void listDue(const Role& role, DueList& due) {
    for (const auto& [npc, rounds] : role.get<Loops>().rounds)
        if (hasExtraReward(role, rounds))
            due.add(npc, role.server.date(), rules(npc)["award_item"], extraCounts(npc, rounds));
}
const OnDue extra("循环任务", {.list = listDue, .begin = [](Role& role) { role.get<Loops>().beginDay(); }});

}  // namespace loops
