// Tasks that an NPC has again as soon as the last one was handed in, so many times a day.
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

constexpr int32_t refusedCode = -1;

const Value& rules(int32_t npc) { return table("loop_award")[npc]; }
int32_t giverOf(int32_t task) { return Definitions::getTask(task)["accept"].i("talk"); }

struct Loops {
    static constexpr const char* saved = "loops";
    explicit Loops(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, rounds); }

    struct Rounds {
        int32_t done = 0, rewarded = 0;  // today, and how many of them brought the reward of the privileged
    };
    void beginDay() {
        if (role.server.updateDay(day)) rounds.clear();
    }
    Rounds& of(int32_t npc) {
        beginDay();
        return rounds[npc];
    }
    // One of yesterday brings what it would have brought then, and leaves all rounds of today.
    void count(int32_t npc, int32_t taken) {
        Rounds& today = of(npc);
        if (taken == day) ++today.done;
        else --today.rewarded;
    }
    bool isOver(int32_t npc) { return of(npc).done >= rules(npc).i("day_count"); }

    // The one that he has, or else the next in turn.
    LoopDone state(int32_t npc) {
        LoopDone state{npc, rules(npc).i("day_count"), of(npc).done, 0, Task::ACCEPT};
        std::vector<int32_t> all;
        for (const Value::Field& row : table("t_loop").fields())
            if (giverOf(row.key.i()) == npc) all.push_back(row.key.i());
        if (all.empty()) return state;
        state.task = all[static_cast<size_t>(state.done) % all.size()];
        for (const TaskState& task : role.get<Tasks>().list())
            if (task.id / 100000000 == Task::T_loop && giverOf(task.id) == npc) {
                state.task = task.id;
                state.state = task.state;
            }
        return state;
    }

    Role& role;
    int32_t day = 0;
    std::map<int32_t, Rounds> rounds;
};

const OnCommand all(Events::S_set_Loop, [](Role& role) {
    std::vector<LoopState> loops;
    if (role.record.lvl < table("loop_award").i("open_level")) return loops;
    for (const Value::Field& row : table("loop_award").fields())
        if (int32_t npc = row.key.i()) {
            LoopDone loop = role.get<Loops>().state(npc);
            loops.push_back({npc, loop.task, loop.state, loop.done});
        }
    return loops;
});

const OnCommand finish(Events::S_get_Loop, [](Role& role, Known<"loop_award"> npc) {
    auto& loops = role.get<Loops>();
    const Value& price = rules(npc)["bind_gold"];
    LoopDone loop = loops.state(npc);
    bool canBePaid = !price.isNull() && loop.task && !loops.isOver(npc) && loop.state <= Task::ACCEPT;
    if (!canBePaid) throw Refused{refusedCode};
    role.get<Bag>().spend(price[0].i(), price[1].i());
    role.get<Tasks>().take(loop.task);
    role.get<Tasks>().finish(loop.task);
    return loops.state(npc);
});

// What the rounds bring the privileged besides, as many as haven't yet.
Value extrasOf(int32_t npc, const Loops::Rounds& rounds) {
    Value counts;
    for (const Value& count : rules(npc)["award_num"].items()) counts.push(count.i() * (rounds.done - rounds.rewarded));
    return counts;
}
const OnCommand claim(Events::lingquloop, [](Role& role, Known<"loop_award"> npc) {
    auto& rounds = role.get<Loops>().of(npc);
    if (!privilegeOf(role).b("birnal_double") || rounds.rewarded >= rounds.done) throw Refused{refusedCode};
    role.get<Bag>().claim(rounds.rewarded, rounds.done, rules(npc)["award_item"], extrasOf(npc, rounds));
});

const OnTask turns(Task::T_loop, [](Role& role, int32_t task, bool isDone) {
    auto& loops = role.get<Loops>();
    int32_t npc = giverOf(task);
    if (isDone) loops.count(npc, role.get<Tasks>().dayOf(task));
    else if (loops.isOver(npc) || loops.state(npc).task != task) throw Refused{refusedCode};
});

void listDue(const Role& role, DueList& due) {
    for (const auto& [npc, rounds] : role.get<Loops>().rounds)
        if (privilegeOf(role).b("birnal_double") && rounds.rewarded < rounds.done)
            due.add(npc, role.server.date(), rules(npc)["award_item"], extrasOf(npc, rounds));
}
const OnDue extra("循环任务", {.list = listDue, .begin = [](Role& role) { role.get<Loops>().beginDay(); }});

}  // namespace loops
