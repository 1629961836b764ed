// Two wheels of fortune: the player gets turns at the first one for the ingots that he has bought, and at the second
// one for the ingots that he has spent.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "Recharged.h"
#include "screens/texts.h"

namespace luckywheels {

using namespace demo;

using Activity = XinHuoDongGanS;
constexpr int32_t wheelForBought = Activity::ChongZhiZhuanId, wheelForSpent = Activity::XiaoHaoZhuanId;

struct WheelPrizes {
    static constexpr const char* saved = "luckywheels";
    std::map<int32_t, std::vector<int32_t>> won;  // the items that each turn has won, by wheel
};

// Each row of the table is one turn. Its price is a number of points; `get_condition1` ingots make one point.
const Value& turnsOf(int32_t wheel) { return table("other_activity")[wheel]; }
int32_t ingotsFor(const Value& turn) { return turn.i("special_condition") * turn.i("get_condition1"); }

// Returns the ingots that the player has bought or spent, without those that earlier turns have used up.
int32_t unusedIngots(const Role& role, int32_t wheel, const std::vector<int32_t>& won) {
    int32_t ingots = wheel == wheelForSpent ? role.get<Effort>().spent : role.get<Recharged>().all();
    for (int64_t turn = 0; turn < std::ssize(won); ++turn) ingots -= ingotsFor(turnsOf(wheel)[turn]);
    return std::max(0, ingots);
}
bool canTurn(const Role& role, int32_t wheel, const std::vector<int32_t>& won) {
    const Value& nextTurn = turnsOf(wheel)[std::ssize(won)];
    return !nextTurn.isNull() && unusedIngots(role, wheel, won) >= ingotsFor(nextTurn);
}

// For each past turn `state` has the item that it has won, and behind them an entry for the next turn, if the player
// has enough ingots for it.
template <int32_t wheel> XinHuoDong stateOf(Role& role) {
    XinHuoDong shown{wheel, {}, {}};
    const std::vector<int32_t>& won = role.get<WheelPrizes>().won[wheel];
    int32_t turn = 0;
    for (int32_t cid : won) shown.state.push_back({turn++, cid});
    if (canTurn(role, wheel, won)) shown.state.push_back({turn, XinHuoDong::Claimable});
    return shown;
}

// Returns a random prize of the next turn. The player can't win the same item twice.
ItemCount nextPrize(int32_t wheel, const std::vector<int32_t>& won) {
    const Value& turn = turnsOf(wheel)[std::ssize(won)];
    std::vector<ItemCount> prizes;
    for (int place = 0; place < static_cast<int>(turn["award_items"].size()); ++place) {
        int32_t cid = turn["award_items"][place].i();
        if (!has(won, cid)) prizes.push_back({cid, turn["award_num"][place].i(1)});
    }
    if (prizes.empty()) throw Refused{Texts::notClaimable};
    return prizes[static_cast<size_t>(pick(prizes.size()))];
}
template <int32_t wheel> void turnWheel(Role& role, int32_t turn) {
    auto& won = role.get<WheelPrizes>().won[wheel];
    if (turn != std::ssize(won) || !canTurn(role, wheel, won)) throw Refused{Texts::notClaimable};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    ItemCount prize = nextPrize(wheel, won);
    takeDue(role, [&] { won.push_back(prize.cid); });
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
}

const OnActivity bought(wheelForBought, stateOf<wheelForBought>, turnWheel<wheelForBought>);
const OnActivity spent(wheelForSpent, stateOf<wheelForSpent>, turnWheel<wheelForSpent>);
template <int32_t wheel> int32_t pointsFor(Role& role) {
    return unusedIngots(role, wheel, role.get<WheelPrizes>().won[wheel]);
}
const OnSpecial boughtPoints(Activity::WheelPoints, pointsFor<wheelForBought>);
const OnSpecial spentPoints(Activity::ConsumptionPoints, pointsFor<wheelForSpent>);

// After the player has spent ingots, his client gets the new state of the wheel, behind the answer to his command.
const OnDeed ingotsSpent([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Spent || !isActivityOn(role, wheelForSpent)) return;
    role.server.after(1, role, int32_t{wheelForSpent}, tellActivity);
});

// Lists a prize for each turn that the player could make now. If he doesn't make these turns before the activity ends,
// he gets the prizes by mail.
void listDue(const Role& role, DueList& due) {
    for (int32_t wheel : {wheelForBought, wheelForSpent}) {
        std::vector<int32_t> won = valueIn(role.get<WheelPrizes>().won, wheel);
        while (isActivityOn(role, wheel) && canTurn(role, wheel, won)) {
            ItemCount prize = nextPrize(wheel, won);
            due.add(wheel * 100 + static_cast<int32_t>(won.size()), noPeriod, {prize});
            won.push_back(prize.cid);
        }
    }
}
const OnDue unusedTurns("幸运抽奖", {listDue});

}  // namespace luckywheels
