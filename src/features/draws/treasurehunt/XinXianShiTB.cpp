#include "screens/panels/LeadPage.h"
#include "screens/panels/UIopenManager.h"

namespace {

// Tells of better treasures for some days.
struct XinXianShiTB : LeadPage {
    XinXianShiTB() : LeadPage("effect", "ring_gold") {}
    void go() override { UIopenManager::Open({"baozang", 0, MenuParams::OPEN}); }
};
const ActivityKind<XinXianShiTB> xinXianShiTB(26);

}  // namespace
