// What tells of things that the player was given.
#include "features/items/popups/gained.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/DragVO.h"
#include "gamedata/GameStatic.h"
#include "gamedata/MoreUtil.h"
#include "huodewupinUI.h"
#include "screens/Column.h"
#include "screens/panels/events.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "script/Offer.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "zhenpinUI.h"

namespace {

// All that came with a reward, above the fight or what he reads, and only for a moment. Who has seen enough of it ticks
// the box, until he logs in again.
struct ProTishiView : huodewupinUI {
    static constexpr int usual = 4, most = 10;  // how many one sees at once
    static constexpr double small = .8;
    static constexpr int gap = 2;
    const double usualWidth = width(), buttonX = btn_lq.x();
    BaseBoxpanel& items = add<BaseBoxpanel>(most, 1, SlotLook{.offx = gap});
    std::vector<Hooks::Item> gained;

    ProTishiView() {
        closeOther = false;
        popupCenter(false);
        items.y(item1.y());
        items.scale(small);
        item1.visible(false);
        click(btn_lq, [this] { close(); });
        addEvent(Events::panelComes, [this] { close(); });
    }
    void setData(const std::vector<Hooks::Item>& more, bool isGrand) {
        if (denglu.selected()) return;
        if (!isPopup() && !leaveTurn(then(&ProTishiView::show))) gained.clear();  // else it still tells of those
        gained.insert(gained.end(), more.begin(), more.end());
        stretch(static_cast<int>(gained.size()));
        items.setData(gained);
        showIf(!isGrand, putong);
        showIf(isGrand, dajiang);
        show();
    }
    // It is as long as what it shows.
    void stretch(int count) {
        constexpr double cut = 24;  // the next one ends before the button
        double step = (item1.width() + gap) * small, more = step * (std::clamp(count, usual, most) - usual);
        if (count > most) more += cut;
        width(usualWidth + more);
        di.width(width());
        btn_lq.x(buttonX + more);
        items.targetObj(item1.x(), btn_lq.x() - item1.x());
    }
    void show() override {
        constexpr int toRead = 5000;
        constexpr double aboveFights = 113;
        standInColumn(*this, Rank::Gain, Anchor::Near, UIopenManager::isOpenModule() ? 0 : aboveFights);
        if (!takeTurn(Turn::Result, then(&ProTishiView::show), this)) return;
        DialogManager::current().getTopBox().addChild(*this);  // he goes on taking what lies below
        whenRead(*this, toRead, then([this] { close(); }));
    }
};

// Something rare: beside the middle of the screen for three seconds, below the rows of activities. It takes no taps.
struct ZhenPinTishiView : zhenpinUI {
    ZhenPinTishiView() {
        mouseEnabled = mouseChildren = false;
        follow(*this, [] { return session<GameStatic>().isUnfolded; }).tell([this](bool isBelow) {
            UILayout::layout(*this, {Anchor::Middle, Anchor::Middle, 265, isBelow ? 78. : -108.});
        });
    }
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

// For scripts.
static const OfferAs popups[] = {
    {"ProTishiView.setData",
     [](std::vector<Hooks::Item> items, int kind) {
         constexpr int grand = 6;
         showGained(items, kind == grand);
     },
     2},
    {"ZhenPinTishiView.setData",
     [](int32_t cid, int64_t count) {
         auto item = MoreUtil::getVobycid(cid);
         if (item) {
             item->counts = count;
             showRare(item);
         }
     },
     1},
};
