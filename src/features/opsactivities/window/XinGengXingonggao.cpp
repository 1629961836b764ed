#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gengxingonggaoUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/showReward.h"
#include "script/Offer.h"

namespace {

// What is new in the game, and something for whoever reads it.
struct XinGengXingonggao : ActivityPage<gengxingonggaoUI> {
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(items1, 5, 1);

    XinGengXingonggao() {
        click(btn_chongzhi, [this] { SendEvent(Events::GETACTIVITY_AWARD, activity.id, 0); });
    }
    void redraw() override {
        lab_text.text(Html::of(activity.desc));
        kuang.refresh();
        bool brings = !activity.itemObjArr.empty();  // or it only tells
        showIf(brings, lab_jl);
        setAwaditem(awards, brings ? activity.itemObjArr[0].items : std::vector<ItemCount>());
        auto state = brings ? ActivityUtil::getState(activity, activity.itemObjArr[0]) : ActivityUtil::Unreached;
        showReward(state, btn_chongzhi, yilingqu);
    }
};

const ActivityTab<XinGengXingonggao> notice(ActivityVO::Notice);
const OfferMember showsNotice("refresh",  // for scripts
                              [](XinGengXingonggao& page, const Value& activity) { page.dataSource(activity["id"]); });

}  // namespace
