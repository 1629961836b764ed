#include "features/opsactivities/window/ActivityControlS.h"
#include "gengxingonggaoUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"

namespace {

// What is new in the game, and something for whoever reads it.
struct XinGengXingonggao : gengxingonggaoUI {
    int32_t id = 0;
    BaseBoxpanel& awards = add<BaseBoxpanel>(5, 1, SlotLook{.autohide = true});

    XinGengXingonggao() {
        awards.setPosition(items1.x(), items1.y());
        click(btn_chongzhi, [this] { SendEvent("GETACTIVITY_AWARD", id, 0); });
    }
    void dataSource(const Value& wanted) override {
        for (const ActivityVO& activity : session<ActivityControlS>().arr)
            if (activity.id == wanted.i() && !activity.itemObjArr.empty()) showNotice(activity);
    }
    void showNotice(const ActivityVO& activity) {
        id = activity.id;
        lab_text.text(Html::of(activity.desc));
        kuang.refresh();
        Value items = Value::list(), counts = Value::list();
        for (const ActivityItem& item : activity.itemObjArr[0].items) items.push(item.cid), counts.push(item.count);
        setAwaditem(awards, items, counts);
        auto state = ActivityUtil::getState(activity, activity.itemObjArr[0]);
        showIf(state == ActivityUtil::Claimable, btn_chongzhi), showIf(state == ActivityUtil::Done, yilingqu);
        ObjFilterUtil::showEffect(btn_chongzhi, state == ActivityUtil::Claimable);
    }
};

const Registered<XinGengXingonggao> entered;

}  // namespace
