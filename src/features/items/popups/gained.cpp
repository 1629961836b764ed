// What tells of things that the player was given.
#include "features/items/popups/gained.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "huodewupinUI.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "script/session.h"
#include "velm/CheckBox.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "zhenpinUI.h"

namespace {

// All that came with a reward. Who has seen enough of it ticks the box, until he logs in again.
struct ProTishiView : huodewupinUI {
    BaseBoxpanel& items = add<BaseBoxpanel>(10, 1, SlotLook{.offx = 2, .autohide = true});

    ProTishiView() {
        closeOther = false;
        items.setPosition(20, item1.y());
        items.targetObj(20, 720);
        item1.visible(false);
        click(btn_lq, [this] { close(); });
    }
    void setData(const std::vector<Hooks::Item>& gained, bool isGrand) {
        if (denglu.selected()) return;
        items.setData(gained);
        showIf(!isGrand, putong), showIf(isGrand, dajiang);
        show();
    }
};

// Something rare: beside the middle of the screen for three seconds.
struct ZhenPinTishiView : zhenpinUI {
    void setData(const Hooks::Item& item) {
        item1.data(item);
        auto* props = dynamic_cast<const PropsVO*>(item.get());
        if (props) lab_name.text(colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(props->color)), props->name));
        DialogManager::current().getTopBox().addChild(*this);
        setPosition(StageObj::startWidth / 2 + 160, StageObj::startHeight / 2 - 160);
        doOnce(3000, [this] { removeSelf(); });
    }
};

}  // namespace

void showGained(const std::vector<Hooks::Item>& items, bool isGrand) {
    session<ProTishiView>().setData(items, isGrand);
}
void showRare(const Hooks::Item& item) { session<ZhenPinTishiView>().setData(item); }
