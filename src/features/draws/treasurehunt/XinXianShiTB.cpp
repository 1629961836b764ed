#include "screens/panels/LeadPage.h"
#include "screens/panels/UIopenManager.h"

namespace {

// A page that announces better prizes in the treasure hunt for some days, and leads there.
struct XinXianShiTB : LeadPage {
    XinXianShiTB() : LeadPage("effect", "ring_gold") {}
    void go() override { UIopenManager::Open({"baozang", 0, MenuParams::OPEN}); }
};
const ActivityKind<XinXianShiTB> xinXianShiTB(26);

}  // namespace
