#include "features/welfare/relay/events.h"
#include "features/welfare/relay/messages.h"
#include "lvlawardUI.h"
#include "net/BaseControl.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"

namespace {

// A window with the reward of a level. Only scripts open it. If the player does nothing for ten seconds, it claims the
// reward for him.
class LvlUpView : public lvlawardUI {
public:
    LvlUpView() {
        closeOther = false;
        click(claimButton, &LvlUpView::claim);
        server_.reply(Events::sendlvlaward, *this, [this] {
            ToolFlyUtlis::flyIntoBag(rewards_.getitemArr());
            close();
        });
    }
    // `record` has the items in "award" and their counts in "awardNum", as lists for each level.
    void Show(int32_t index, const Value& record) {
        constexpr int patience = 10000;
        index_ = index;
        setAwaditem(rewards_, record["award"][index], record["awardNum"][index]);
        show();
        claimsByItself_.in(patience);
    }

private:
    void claim() {
        constexpr int32_t levelRewards = 1006;
        SendEvent(Events::sendlvlaward, LevelAward{levelRewards, index_, 0});
    }
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardSlotImage, 5, 1);
    int32_t index_ = 0;  // of the level in the record
    ByItself claimsByItself_{then(&LvlUpView::claim)};
    BaseControl server_;
};
const Registered<LvlUpView> lvlUpView;
const Offer<&LvlUpView::Show> show;
const OfferAs levelRewardsForScripts[] = {
    {"LvlUpView.isShow", Told{[] { return session<LvlUpView>().isPopup(); }}},
    {"LvlUpView.returnLvlData", [] { session<LvlUpView>().close(); }},
};

}  // namespace
