// The windows and messages that show what the player has received.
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

// The window with the items of a reward. It closes by itself after a moment. With the tick box the player turns these
// windows off until he logs in again.
struct ProTishiView : huodewupinUI {
    static constexpr int fewestSlots = 4, mostSlots = 10;  // the window grows with the number of items
    static constexpr double slotScale = .8;
    static constexpr int gap = 2;
    const double usualWidth = width(), buttonX = claimButton.x();
    BaseBoxpanel& items = add<BaseBoxpanel>(mostSlots, 1, SlotLook{.offx = gap});
    std::vector<Hooks::Item> gained;

    ProTishiView() {
        closeOther = false;
        popupCenter(false);
        items.y(itemSlot.y());
        items.scale(slotScale);
        itemSlot.visible(false);
        click(claimButton, [this] { close(); });
        addEvent(Events::panelComes, [this] { close(); });
    }
    // Shows the items of a reward. If the window still shows an earlier reward, or still waits with one in the queue,
    // the new items are added to it.
    void setData(const std::vector<Hooks::Item>& added, bool isGrand) {
        if (dontShowBox.selected()) return;
        // leaveTurn() removes the window from the queue, and returns whether it was there. show() adds it again.
        bool hasEarlierItems = isPopup() || leaveTurn(then(&ProTishiView::show));
        if (!hasEarlierItems) gained.clear();
        gained.insert(gained.end(), added.begin(), added.end());
        stretch(static_cast<int>(gained.size()));
        items.setData(gained);
        showIf(!isGrand, rewardTitleImage);
        showIf(isGrand, grandPrizeImage);
        show();
    }
    // Makes the window wide enough for `count` items. If there are more than fit, a part of the next one is shown, so
    // that the player sees that he can scroll.
    void stretch(int count) {
        constexpr double partOfNext = 24;
        double slotWidth = (itemSlot.width() + gap) * slotScale;
        double addedWidth = slotWidth * (std::clamp(count, fewestSlots, mostSlots) - fewestSlots);
        if (count > mostSlots) addedWidth += partOfNext;
        width(usualWidth + addedWidth);
        backgroundImage.width(width());
        claimButton.x(buttonX + addedWidth);
        items.targetObj(itemSlot.x(), claimButton.x() - itemSlot.x());
    }
    void show() override {
        constexpr int readingTime = 5000;
        constexpr double aboveFights = 113;
        standInColumn(*this, Rank::Gain, Anchor::Near, UIopenManager::isOpenModule() ? 0 : aboveFights);
        if (!takeTurn(Turn::Result, then(&ProTishiView::show), this)) return;
        DialogManager::current().getTopBox().addChild(*this);  // so that the windows below it still get their taps
        whenRead(*this, readingTime, then([this] { close(); }));
    }
};

// The message about a rare item. It stands beside the middle of the screen for three seconds, and takes no taps.
struct ZhenPinTishiView : zhenpinUI {
    ZhenPinTishiView() {
        mouseEnabled = mouseChildren = false;
        // If the buttons of the activities are unfolded, the message stands below them.
        follow(*this, [] { return session<GameStatic>().isUnfolded; }).tell([this](bool isUnfolded) {
            UILayout::layout(*this, {Anchor::Middle, Anchor::Middle, 265, isUnfolded ? 78. : -108.});
        });
    }
    void setData(const Hooks::Item& item) {
        itemSlot.data(item);
        if (auto* props = dynamic_cast<const PropsVO*>(item.get())) nameLabel.text(ColorUtil::nameOf(*props));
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
