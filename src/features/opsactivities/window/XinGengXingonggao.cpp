/*
 * Shows an activity's text as a notice and offers the first reward, if there is one. The base
 * class stores the activity in dataSource() and then calls redraw(), which fills the page from it;
 * a click only sends the claim and leaves the page as it is.
 */
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "gengxingonggaoUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/showReward.h"
#include "script/Offer.h"

namespace {

// The page with the news of the last update. The player can get a reward for reading it.
struct XinGengXingonggao : ActivityPage<gengxingonggaoUI> {
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 5, 1);

    XinGengXingonggao() {
        click(claimButton, [this] { SendEvent(Events::GETACTIVITY_AWARD, activity.id, 0); });
    }
    void redraw() override {
        newsLabel.text(Html::of(activity.desc));
        newsPanel.refresh();
        bool hasReward = !activity.itemObjArr.empty();
        // Without a reward an empty one stands in, because reading index 0 of an empty list is
        // undefined.
        ActivityItemOV reward = hasReward ? activity.itemObjArr[0] : ActivityItemOV();
        showIf(hasReward, rewardsCaption);
        setAwaditem(rewards, reward.items);
        auto state = hasReward ? ActivityUtil::getState(activity, reward) : ActivityUtil::Unreached;
        showReward(state, claimButton, claimedImage);
    }
};

const ActivityTab<XinGengXingonggao> notice(ActivityVO::Notice);
const OfferMember refresh("refresh",  // for scripts
                          [](XinGengXingonggao& page, const Value& activity) { page.dataSource(activity["id"]); });

}  // namespace
