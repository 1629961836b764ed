// What tells of things that the player was given.
#include "features/items/popups/gained.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "huodewupinUI.h"
#include "screens/Column.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "script/session.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "zhenpinUI.h"

namespace {

// All that came with a reward, above the fight and only for a moment. Who has seen enough of it ticks the box, until he
// logs in again.
struct ProTishiView : huodewupinUI {
    BaseBoxpanel& items = add<BaseBoxpanel>(4, 1, SlotLook{.offx = 2});

    ProTishiView() {
        constexpr double small = .8;
        closeOther = false;
        popupCenter(false);
        items.y(item1.y()), items.scale(small);
        items.targetObj(item1.x(), btn_lq.x() - item1.x());
        item1.visible(false);
        click(btn_lq, [this] { close(); });
    }
    void setData(const std::vector<Hooks::Item>& gained, bool isGrand) {
        if (denglu.selected()) return;
        items.setData(gained);
        showIf(!isGrand, putong), showIf(isGrand, dajiang);
        show();
    }
    void show() override {
        constexpr int toRead = 5000;
        constexpr double aboveFights = 113;
        if (UIopenManager::isOpenModule()) standInColumn(*this, Rank::Gain, Anchor::Middle, 0);
        else standInColumn(*this, Rank::Gain, Anchor::Near, aboveFights);
        if (!hasRoom(*this)) return doOnce(untilNextTurn, &ProTishiView::show);
        huodewupinUI::show();
        doOnce(toRead, [this] { close(); });
    }
};

// Something rare: beside the middle of the screen for three seconds.
struct ZhenPinTishiView : zhenpinUI {
    ZhenPinTishiView() { UILayout::layout(*this, {Anchor::Middle, Anchor::Middle, 310, -108}); }
    void setData(const Hooks::Item& item) {
        item1.data(item);
        if (auto* props = dynamic_cast<const PropsVO*>(item.get())) lab_name.text(ColorUtil::nameOf(*props));
        DialogManager::current().getTopBox().addChild(*this);
        doOnce(3000, [this] { removeSelf(); });
    }
};

}  // namespace

void showGained(const std::vector<Hooks::Item>& items, bool isGrand) {
    session<ProTishiView>().setData(items, isGrand);
}
void showRare(const Hooks::Item& item) { session<ZhenPinTishiView>().setData(item); }
