#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

// The page with rewards for the number of draws in the treasure hunt.
struct XinXianShiTanBaoView : RewardPage {
    RewardLine lineOf(const ShownRow& row) const override {
        std::string neededHunts = row.data["get_condition1"].s();
        int32_t hunts = session<XinHuoDongGanS>().special(XinHuoDongGanS::TreasureHunts);
        return {row, "寻宝" + std::to_string(hunts) + "/" + neededHunts + "次", "", "baozang"};
    }
};
const ActivityKind<XinXianShiTanBaoView> xinXianShiTanBaoView(27);

}  // namespace
