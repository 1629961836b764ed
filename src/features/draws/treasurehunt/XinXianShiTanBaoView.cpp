#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

// More for whoever hunts for treasures often.
struct XinXianShiTanBaoView : RewardPage {
    RewardLine lineOf(const ShownRow& row) const override {
        std::string needs = row.data["get_condition1"].s();
        int32_t hunts = session<XinHuoDongGanS>().special(XinHuoDongGanS::TreasureHunts);
        return {row, "寻宝" + std::to_string(hunts) + "/" + needs + "次", "", "baozang"};
    }
};
const ActivityKind<XinXianShiTanBaoView> xinXianShiTanBaoView(27);

}  // namespace
