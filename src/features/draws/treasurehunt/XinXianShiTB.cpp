#include "kaifu_xunbaoUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/UIopenManager.h"

namespace {

// Tells of better treasures for some days, and leads to them.
struct XinXianShiTB : kaifu_xunbaoUI, ActivityRowsPanel {
    XinXianShiTB() {
        click(but_qianwang, [] { UIopenManager::Open({MenuParams::Baozang, 0, MenuParams::OPEN}); });
    }
    void redraw() override {
        time.text(activityTime(hid_));
        tiaojian.text(info().s("activity_desc"));
    }
};
const Registered<XinXianShiTB> entered;

}  // namespace
