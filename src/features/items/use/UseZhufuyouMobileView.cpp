/*
 * Shows how many of the two oils the bag holds and how lucky the worn weapon is, and sends a
 * command when a button is clicked. A click doesn't change the display itself: it is redrawn when
 * the bag or the luck changes, through the two events for which the constructor registers.
 */
#include "features/items/bag/events.h"
#include "features/items/use/events.h"
#include "gamedata/EqConst.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "screens/widgets/ZhuFuZhiAlert.h"
#include "zhufuyouUI.h"

namespace {

constexpr int32_t oil = 210200082, superOil = 210201082;
constexpr int32_t highestLuck = 9;

// The window in which the player pours oil over his weapon to raise its luck. The cheap oil can also lower it.
struct UseZhufuyouMobileView : zhufuyouUI {
    ZhuFuZhiAlert& gains = add<ZhuFuZhiAlert>();

    UseZhufuyouMobileView() {
        gains.setPtype(ZhuFuZhiAlert::Luck);
        gains.setPosition(luckBar.x() + luckBar.width() / 2, luckBar.y());
        click(useOilButton, [this] { pour(oil); });
        click(useSuperOilButton, [this] { pour(superOil); });
        redrawOn(Events::eqdata_update, &UseZhufuyouMobileView::opened);
        addEvent(Events::zhufuzhichange, [this](int32_t, int32_t change) {
            showLuck();
            // A change of 0 only redraws the luck.
            if (change) gains.push(std::to_string(change));
        });
    }
    void opened() override {
        showOils();
        showLuck();
    }
    static int32_t luck() {
        // Without a weapon the bar stands at 0.
        auto weapon = wornAt(EqConst::WEAPON);
        return weapon ? weapon->lucky : 0;
    }
    void showOils() {
        auto show = [](int32_t cid, Basebox& slot, Button& button) {
            auto count = static_cast<double>(heldOf(cid));
            slot.show(cid, count);
            button.disabled(count == 0);
        };
        show(oil, oilSlot, useOilButton);
        show(superOil, superOilSlot, useSuperOilButton);
    }
    void showLuck() {
        // The factor 1.0 avoids integer division: luck 3 gives about 0.33, while 3 / 9 would give
        // 0.
        luckBar.value(1.0 * luck() / highestLuck);
        luckLabel.text(std::to_string(luck()));
    }
    void pour(int32_t cid) {
        auto item = session<ItemDataManager>().getVoByCid(cid);
        // When the bag holds no such oil, no command is sent.
        if (!item) return;
        if (ItemUses::isOfUse(*item)) SendEvent(Events::s_useitem, *item, 1);
        else session<ItemUses>().tellWhyNone(*item);
    }
};

const Registered<UseZhufuyouMobileView> zhufuyou("zhufuyou");

}  // namespace
