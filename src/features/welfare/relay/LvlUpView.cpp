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

// The reward of a level, for scripts that bring one. Whoever says nothing gets it as well.
class LvlUpView : public lvlawardUI {
public:
    LvlUpView() {
        closeOther = false;
        click(btn_one, &LvlUpView::take);
        server_.reply(Events::sendlvlaward, *this, [this] {
            ToolFlyUtlis::flyIntoBag(awards_.getitemArr());
            close();
        });
    }
    // The record has lists of items and counts for each level.
    void Show(int32_t index, const Value& record) {
        constexpr int patience = 10000;
        index_ = index;
        setAwaditem(awards_, record["award"][index], record["awardNum"][index]);
        show();
        takes_.in(patience);
    }

private:
    void take() {
        constexpr int32_t page = 1006;
        SendEvent(Events::sendlvlaward, LevelAward{page, index_, 0});
    }
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(img_wp1, 5, 1);
    int32_t index_ = 0;
    ByItself takes_{then(&LvlUpView::take)};
    BaseControl server_;
};
const Registered<LvlUpView> lvlUpView;
const Offer<&LvlUpView::Show> show;
const OfferAs more[] = {
    {"LvlUpView.isShow", Told{[] { return session<LvlUpView>().isPopup(); }}},
    {"LvlUpView.returnLvlData", [] { session<LvlUpView>().close(); }},
};

}  // namespace
