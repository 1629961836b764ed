#include "huodong_tujianUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"

namespace {

// What can be in the red packets of the codex, which monsters carry.
class XinTuJianHongBaoView : public huodong_tujianUI, public ActivityRowsPanel {
public:
    XinTuJianHongBaoView() {
        awards_.targetObj(jiangli);
        click(but_qw, [] { SystemOpen::OpenMobule("yuanshen", "yuanshen"); });
    }

private:
    void redraw() override {
        auto row = introduce(tiaojian, time);
        if (!row) return;
        setAwaditem(awards_, row->data["special_condition"], {});
    }

    BaseBoxpanel& awards_ = add<BaseBoxpanel>(5, 1, SlotLook{.offx = 3, .big = true});
};
const ActivityKind<XinTuJianHongBaoView> xinTuJianHongBaoView(23);

}  // namespace
