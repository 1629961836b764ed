#include "base/lists.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Recharges.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

int32_t rechargedToday() { return session<XinHuoDongGanS>().special(XinHuoDongGanS::RechargedToday); }

// For what the player recharges today. The highest steps show themselves one after the other, unless he has bought a
// lot already.
class XinMeiRiChongZhi : public RewardPage {
    std::vector<ShownRow> shownRows() const override {
        std::vector<ShownRow> rows;
        const XinHuoDong* state = activity();
        if (!state) return rows;
        auto today = Recharges::dayRows();
        bool hides = !today.empty() && session<GameStatic>().chongzhiNum < today[0].row.i("chongzhiyc");
        for (const auto& [row, index] : today) {
            rows.push_back({row, index, state->stateOf(index), 0, hid_, ptype_});
            if (hides && row.i("yincang") && rechargedToday() < row.i("recharge_money")) break;
        }
        sortBy(rows, [](const ShownRow& row) { return row.isDue() ? 0 : row.isDone() ? 2 : 1; });
        return rows;
    }
    RewardLine lineOf(const ShownRow& row) const override {
        int32_t needs = row.data.i("recharge_money");
        return {row, "今日充值" + std::to_string(needs) + "元宝",
                "还差" + std::to_string(std::max(0, needs - rechargedToday()))};
    }
};
const Registered<XinMeiRiChongZhi> entered;

}  // namespace
