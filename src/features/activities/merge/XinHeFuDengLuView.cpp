#include "screens/panels/RewardPage.h"

namespace {

// The page with rewards for the days on which the player logs in after the server was merged.
struct XinHeFuDengLuView : RewardPage {
    std::vector<ShownRow> shownRows() const override { return byState(mergeRows()); }
    RewardLine lineOf(const ShownRow& row) const override {
        return {row, "累计登录" + row.data["get_condition1"].s() + "天", "未达成"};
    }
};
const ActivityKind<XinHeFuDengLuView> xinHeFuDengLuView(16);

}  // namespace
