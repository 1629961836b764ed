#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gengxingonggaoUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"

namespace {

// What is new in the game, and something for whoever reads it.
struct XinGengXingonggao : ActivityPage<gengxingonggaoUI> {
    BaseBoxpanel& awards = add<BaseBoxpanel>(5, 1, SlotLook{.autohide = true});

    XinGengXingonggao() {
        awards.setPosition(items1.x(), items1.y());
        click(btn_chongzhi, [this] { SendEvent(Events::GETACTIVITY_AWARD, activity.id, 0); });
    }
    void redraw() override {
        lab_text.text(Html::of(activity.desc));
        kuang.refresh();
        bool brings = !activity.itemObjArr.empty();  // or it only tells
        setAwaditem(awards, brings ? activity.itemObjArr[0].items : std::vector<ItemCount>());
        auto state = brings ? ActivityUtil::getState(activity, activity.itemObjArr[0]) : ActivityUtil::Unreached;
        showIf(state == ActivityUtil::Claimable, btn_chongzhi), showIf(state == ActivityUtil::Done, yilingqu);
        ObjFilterUtil::showEffect(btn_chongzhi, state == ActivityUtil::Claimable);
    }
};

const ActivityTab<XinGengXingonggao> notice(ActivityVO::Notice);

}  // namespace
