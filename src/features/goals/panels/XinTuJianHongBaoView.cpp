#include "huodong_tujianUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"

namespace {

// The page of the activity with red packets, which monsters of the codex (图鉴) drop. It shows the possible prizes.
class XinTuJianHongBaoView : public huodong_tujianUI, public ActivityRowsPanel {
public:
    XinTuJianHongBaoView() {
        prizes_.targetObj(rewardsBox);
        click(goThereButton, [] { SystemOpen::OpenMobule("yuanshen", "yuanshen"); });
    }

private:
    void redraw() override {
        auto row = introduce(descriptionLabel, timeLabel);
        if (!row) return;
        setAwaditem(prizes_, row->data["special_condition"], {});
    }

    BaseBoxpanel& prizes_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3, .big = true});
};
const ActivityKind<XinTuJianHongBaoView> xinTuJianHongBaoView(23);

}  // namespace
