#include "chongzhizengliUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr int32_t allBought = 180316;

// A gift for each so many ingots that were bought or spent. All that are due are taken at once.
struct GiftPerAmountView : ActivityPage<chongzhizengliUI> {
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(dagezi1, 3, 2, SlotLook{.offx = 12, .offy = 8});
    int32_t available = 0;

    explicit GiftPerAmountView(std::string_view document) : ActivityPage(document) {
        click(btn_cz, [this] {
            if (available <= 0) return AlertCode(allBought);
            SendEvent(Events::GETACTIVITY_AWARD, activity.id, 0, available);
        });
    }
    void redraw() override {
        tou.show(activity);
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& gift = activity.itemObjArr[0];
        int32_t earned = gift.info1 > 0 ? std::min(gift.myInfo1 / gift.info1, gift.actNum) : 0;
        available = std::max(0, earned - gift.myNum);
        lab_leiji1.fillIn(gift.info1);
        lab_leiji.fillIn(available);
        int32_t next = std::min(gift.myNum + 1, gift.actNum) * gift.info1;
        lab_leiji2.fillIn(available ? 0 : std::max(0, next - gift.myInfo1));
        setAwaditem(awards, gift.items, std::max(1, available));
        btn_cz.disabled(!available);
        ObjFilterUtil::showEffect(btn_cz, available);
    }
};
struct ActivityType27View : GiftPerAmountView {
    ActivityType27View() : GiftPerAmountView("chongzhizengli") {}
};
struct ActivityType28View : GiftPerAmountView {
    ActivityType28View() : GiftPerAmountView("xiaohaozengli") {}
};

const ActivityTab<ActivityType27View> boughtTab(ActivityVO::GiftPerRecharge);
const ActivityTab<ActivityType28View> spent(ActivityVO::GiftPerSpending);

}  // namespace
