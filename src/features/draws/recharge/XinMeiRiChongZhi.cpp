#include "gamedata/GameStatic.h"
#include "gamedata/Recharges.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

int32_t rechargedToday() { return session<XinHuoDongGanS>().special(XinHuoDongGanS::RechargedToday); }
int32_t ingotsFor(const Value& row) { return row.i("recharge_money"); }

// Whether the rewards after this one are hidden until the player has bought the ingots for it. A player who has bought
// many ingots before sees all rewards.
bool hidesFollowing(const Value& row) {
    bool isReached = rechargedToday() >= ingotsFor(row);
    return row.i("yincang") && !isReached && session<GameStatic>().chongzhiNum < Recharges::hidesBelow();
}

// The page with rewards for the ingots that the player buys today.
class XinMeiRiChongZhi : public RewardPage {
    // Below a reward that hides the following ones, the next reward is still shown, but as locked.
    std::vector<ShownRow> shownRows() const override {
        std::vector<ShownRow> shown;
        bool isLocked = false;
        for (const ShownRow& row : rows(Recharges::dayRows())) {
            shown.push_back(row);
            if (isLocked) break;
            isLocked = hidesFollowing(row.data);
            if (isLocked && !row.isDue() && !row.isDone()) break;
        }
        return byState(std::move(shown));
    }
    RewardLine lineOf(const ShownRow& row) const override {
        All::Rows todaysRows = Recharges::dayRows();
        auto place = std::min(static_cast<size_t>(row.place), todaysRows.size());
        const Value* previous = place ? &todaysRows[place - 1].row : nullptr;
        bool isLocked = !row.isDue() && !row.isDone() && previous && hidesFollowing(*previous);
        if (isLocked) return {row, titleOf(ingotsFor(*previous)) + "(解锁)", ""};
        int32_t missingIngots = std::max(0, ingotsFor(row.data) - rechargedToday());
        return {row, titleOf(ingotsFor(row.data)), "还差" + std::to_string(missingIngots)};
    }
    static std::string titleOf(int32_t ingots) { return "今日充值" + std::to_string(ingots) + "元宝"; }
    using All = XinHuoDongGanS;
};
const ActivityKind<XinMeiRiChongZhi> xinMeiRiChongZhi(7);

}  // namespace
