#include "chongzhizengliUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"

namespace {

constexpr int32_t noGiftText = 180316;

// The page of an activity that gives a gift for each further sum of ingots that the player buys or spends. The player
// claims all gifts together.
struct GiftPerAmountView : ActivityPage<chongzhizengliUI> {
    BaseBoxpanel& gifts = addOver<BaseBoxpanel>(giftSlotImage, 3, 2, SlotLook{.offx = 12, .offy = 8});
    int32_t claimableGifts = 0;

    // `document` is the layout. The two activities have different texts in it.
    explicit GiftPerAmountView(std::string_view document) : ActivityPage(document) {
        click(claimButton, [this] {
            if (claimableGifts <= 0) return AlertCode(noGiftText);
            SendEvent(Events::GETACTIVITY_AWARD, activity.id, 0, claimableGifts);
        });
    }
    // Shows how many gifts the player can claim, or how many ingots are missing for the next one.
    void redraw() override {
        activityHead.show(activity);
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& gift = activity.itemObjArr[0];
        int32_t ingotsPerGift = gift.info1, countedIngots = gift.myInfo1;
        int32_t earnedGifts = ingotsPerGift > 0 ? std::min(countedIngots / ingotsPerGift, gift.actNum) : 0;
        claimableGifts = std::max(0, earnedGifts - gift.myNum);
        int32_t ingotsForNextGift = std::min(gift.myNum + 1, gift.actNum) * ingotsPerGift;
        amountLabel.fillIn(ingotsPerGift);
        availableLabel.fillIn(claimableGifts);
        missingLabel.fillIn(claimableGifts ? 0 : std::max(0, ingotsForNextGift - countedIngots));
        setAwaditem(gifts, gift.items, std::max(1, claimableGifts));
        claimButton.disabled(!claimableGifts);
        ObjFilterUtil::showEffect(claimButton, claimableGifts);
    }
};
struct ActivityType27View : GiftPerAmountView {
    ActivityType27View() : GiftPerAmountView("chongzhizengli") {}
};
struct ActivityType28View : GiftPerAmountView {
    ActivityType28View() : GiftPerAmountView("xiaohaozengli") {}
};

const ActivityTab<ActivityType27View> giftPerRecharge(ActivityVO::GiftPerRecharge);
const ActivityTab<ActivityType28View> giftPerSpending(ActivityVO::GiftPerSpending);

}  // namespace
