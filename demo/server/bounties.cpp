// Bounties (悬赏): tasks of different grades on a board, on which there are always three. The player can do some of
// them each day, and replace the others by new ones.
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
constexpr int32_t notAllowed = -1, noneLeftToday = -2102, allAccepted = 212358;
constexpr size_t offersOnBoard = 3;
constexpr int32_t idsPerKind = 100000000;  // the first digit of a task's id is its kind

bool isBounty(int32_t task) { return task / idsPerKind == Task::T_fuben; }
const Value& rules() { return table("token"); }

struct Bounties {
    static constexpr const char* saved = "bounties";
    explicit Bounties(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(offers, day, period, free, refreshed, done, claimed); }

    // Resets the numbers of the last day, and adds the free changes of the board that the player has got since then.
    void catchUp() {
        if (role.server.updateDay(day)) refreshed = done = 0;
        int32_t currentPeriod = role.server.seconds() / rules().i("free_time");
        int32_t newFreeChanges = currentPeriod - period;  // negative if the clock of the computer was ahead before
        period = currentPeriod;
        free = std::clamp(free + newFreeChanges, 0, rules().i("max_free"));
        if (offers.empty()) replaceOffers();
    }

    // An accepted bounty stays on the board until the player has claimed its reward.
    bool isAccepted(const Bounty& offer) const {
        int32_t state = stateOf(offer);
        return state == Task::ACCEPTED || state == Task::DELIVER;
    }
    // Replaces all bounties that the player hasn't accepted by random ones for his level. The last digit of the id is
    // the grade. Higher grades are less likely.
    void replaceOffers() {
        std::vector<int32_t> ids;
        std::vector<double> chances;
        for (const auto& [key, row] : table("t_branch").fields()) {
            if (!isForLevel(row["accept"])) continue;
            int32_t id = key.i(), grade = id % 10;
            ids.push_back(id);
            chances.push_back(1.0 / grade);
        }
        std::erase_if(offers, [&](const Bounty& offer) { return !isAccepted(offer); });
        std::discrete_distribution<size_t> randomIndex(chances.begin(), chances.end());
        while (offers.size() < std::min(offersOnBoard, ids.size())) {
            int32_t id = ids[randomIndex(lots())];
            bool isOffered = std::ranges::count(offers, id, &Bounty::id) > 0;
            if (!isOffered) offers.push_back({id, Task::ACCEPT});
        }
    }

    bool isForLevel(const Value& range) const {
        int32_t level = role.record.lvl;
        return level >= range.i("min_level") && level <= range.i("max_level", level);
    }
    // The state of the task if the player has accepted it, otherwise that on the board.
    int32_t stateOf(const Bounty& offer) const {
        for (const TaskState& task : role.get<Tasks>().list())
            if (task.id == offer.id) return task.state;
        return offer.type;
    }
    // How many bounties the player has accepted today, including those that he hasn't finished.
    int64_t acceptedToday() const {
        return done + std::ranges::count_if(role.get<Tasks>().list(), [this](const TaskState& task) {
                   return isBounty(task.id) && isOfToday(task.id);
               });
    }
    bool isOfToday(int32_t task) const { return role.get<Tasks>().dayOf(task) == day; }
    void tell() {
        std::vector<Bounty> board = offers;
        for (Bounty& offer : board) offer.type = stateOf(offer);
        role.send(Events::s_xuanshang, free, refreshed, done, board);
    }

    Role& role;
    std::vector<Bounty> offers;
    int32_t day = 0, period = 0;                // the date, and the period in which the last free change was added
    int32_t free = 0, refreshed = 0, done = 0;  // free changes, changes that were paid today, and bounties done today
    int32_t claimed = 0;  // the last bounty whose reward was claimed. The player can pay to get it again
};

const OnCommand board(Events::s_xuanshang, [](Role& role) {
    role.get<Bounties>().catchUp();
    role.get<Bounties>().tell();
    return NoAnswer();
});

// Replaces the bounties on the board. The price rises with each paid change of the day.
const OnCommand change(Events::upforgeequiplvlshua, [](Role& role) {
    auto& bounties = role.get<Bounties>();
    bounties.catchUp();
    auto isAccepted = [&](const Bounty& offer) { return bounties.isAccepted(offer); };
    if (std::ranges::all_of(bounties.offers, isAccepted)) throw Refused{allAccepted};
    if (bounties.free > 0) --bounties.free;
    else {
        int32_t price = rules().i("gold") + bounties.refreshed * rules().i("add_gold");
        role.get<Bag>().spend(ingots, price);
        ++bounties.refreshed;
    }
    bounties.replaceOffers();
    bounties.tell();
});

// Completes an accepted bounty at once. That needs a privilege or a certain level.
const OnCommand finishAtOnce(Events::yijianxuanshang, [](Role& role, int32_t task) {
    bool hasPrivilege = privilegeOf(role).b("xuanshang_wancheng");
    bool hasLevel = role.record.lvl >= rules().i("wancheng_level");
    bool mayFinish = hasPrivilege || hasLevel;
    if (!mayFinish || !isBounty(task)) throw Refused{notAllowed};
    role.get<Tasks>().finish(task);
});

// Pays ingots to get the reward of the bounty that was claimed last a second time.
const OnCommand claimTwice(Events::duobeixuanshang, [](Role& role, int32_t task) {
    auto& bounties = role.get<Bounties>();
    if (!task || task != bounties.claimed) throw Refused{notAllowed};
    role.get<Bag>().spend(ingots, rules().i("double"));
    bounties.claimed = 0;
    reward(role, Definitions::getTask(task));
});

// Runs when the player accepts a bounty, and again, with `isDone`, when he claims its reward. Throws Refused if he
// can't accept it.
const OnTask acceptOrClaim(Task::T_fuben, [](Role& role, int32_t task, bool isDone) {
    auto& bounties = role.get<Bounties>();
    bounties.catchUp();
    auto offer = std::ranges::find(bounties.offers, task, &Bounty::id);
    bool isOnBoard = offer != bounties.offers.end();
    if (isDone) {
        if (bounties.isOfToday(task)) ++bounties.done;
        bounties.claimed = task;
        if (isOnBoard) offer->type = Task::DELIVERED;
        return;
    }
    if (!isOnBoard || offer->type != Task::ACCEPT) throw Refused{notAllowed};
    if (bounties.acceptedToday() >= rules().i("max_cnt")) throw Refused{noneLeftToday};
});

}  // namespace bounties
