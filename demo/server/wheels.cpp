// Two activities: players who recharge and spend ingots get turns of the lucky wheel (幸运转盘), and in the prize grab
// (幸运夺宝) they draw prizes for tickets or ingots.
#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/draws/events.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/window/messages.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace wheels {

using namespace demo;

struct Luck {
    static constexpr const char* saved = "luck";
    int32_t turns = 0;            // of the lucky wheel that were used
    int32_t draws = 0;            // in the prize grab
    std::vector<int32_t> opened;  // chests that were earned by a number of draws
};

ItemCount prizeAt(const Value& tier, int32_t place) {
    return {tier["random_item"][place].i(), tier["random_num"][place].i(1)};
}
// Draws a prize and gives it to the player. Returns its place in the list of prizes, at which the client's wheel stops.
int32_t drawOne(Role& role, const Value& tier, Came how) {
    int32_t place = pick(tier["random_item"].size());
    ItemCount prize = prizeAt(tier, place);
    role.get<Bag>().give(prize.cid, prize.count, how);
    return place;
}

const Value& wheel() { return table("back_lucky_big_box")[1]; }
// Returns the state of the wheel for the client. For each turn the player must have bought a number of ingots, and
// spent another number. The state contains how many ingots he has bought and spent in all, and how many of them `turns`
// turns use up.
WheelState wheelOf(const Role& role, int32_t turns) {
    const auto& effort = role.get<Effort>();
    return {1, effort.chargedInAll(), turns * wheel().i("recharge_num"), effort.spent, turns * wheel().i("sub_num")};
}
// Whether the player has bought and spent enough ingots for another turn after `turns` turns.
bool hasTurn(const Role& role, int32_t turns) {
    WheelState state = wheelOf(role, turns);
    int32_t unusedBought = state.czmoneynum - state.xhmoneynum, unusedSpent = state.xhzuanshinum - state.xhchounum;
    return unusedBought >= wheel().i("recharge_num") && unusedSpent >= wheel().i("sub_num");
}
// Tells the client if the player can turn the wheel.
void tellTurn(Role& role) {
    if (hasTurn(role, role.get<Luck>().turns)) role.send(operationsChanged, int32_t{ActivityVO::Wheel});
}
// A player who buys or spends ingots may get a turn. This is checked a millisecond later, because another function adds
// the ingots to his sums, and may run after this one.
const OnDeed countsIngots([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Charged || deed == Deed::Spent) role.server.after(1, role, tellTurn);
});
const OnCommand wheelInfo(Events::send_dazhuanpan_info,
                          [](Role& role) { return wheelOf(role, role.get<Luck>().turns); });
const OnCommand turn(turnLuckyWheel, [](Role& role) {
    mustRun(role, ActivityVO::Wheel);
    int32_t& turns = role.get<Luck>().turns;
    if (!hasTurn(role, turns)) throw Refused{Texts::conditionsNotMet};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    takeDue(role, [&] { ++turns; });
    int32_t place = drawOne(role, wheel(), Came::Found);
    ItemCount prize = prizeAt(wheel(), place);
    record(role, ActivityVO::Wheel, prize.cid, prize.count);
    return place;
});

// Lists a prize for each turn that the player hasn't used.
void listTurns(const Role& role, DueList& due) {
    if (runningOperationOf(role, ActivityVO::Wheel).isNull()) return;
    for (int32_t turn = role.get<Luck>().turns; hasTurn(role, turn); ++turn)
        due.add(turn, noPeriod, {prizeAt(wheel(), pick(wheel()["random_item"].size()))});
}
const OnDue turns("幸运转盘", {listTurns});

const Value& grab() { return table("back_lucky_duobao")[1]; }
// Returns the state of the prize wheel for the client: how often the player has drawn, and which chests he has opened.
GrabState grabOf(Role& role) {
    GrabState state{1, role.get<Luck>().draws, {}};
    for (int32_t chest : role.get<Luck>().opened) state.listrr.push_back({chest, 1});
    return state;
}
const OnCommand grabInfo(askPrizeGrab, [](Role& role) { return grabOf(role); });
// Draws once or ten times. The player pays with tickets if he has enough, else with ingots.
const OnCommand draw(drawFromPrizeWheel, [](Role& role, int32_t times) {
    mustRun(role, ActivityVO::Grab);
    if (times != 1 && times != 10) throw Refused{Texts::conditionsNotMet};
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(times)) throw Refused{Texts::bagFull};
    const Value &currencies = grab()["single_sub"], &prices = grab()[times == 1 ? "single_sub_num" : "ten_sub_num"];
    constexpr int32_t ingots = 0, tickets = 1;  // places in `currencies` and `prices`
    bool isPaid = bag.remove(currencies[tickets].i(), prices[tickets].i());
    if (!isPaid) bag.spend(currencies[ingots].i(), prices[ingots].i());
    role.get<Luck>().draws += times;
    // The client's wheel stops at the prize if there is only one draw. The prizes of ten draws are shown in a window
    // instead.
    Came how = times == 1 ? Came::Found : Came::Reward;
    int32_t place = 0;
    for (int32_t i = 0; i < times; ++i) place = drawOne(role, grab(), how);
    return place;
});
bool isEarned(const Luck& luck, int32_t chest) {
    const Value& neededDraws = grab()["award_count"];
    return chest >= 0 && chest < static_cast<int32_t>(neededDraws.size()) && luck.draws >= neededDraws[chest].i();
}
// Opens a chest that is given for a number of draws.
const OnCommand open(openPrizeChest, [](Role& role, int32_t chest) {
    mustRun(role, ActivityVO::Grab);
    auto& luck = role.get<Luck>();
    if (!isEarned(luck, chest)) throw Refused{Texts::conditionsNotMet};
    std::vector item{grab()["award_item"][chest]}, count{grab()["award_num"][chest]};
    role.get<Bag>().claim(luck.opened, chest, item, count);
});
void listChests(const Role& role, DueList& due) {
    if (runningOperationOf(role, ActivityVO::Grab).isNull()) return;
    const auto& luck = role.get<Luck>();
    for (int32_t chest = 0; isEarned(luck, chest); ++chest)
        if (!has(luck.opened, chest))
            due.add(chest, noPeriod, {{grab()["award_item"][chest].i(), grab()["award_num"][chest].i(1)}});
}
const OnDue chests("幸运夺宝", {listChests});

}  // namespace wheels
