#include "choujiang_jieguoUI.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "features/opsactivities/window/events.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"

namespace {

// What a draw has brought, for scripts that show it. The next draw closes it.
struct Activity6Alert : choujiang_jieguoUI {
    BaseBoxpanel& items = addOver<BaseBoxpanel>(img_wp1, 5, 2, SlotLook{.offx = 10});

    Activity6Alert() {
        closeOther = false;
        click(btn_lq, [this] { close(); });
        addEvent(Events::GETACTIVITY_AWARD, [this](int32_t, int32_t, std::optional<int32_t>) { close(); });
    }
    void showdata(const std::vector<DrawnItem>& won) {
        std::vector<ItemCount> shown;
        for (auto [id, num] : won) shown.push_back({id, num});
        setAwaditem(items, shown);
        show();
    }
};
const Registered<Activity6Alert> activity6Alert;
const Offer<&Activity6Alert::showdata> showDrawn;

}  // namespace
