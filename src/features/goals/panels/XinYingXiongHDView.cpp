#include "screens/panels/ActivityRowsPanel.h"
#include "tehui_yingxiongUI.h"

namespace {

// The page that advertises the shield for heroes. A player who recharges gets the shield automatically, so the page has
// no button to claim it.
class XinYingXiongHDView : public tehui_yingxiongUI, public ActivityRowsPanel {
    void redraw() override {
        if (!introduce(descriptionLabel, timeLabel)) return;
        shieldAnimation.setSourcedata("neiguan", "dun_5", true);
        showIf(false, notOpenImage);
    }
};
const ActivityKind<XinYingXiongHDView> xinYingXiongHDView(19);

}  // namespace
