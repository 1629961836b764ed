// Small windows that offer the player to use or wear a new item.
#include "combat/events.h"
#include "config/ServerConfig.h"
#include "features/items/bag/events.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/Spirits.h"
#include "gamedata/UserData.h"
#include "platform/Application.h"
#include "screens/Column.h"
#include "screens/hooks.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "script/SpendsNothing.h"
#include "shengjiUI.h"
#include "shiyongwupingUI.h"
#include "velm/DialogManager.h"
#include "velm/Offering.h"
#include "velm/Taps.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/entities/events.h"
#include "world/replication/events.h"

#include <deque>
#include <map>
#include <set>

namespace {

// A small window that offers items to the player, one after the other. It slides in between his role and the buttons of
// his skills. It closes when he hasn't reacted for some time, but not when another window opens.
template <class Layout> struct Offer : Layout {
    using Item = ItemDataManager::Item;
    std::deque<Item> waiting;                    // the items that are offered next
    Item current;                                // the item that is offered now; null for none
    bool isLeaving = false;                      // the window is sliding out
    const int patience;                          // how long it waits for the player, in milliseconds
    static constexpr const char* forGood = "1";  // close() with this type also removes the waiting items

    explicit Offer(int patience) : patience(patience) {
        this->closeOther = false;
        this->popupCenter(false);
        this->uirect = Rectangle{0, 0, this->width(), this->height()};
        keepClearOf(*this);
        follow(*this, [this] { return hasRoom(*this); }).tell([this](bool isVisible) { showOrHide(isVisible); });
        this->addEvent({Events::delete_bagitem, Events::r_yuanshengtujian}, [this] {
            if (current && !stillWanted(*current)) leave();
        });
        this->addEvent({Events::r_bagListdata, Events::r_yuanbagdata}, &Offer::findAgain);
    }
    // Hides the window as long as it would cover something important.
    void showOrHide(bool isVisible) {
        this->visible(isVisible);
        startTimeout();
        if (!isVisible) return;
        Taps::appeared(*this);
        if (current) update();
    }

    // Returns the present content of the item's slot. Null if the item isn't there any more, or if the player doesn't
    // need it any more.
    Item stillWanted(const PropsVO& item) const {
        Item present = session<ItemDataManager>().getVobyseq(item.id);
        return present && present->cid == item.cid && isWanted(*present) ? present : nullptr;
    }
    void update() {
        if (Item present = stillWanted(*current)) {
            current = present;
            fill(*present);
        } else leave();
    }

    // Called when the server has sent the whole bag, for example because the player has sorted it. The items then lie
    // in other slots, so each offered item is replaced by one of the same kind.
    void findAgain() {
        std::set<int32_t> usedSlots;
        auto findSame = [&](const Item& item) -> Item {
            int32_t container = SequenceUtil::GetType(item->id);
            for (const Item& other : session<ItemDataManager>().getContainer(container)) {
                if (!other || other->cid != item->cid) continue;
                bool isFree = usedSlots.insert(other->id).second;
                if (isFree) return other;
            }
            return nullptr;
        };
        if (current) {
            current = findSame(current);
            if (!current) leave();
        }
        for (Item& item : waiting) item = findSame(item);
        std::erase(waiting, nullptr);
    }

    virtual void fill(const PropsVO& item) = 0;  // shows the item in the window
    virtual void unanswered() = 0;               // called when the player hasn't reacted to the offer
    void timeOut() {
        if (ServerConfig::serverErr || Application::inBackground) return startTimeout();  // no command can be sent now
        SpendsNothing spendsNothing;
        unanswered();
    }
    // Starts the time for the player's answer again. It only runs while he sees the window.
    void startTimeout() {
        if (current && this->visible()) this->doOnce(patience, &Offer::timeOut);
        else this->clearTimer(&Offer::timeOut);
    }
    virtual bool isWanted(const PropsVO&) const { return true; }
    // Whether a new item takes the place of an offered one, so that only one of them is offered.
    virtual bool isSame(const PropsVO& offered, const PropsVO& item) const { return offered.cid == item.cid; }

    // Offers an item at once, or after the items that are already waiting.
    void offer(const Item& item) {
        if (current && isSame(*current, *item)) return replaceCurrent(item);
        auto same = std::ranges::find_if(waiting, [&](const Item& other) { return isSame(*other, *item); });
        if (same == waiting.end()) waiting.push_back(item);
        else *same = item;
        if (!current && !isLeaving) next();
    }
    void replaceCurrent(const Item& item) {
        current = item;
        fill(*current);
        startTimeout();
    }
    // Offers the next waiting item that the player still needs. If there is none, the window closes.
    void next() {
        isLeaving = false;
        current = nullptr;
        UILayout::layout(*this, {Anchor::Far, Anchor::Far, 280, 186});
        // If another window needs the place now, takeTurn() calls this function again later.
        if (!waiting.empty() && !takeTurn(Turn::Result, this->then(&Offer::next), this)) return;
        while (!waiting.empty() && !current) {
            current = stillWanted(*waiting.front());
            waiting.pop_front();
        }
        if (!current) return Layout::close(forGood);
        fill(*current);
        startTimeout();
        Offering offering;  // marks the window as one that the player hasn't opened himself
        slideIn();
    }
    void slideIn() {
        constexpr double distance = 30;
        this->show();
        DialogManager::current().toBottom(
            *this);  // below all windows, so that it doesn't take the taps for their buttons
        this->alpha(0.3);
        this->addPosition(0, -distance);
        Tween::to(*this, 0.3, {.y = this->y() + distance, .alpha = 1});
    }
    // Ends the offer of the current item. When the window has slid out, the next item is offered.
    void leave() {
        isLeaving = true;
        current = nullptr;
        startTimeout();
        Taps::leaves(*this);
        Tween::to(*this, 0.35, {.y = this->y() + 100, .alpha = 0});
        this->doOnce(400, &Offer::next);
    }
    // Closes the window and forgets all offers, if `type` is "1" or "close". Any other type means that another window
    // opens, and then this one stays open.
    void close(const std::string& type) override {
        bool isForGood = type == forGood || type == "close";
        if (!isForGood) return;
        waiting.clear();
        current = nullptr;
        startTimeout();
        Layout::close(forGood);
    }
};

// Offers the player to use a new item.
struct ProTiShiView : Offer<shiyongwupingUI> {
    std::map<int32_t, double> newCounts;  // how many items of a kind have come since they are offered
    Item offered;                         // the current item, with the number of new ones as its count

    ProTiShiView() : Offer(5000) {
        itemSlot.showTips = false;
        click(*this, &ProTiShiView::take);
        click(useButton, &ProTiShiView::take);
    }
    // Offers items that have just come. The count of `item` is the number of new ones, without those that already lay
    // in its slot. `newCounts` adds these numbers up as long as items of this kind are offered.
    void cameToUse(const Item& item) {
        auto isSameKind = [&](const Item& other) { return other && other->cid == item->cid; };
        bool isOffered = isSameKind(current) || any(waiting, isSameKind);
        if (!isOffered) newCounts[item->cid] = 0;
        newCounts[item->cid] += item->counts;
        offer(item);
    }
    // Shows the item. If the stack also has older items, a copy with the number of new ones is shown and used.
    void fill(const PropsVO& item) override {
        offered = current;
        double count = newCounts[item.cid];
        if (count < item.counts) {
            offered = std::make_shared<PropsVO>(item);
            offered->counts = count;
        }
        itemSlot.data(offered);
        nameLabel.text(ColorUtil::nameOf(item));
    }
    bool isWanted(const PropsVO& item) const override { return ItemUtil::canUserEq(item) && ItemUses::isOfUse(item); }
    void unanswered() override { close(forGood); }
    void take() {
        if (!current) return;
        ItemDataManager::useAll(offered);
        leave();
    }
};

// Offers the player to put on new equipment that is better than the worn one. If he doesn't react, it is put on
// automatically.
struct ZhuangBeiTishiView : Offer<shengjiUI> {
    std::set<int32_t> seen;  // the kinds of equipment that were offered when the player could wear them

    ZhuangBeiTishiView() : Offer(3000) {
        itemSlot.showTips = false;
        click(*this, &ZhuangBeiTishiView::take);
        click(wearButton, &ZhuangBeiTishiView::take);
    }
    bool isWanted(const PropsVO& item) const override {
        if (Spirits::isPart(item.part)) return isFreeSpirit(item);
        return hasReached(item.uselvl) && Hooks::isBetter(item) != Better::None;
    }
    // Two equal pieces are offered separately, because the player can wear two rings.
    bool isSame(const PropsVO& offered, const PropsVO& item) const override { return offered.id == item.id; }
    // Whether a spirit (元神) should be offered: only for a part on which the player wears none, because he exchanges
    // his spirits himself. If he has several for the part, only those with the highest quality are offered.
    static bool isFreeSpirit(const PropsVO& item) {
        const auto& store = session<ItemDataManager>();
        // Whether a container has a spirit for the same part with at least this quality.
        auto contains = [&](int32_t container, int32_t lowestQuality) {
            return any(store.getContainer(container), [&](const Item& other) {
                return other && other->part == item.part && other->color >= lowestQuality;
            });
        };
        if (!SystemOpen::OpenMobuleBoo("yuanshen", Silently)) return false;
        bool isWorn = contains(SequenceUtil::YuanXQ, 0);
        bool hasBetter = contains(SequenceUtil::YuanBag, item.color + 1);
        return !isWorn && !hasBetter;
    }
    void fill(const PropsVO& item) override {
        constexpr int32_t wearableFromLevel = 215328, wearableFromRebirth = 215329;
        itemSlot.data(current);
        nameLabel.text(ColorUtil::nameOf(item));
        bool isReady = ItemUtil::canUserEq(item);
        if (isReady) seen.insert(item.cid);
        showIf(isReady, wearButton);
        showIf(!isReady, levelLabel);
        levelLabel.text(item.tranLvl() ? language(wearableFromRebirth, item.tranLvl())
                                       : language(wearableFromLevel, item.uselvl));
    }
    // Whether the player would take off equipment with luck or insurance to wear this item. Hooks::isBetter() doesn't
    // compare these two properties.
    static bool takesOffLuck(const PropsVO& item) {
        auto* equip = dynamic_cast<const EquipVO*>(&item);
        auto worn = equip ? ItemUtil::replacedBy(*equip) : nullptr;
        return worn && (worn->lucky || worn->jianding);
    }
    // Puts the equipment on, because the player hasn't reacted. This isn't done if he has put on something better in
    // the meantime, or if he wears a piece with luck or insurance there, which only he himself should take off.
    void unanswered() override {
        if (current && (!isWanted(*current) || takesOffLuck(*current))) leave();
        else take();
    }
    void take() {
        if (!current) return;
        if (wearButton.visible()) Hooks::usePros(current);
        leave();
    }
};

// When the player has reached a higher level, this offers him the equipment in his bag that he can wear now. What he
// could wear before isn't offered again, because he has left it in the bag on purpose.
struct GrowthOffer : Owner {
    GrowthOffer() {
        addEvent(Events::playerlvlup, &GrowthOffer::offerAll);
        addEvent({Events::renturnchangetranlvl, Events::updataVitalityValue},
                 [this] { doOnce(500, &GrowthOffer::offerAll); });
    }
    void offerAll() {
        auto& prompt = session<ZhuangBeiTishiView>();
        for (const auto& item : session<ItemDataManager>().bagEquip())
            if (!prompt.seen.contains(item->cid)) prompt.offer(item);
    }
};
const Controller<GrowthOffer> growth;

const Answer toUse(ItemDataManager::offerToUse, [](const auto& item) { session<ProTiShiView>().cameToUse(item); });
const Answer toWear(ItemDataManager::offerToWear, [](const auto& item) { session<ZhuangBeiTishiView>().offer(item); });
template <class Window> void closeForGood() { session<Window>().close(Window::forGood); }
const OfferAs ends[] = {{"ZhuangBeiTishiView.dispose", closeForGood<ZhuangBeiTishiView>},
                        {"ProTiShiView.dispose", closeForGood<ProTiShiView>}};

}  // namespace
