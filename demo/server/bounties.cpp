// Bounties: three on the board, each of a grade, some a day. The board can be changed for another one.
#include "Bag.h"
#include "features/tasks/bounty/events.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/TaskTrackItemVO.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Server.h"
#include "session/events.h"
#include "session/messages.h"
#include "Tasks.h"

namespace bounties {

using namespace demo;

using Task = TaskTrackItemVO;

constexpr int32_t ingots = 1;
constexpr int32_t refusedCode = -1, noneLeft = -2102, allTaken = 212358;
constexpr size_t places = 3;

const Value& rules() { return table("token"); }

struct Bounties {
    static constexpr const char* saved = "bounties";
    explicit Bounties(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(offers, day, period, free, refreshed, done, claimed); }

    // A new day, and what was earned meanwhile.
    void catchUp() {
        if (role.server.updateDay(day)) refreshed = done = 0;
        int32_t current = role.server.seconds() / rules().i("free_time"),
                earned = current - std::exchange(period, current);
        free = std::clamp(free + earned, 0, rules().i("max_free"));  // the clock may have been ahead
        if (offers.empty()) draw();
    }

    // What was accepted stays on the board, also when it is done, until its reward was claimed.
    bool isHis(const Bounty& offer) const {
        int32_t state = stateOf(offer);
        return state == Task::ACCEPTED || state == Task::DELIVER;
    }
    // The better the grade, the seldomer it comes.
    void draw() {
        std::vector<int32_t> ids;
        std::vector<double> chances;
        for (const Value::Field& row : table("t_branch").fields())
            if (isFor(row.value["accept"])) {
                ids.push_back(row.key.i());
                chances.push_back(1.0 / (ids.back() % 10));
            }
        std::erase_if(offers, [&](const Bounty& offer) { return !isHis(offer); });
        auto isOffered = [&](int32_t id) { return std::ranges::count(offers, id, &Bounty::id) > 0; };
        std::discrete_distribution<size_t> any(chances.begin(), chances.end());
        while (offers.size() < std::min(places, ids.size()))
            if (int32_t id = ids[any(lots())]; !isOffered(id)) offers.push_back({id, Task::ACCEPT});
    }

    bool isFor(const Value& level) const {
        int32_t own = role.record.lvl;
        return own >= level.i("min_level") && own <= level.i("max_level", own);
    }
    int32_t stateOf(const Bounty& offer) const {
        for (const TaskState& task : role.get<Tasks>().list())
            if (task.id == offer.id) return task.state;
        return offer.type;
    }
    // With those that he still hunts.
    int64_t begun() const {
        return done + std::ranges::count_if(role.get<Tasks>().list(), [this](const TaskState& task) {
                   return task.id / 100000000 == Task::T_fuben && isOfToday(task.id);
               });
    }
    bool isOfToday(int32_t task) const { return role.get<Tasks>().dayOf(task) == day; }
    void tell() {
        std::vector<Bounty> shown = offers;
        for (Bounty& offer : shown) offer.type = stateOf(offer);
        role.send(Events::s_xuanshang, free, refreshed, done, shown);
    }

    Role& role;
    std::vector<Bounty> offers;
    int32_t day = 0, period = 0, free = 0, refreshed = 0, done = 0;
    int32_t claimed = 0;  // the last one, whose reward can still be doubled
};

const OnCommand board(Events::s_xuanshang, [](Role& role) {
    role.get<Bounties>().catchUp();
    role.get<Bounties>().tell();
    return NoAnswer();
});

const OnCommand change(Events::upforgeequiplvlshua, [](Role& role) {
    auto& bounties = role.get<Bounties>();
    bounties.catchUp();
    if (std::ranges::all_of(bounties.offers, [&](const Bounty& offer) { return bounties.isHis(offer); }))
        throw Refused{allTaken};
    int32_t price = rules().i("gold") + bounties.refreshed * rules().i("add_gold");
    if (bounties.free > 0) --bounties.free;
    else {
        role.get<Bag>().spend(ingots, price);
        ++bounties.refreshed;
    }
    bounties.draw();
    bounties.tell();
});

const OnCommand finish(Events::yijianxuanshang, [](Role& role, int32_t task) {
    bool mayFinish = privilegeOf(role).b("xuanshang_wancheng") || role.record.lvl >= rules().i("wancheng_level");
    if (!mayFinish || task / 100000000 != Task::T_fuben) throw Refused{refusedCode};
    role.get<Tasks>().finish(task);
});

const OnCommand claimTwice(Events::duobeixuanshang, [](Role& role, int32_t task) {
    auto& bounties = role.get<Bounties>();
    if (!task || task != bounties.claimed) throw Refused{refusedCode};
    role.get<Bag>().spend(ingots, rules().i("double"));
    bounties.claimed = 0;
    reward(role, Definitions::getTask(task));
});

const OnTask taken(Task::T_fuben, [](Role& role, int32_t task, bool isDone) {
    auto& bounties = role.get<Bounties>();
    bounties.catchUp();
    auto offer = std::ranges::find(bounties.offers, task, &Bounty::id);
    if (isDone) {
        bounties.done += bounties.isOfToday(task);
        bounties.claimed = task;
        if (offer != bounties.offers.end()) offer->type = Task::DELIVERED;
    } else if (offer == bounties.offers.end() || offer->type != Task::ACCEPT) throw Refused{refusedCode};
    else if (bounties.begun() >= rules().i("max_cnt")) throw Refused{noneLeft};
});

}  // namespace bounties
