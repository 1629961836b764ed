#include "gamedata/GameStatic.h"
#include "gamedata/Recharges.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

int32_t rechargedToday() { return session<XinHuoDongGanS>().special(XinHuoDongGanS::RechargedToday); }
int32_t priceOf(const Value& row) { return row.i("recharge_money"); }

// The highest steps show themselves one after the other, unless the player has bought a lot already.
bool hidesNext(const Value& row) {
    return row.i("yincang") && rechargedToday() < priceOf(row) &&
           session<GameStatic>().chongzhiNum < Recharges::hidesBelow();
}

// For what the player recharges today.
class XinMeiRiChongZhi : public RewardPage {
    std::vector<ShownRow> shownRows() const override {
        std::vector<ShownRow> shown;
        bool isLast = false;
        for (const ShownRow& row : rows(Recharges::dayRows())) {
            shown.push_back(row);
            if (isLast) break;
            isLast = hidesNext(row.data);
            if (isLast && !row.isDue() && !row.isDone()) break;
        }
        return byState(std::move(shown));
    }
    RewardLine lineOf(const ShownRow& row) const override {
        All::Rows today = Recharges::dayRows();
        auto place = std::min(static_cast<size_t>(row.place), today.size());
        const Value* before = place ? &today[place - 1].row : nullptr;
        if (!row.isDue() && !row.isDone() && before && hidesNext(*before))
            return {row, titleOf(priceOf(*before)) + "(解锁)", ""};
        return {row, titleOf(priceOf(row.data)),
                "还差" + std::to_string(std::max(0, priceOf(row.data) - rechargedToday()))};
    }
    static std::string titleOf(int32_t price) { return "今日充值" + std::to_string(price) + "元宝"; }
    using All = XinHuoDongGanS;
};
const ActivityKind<XinMeiRiChongZhi> xinMeiRiChongZhi(7);

}  // namespace
