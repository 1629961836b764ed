#include "screens/panels/ActivityRowsPanel.h"
#include "tehui_yingxiongUI.h"

namespace {

// Tells of the shield that heroes get for recharging; it comes by itself.
class XinYingXiongHDView : public tehui_yingxiongUI, public ActivityRowsPanel {
    void redraw() override {
        if (!introduce(tiaojian, time)) return;
        view_model.setSourcedata("neiguan", "dun_5", true);
        showIf(false, weikaiqi);
    }
};
const ActivityKind<XinYingXiongHDView> xinYingXiongHDView(19);

}  // namespace
