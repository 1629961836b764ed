#include "choujiang_jieguoUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

// A window with the items that the player has won in a draw. Only scripts open it. The next draw closes it.
struct Activity6Alert : choujiang_jieguoUI {
    BaseBoxpanel& wonItems = addOver<BaseBoxpanel>(wonSlotImage, 5, 2, SlotLook{.offx = 10});

    Activity6Alert() {
        closeOther = false;
        click(okButton, [this] { close(); });
        addEvent(Events::GETACTIVITY_AWARD, [this](int32_t, int32_t, std::optional<int32_t>) { close(); });
    }
    void showdata(const std::vector<DrawnItem>& won) {
        std::vector<ItemCount> items;
        for (auto [id, num] : won) items.push_back({id, num});
        setAwaditem(wonItems, items);
        show();
    }
};
const Registered<Activity6Alert> activity6Alert;
const Offer<&Activity6Alert::showdata> showDrawn;

}  // namespace
