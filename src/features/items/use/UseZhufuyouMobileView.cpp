#include "features/items/bag/events.h"
#include "features/items/use/events.h"
#include "gamedata/EqConst.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "screens/widgets/ZhuFuZhiAlert.h"
#include "zhufuyouUI.h"

namespace {

constexpr int32_t oils[] = {210200082, 210201082};
constexpr int32_t luckiest = 9;

// Oil makes the weapon luckier, or not.
struct UseZhufuyouMobileView : zhufuyouUI {
    ZhuFuZhiAlert& gains = add<ZhuFuZhiAlert>();

    UseZhufuyouMobileView() {
        gains.setPtype(ZhuFuZhiAlert::Luck);
        gains.setPosition(clip_wuqi.x() + clip_wuqi.width() / 2, clip_wuqi.y());
        click(but_shiyong, [this] { pour(oils[0]); });
        click(but_shiyong1, [this] { pour(oils[1]); });
        redrawOn(Events::eqdata_update, &UseZhufuyouMobileView::opened);
        addEvent(Events::zhufuzhichange, [this](int32_t, int32_t change) {
            showLuck();
            if (change) gains.push(std::to_string(change));
        });
    }
    void opened() override {
        showOils();
        showLuck();
    }
    static int32_t luck() {
        auto weapon = wornAt(EqConst::WEAPON);
        return weapon ? weapon->lucky : 0;
    }
    void showOils() {
        auto show = [](int32_t oil, Basebox& slot, Button& button) {
            auto count = static_cast<double>(heldOf(oil));
            slot.show(oil, count);
            button.disabled(count == 0);
        };
        show(oils[0], item, but_shiyong);
        show(oils[1], item1, but_shiyong1);
    }
    void showLuck() {
        clip_wuqi.value(1.0 * luck() / luckiest);
        clip_xingyun.text(std::to_string(luck()));
    }
    void pour(int32_t oil) {
        auto found = session<ItemDataManager>().getVoByCid(oil);
        if (found && !ItemUses::isOfUse(*found)) return session<ItemUses>().tellWhyNone(*found);
        if (found) SendEvent(Events::s_useitem, *found, 1);
    }
};

const Registered<UseZhufuyouMobileView> zhufuyou("zhufuyou");

}  // namespace
