// Activities in which the player draws prizes: a wheel that wins ingots, lucky wheels with changing prizes, a path with
// a reward at each step, and magic boxes.
#include "Bag.h"
#include "base/lists.h"
#include "features/draws/wheel/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Recharged.h"
#include "screens/texts.h"
#include "Server.h"

namespace draws {

using namespace demo;

using Activities = XinHuoDongGanS;

constexpr int32_t ingot = 1;

// The ingot wheel (元宝转盘): each turn adds ingots to a pool, which the player can empty if he has a certain
// privilege.
struct IngotWheel {
    static constexpr const char* saved = "ingotwheel";
    int32_t pool = 0;
};
const OnSpecial pool(Activities::IngotPool, [](Role& role) { return role.get<IngotWheel>().pool; });

void turnWheel(Role& role) {
    Value terms = activityRow(role, Activities::ybZhuan);
    role.get<Bag>().spend(terms.i("get_condition1"), terms.i("get_condition1_num"));
    const Value& prizes = terms["award_num"];
    auto prize = pick(prizes.size());
    int32_t& pool = role.get<IngotWheel>().pool;
    pool += prizes[prize].i();
    role.send(wheelWasTurned, WheelDrawn{pool, prize});
}

void emptyPool(Role& role) {
    int32_t& pool = role.get<IngotWheel>().pool;
    int32_t neededPrivilege = activityRow(role, Activities::ybZhuan).i("special_condition");
    if (!pool || role.record.tequanLvl < neededPrivilege) throw Refused{Texts::notClaimable};
    int32_t ingots = pool;
    takeDue(role, [&] { pool = 0; });  // takeDue() keeps the ingots from being mailed as well
    role.get<Bag>().give(ingot, ingots, Came::Reward);
}

// The client treats the wheel as an activity with two rewards: claiming row 0 turns the wheel, and claiming row 1
// empties the pool.
XinHuoDong wheelState(Role& role) {
    int32_t poolState = role.get<IngotWheel>().pool ? XinHuoDong::Claimable : XinHuoDong::NotYet;
    return {Activities::ybZhuan, {}, {{0, XinHuoDong::NotYet}, {1, poolState}}};
}
void claimFromWheel(Role& role, int32_t row) {
    if (row == 0) turnWheel(role);
    else emptyPool(role);
}
const OnActivity wheel(Activities::ybZhuan, wheelState, claimFromWheel);

void listPool(const Role& role, DueList& due) {
    int32_t pool = role.get<IngotWheel>().pool;
    if (pool && isActivityOn(role, Activities::ybZhuan)) due.add(0, noPeriod, {{ingot, pool}});
}
// Empties the pool after its ingots were sent by mail.
void bookPool(Role& role, const Due&) { role.get<IngotWheel>().pool = 0; }
const OnDue unclaimedPool("元宝转盘", {listPool, bookPool});

// Two wheels with ten prizes each, of which the player wins one after the other. The prizes are renewed when he has won
// all of them, when he pays for that, and every four hours.
struct StarWheels {
    static constexpr const char* saved = "starwheels";
    struct Wheel {
        std::vector<int32_t> cells, won;  // the prizes on the wheel and those that the player has won, by their index
        int32_t next = 0;                 // the second in which the prizes are renewed
    };
    std::map<int32_t, Wheel> byActivity;
};

// The second in which all wheels are renewed next.
int32_t nextRenewal(const Role& role) {
    constexpr int32_t interval = 4 * 3600;
    return (role.server.seconds() / interval + 1) * interval;
}
const OnSpecial renewal(Activities::LuckyWheelEnd, [](Role& role) { return nextRenewal(role); });

StarWheels::Wheel& renewPrizes(Role& role, int32_t id) {
    constexpr size_t prizesOnWheel = 10;
    int32_t next = nextRenewal(role);
    tellActivitiesLater(role, next - role.server.seconds());
    size_t prizeCount = activityRow(role, id)["award_items"].size();
    StarWheels::Wheel& wheel = role.get<StarWheels>().byActivity[id];
    wheel = {pickSome(prizeCount, prizesOnWheel), {}, next};
    return wheel;
}
// Returns the wheel of the activity, with new prizes if it is time for them.
StarWheels::Wheel& wheelOf(Role& role, int32_t id) {
    StarWheels::Wheel& wheel = role.get<StarWheels>().byActivity[id];
    bool isOver = role.server.seconds() >= wheel.next || wheel.won.size() >= wheel.cells.size();
    return isOver ? renewPrizes(role, id) : wheel;
}

// Wins one of the remaining prizes. The price rises with each prize that the player has won.
void drawStar(Role& role, int32_t id) {
    Value terms = activityRow(role, id);
    StarWheels::Wheel& wheel = wheelOf(role, id);
    std::vector<int32_t> remaining;
    for (int32_t prize : wheel.cells)
        if (!std::ranges::count(wheel.won, prize)) remaining.push_back(prize);
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    int32_t firstPrice = terms["consume_num"][0].i(), priceRise = terms.i("get_condition1_num");
    int64_t price = firstPrice + priceRise * std::ssize(wheel.won);
    role.get<Bag>().spend(ingot, price);
    int32_t prize = remaining[pick(remaining.size())];
    role.get<Bag>().give(terms["award_items"][prize].i(), terms["award_num"][prize].i(), Came::Found);
    wheel.won.push_back(prize);
}

template <int32_t id> XinHuoDong starsState(Role& role) {
    const StarWheels::Wheel& wheel = wheelOf(role, id);
    XinHuoDong activity{id, {}, {}};
    // `state` lists the prizes on the wheel, and `anum` those that the player has won. No prize is marked as claimable,
    // because the client would show a red dot, although each draw costs ingots.
    for (int32_t prize : wheel.cells) activity.state.push_back({prize, XinHuoDong::NotYet});
    for (int32_t prize : wheel.won) activity.anum.push_back({prize, 1});
    return activity;
}
// The client sends a negative `row` if the player pays for new prizes. Otherwise he draws a prize from the wheel.
template <int32_t id> void claimStar(Role& role, int32_t row) {
    // Refuses the command if the prizes that the player has seen are out of date.
    checkStillThere(role, role.get<StarWheels>().byActivity[id].next);
    if (row >= 0) return drawStar(role, id);
    role.get<Bag>().spend(ingot, activityRow(role, id)["consume_num"][0].i());
    renewPrizes(role, id);
}
constexpr int32_t wishingStar = 2060;
const OnActivity luckyStar(Activities::XingYunZPid, starsState<Activities::XingYunZPid>,
                           claimStar<Activities::XingYunZPid>),
    wishes(wishingStar, starsState<wishingStar>, claimStar<wishingStar>);

// The maze (迷宫寻宝): a path on which the player claims a reward at each step. On some days another path begins.
struct Maze {
    static constexpr const char* saved = "maze";
    int32_t steps = 0;
    int32_t first = -1;  // the first row of the path, by which paths are told apart
};
// Returns the number of steps that the player has made on the path of today. It is reset if he has made them on another
// path.
int32_t& stepsOf(Role& role) {
    auto& maze = role.get<Maze>();
    Activities::Rows path = rowsOf(role, Activities::ZouMiGongId);
    if (path.empty()) return maze.steps;
    int32_t first = path[0].kindex;
    bool isOtherPath = maze.first >= 0 && maze.first != first;
    if (isOtherPath) maze.steps = 0;
    maze.first = first;
    return maze.steps;
}

XinHuoDong mazeState(Role& role) {
    XinHuoDong activity{Activities::ZouMiGongId, {}, {}};
    Activities::Rows path = rowsOf(role, Activities::ZouMiGongId);
    path.resize(std::min(path.size(), static_cast<size_t>(stepsOf(role))));
    for (const Activities::Row& step : path) activity.state.push_back({step.kindex, XinHuoDong::Taken});
    return activity;
}
// Some steps can be made only by players who have bought a number of ingots today.
void makeStep(Role& role, int32_t row) {
    int32_t& steps = stepsOf(role);
    Activities::Rows path = rowsOf(role, Activities::ZouMiGongId);
    if (steps >= std::ssize(path)) throw Refused{Texts::notClaimable};
    const Activities::Row& next = path[static_cast<size_t>(steps)];
    int32_t neededIngots = next.row.i("special_condition");
    if (next.kindex != row || neededIngots > role.get<Recharged>().today()) throw Refused{Texts::notClaimable};
    Award award = awardFor(role, next.row);
    role.get<Bag>().claim(steps, steps + 1, award.items, award.counts);  // also stores the new number of steps
}
const OnActivity maze(Activities::ZouMiGongId, mazeState, makeStep);

// Lists the next steps that the player has paid for by buying ingots. Free steps aren't sent by mail.
void listSteps(const Role& role, DueList& due) {
    const Maze& maze = role.get<Maze>();
    Activities::Rows path = rowsOf(role, Activities::ZouMiGongId);
    if (!isActivityOn(role, Activities::ZouMiGongId)) return;
    for (auto step = static_cast<size_t>(maze.steps); step < path.size(); ++step) {
        int32_t neededIngots = path[step].row.i("special_condition");
        if (!neededIngots || neededIngots > role.get<Recharged>().today()) return;
        Award award = awardFor(role, path[step].row);
        due.add(static_cast<int32_t>(step), maze.first, award.items, award.counts);
    }
}
// Stores that the player has made a step whose reward was sent by mail. The period of the reward is the first row of
// its path, so that steps of an earlier path aren't stored.
void bookStep(Role& role, const Due& due) {
    Maze& maze = role.get<Maze>();
    if (maze.first == due.period) maze.steps = due.row + 1;
}
const OnDue unclaimedSteps("迷宫寻宝", {listSteps, bookStep, [](Role& role) { stepsOf(role); }});

// Magic boxes, which the player buys. Certain numbers of boxes bring an additional reward. They are counted anew each
// week of the server.
struct Boxes {
    static constexpr const char* saved = "magicboxes";
    int32_t bought = 0, round = 0;
};
int32_t& boughtBoxes(Role& role) {
    constexpr int32_t daysPerRound = 7;
    auto& boxes = role.get<Boxes>();
    int32_t round = (role.server.day() - 1) / daysPerRound;
    if (boxes.round != round) {
        boxes.round = round;
        boxes.bought = 0;
    }
    return boxes.bought;
}

constexpr int32_t magicBox = 2036;
XinHuoDong boxesState(Role& role) {
    XinHuoDong activity{magicBox, {}, {}};
    Activities::Rows offers = rowsOf(role, magicBox);
    if (!offers.empty()) activity.anum.push_back({offers[0].kindex, boughtBoxes(role)});
    return activity;
}

// Gives the additional rewards for the number of boxes that the player has bought this week, for example for the tenth
// box. `before` and `after` are his numbers before and after the present purchase.
void rewardTotal(Role& role, const Value& terms, int32_t before, int32_t after) {
    const Value& neededTotals = terms["get_condition1"];
    const Value &items = terms["get_condition1_num"], &counts = terms["special_condition"];
    for (int i = 0; i < static_cast<int>(neededTotals.size()); ++i) {
        int32_t neededTotal = neededTotals[i].i();
        bool isReachedNow = before < neededTotal && neededTotal <= after;
        if (isReachedNow) role.get<Bag>().give(items[i].i(), counts[i].i(), Came::Reward);
    }
}

// Buys magic boxes. The activity has two rows in the table: the first one has the price of a single box, the second one
// that of five boxes. What a box contains and the additional rewards are in the first row for both.
void buyBoxes(Role& role, int32_t row) {
    constexpr int32_t neededSlots = 3;
    auto& bag = role.get<Bag>();
    int32_t& bought = boughtBoxes(role);
    int offer = indexOf(rowsOf(role, magicBox), row, &Activities::Row::kindex);
    if (offer < 0) throw Refused{Texts::notClaimable};
    bool isForFive = offer > 0;
    int32_t before = bought, count = isForFive ? 5 : 1;
    if (!bag.hasRoom(neededSlots)) throw Refused{Texts::bagFull};
    Value terms = activityRow(role, magicBox);
    int32_t price = activityRow(role, magicBox, isForFive ? 1 : 0)["consume_num"][0].i();
    bag.spend(ingot, price);
    bag.give(terms["award_items"][0].i(), count * terms["award_num"][0].i(), Came::Reward);
    bought += count;
    rewardTotal(role, terms, before, bought);
}
const OnActivity boxes(magicBox, boxesState, buyBoxes);

}  // namespace draws
