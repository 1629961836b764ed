#include "features/tooltips/TipAward.h"
#include "features/tooltips/TipPanel.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/Basebox.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "velm/DialogManager.h"
#include "velm/UIMouseMgr.h"
#include "world/map/MapSprite.h"

namespace {

// The panels that fill both halves of the screen. While one of them is open, the tip of an item doesn't cover the half
// in which the item was tapped.
constexpr const char* widePanels[] = {"beibao", "juese", "hero", "shoucang"};
constexpr double distanceToMiddle = 20;

const Screen<TipPanel> equip("TipsEquipNewView"), gem("TipsGem"), thing("TipsPropsNewView"), prize("TipsItemShowView"),
    skill("TipsSkillNewView");

// The class of the tip for an item; null if there is no tip for it.
const Screen<TipPanel>* panelFor(const DragVO& item, const std::string& from) {
    if (from == "jiangpin" && dynamic_cast<const PropsVO*>(&item)) return &prize;
    if (dynamic_cast<const EquipVO*>(&item)) return &equip;
    if (dynamic_cast<const GemVO*>(&item)) return &gem;
    if (dynamic_cast<const PropsVO*>(&item)) return &thing;
    return dynamic_cast<const SkillVO*>(&item) && from == "hero" ? &skill : nullptr;
}

// Shows the tip of an item, and beside it the tip of the equipment that the player wears in its place. A tap beside the
// tip closes it, and so does the tip of another item.
struct TipUIManager : Owner {
    std::shared_ptr<TipPanel> shown;  // null if there is none
    std::shared_ptr<TipPanel> worn = equip.fresh();
    bool hasButtons = false;

    TipUIManager() {
        worn->isBeside = true;
        DialogManager::current().addEventListener(UIEvent::DialogClose, then(&TipUIManager::windowClosed));
        addEvent(Events::eqdata_update, &TipUIManager::follow);
    }
    // Called when any window was closed. A tip with buttons closes when the last panel was closed, because its buttons
    // are for this panel. If the closed window was the tip itself, it is forgotten.
    void windowClosed() {
        bool hasLostPanel = hasButtons && !UIopenManager::isOpenModule();
        bool wasTipClosed = shown && !shown->scene();
        if (hasLostPanel || wasTipClosed) close();
    }
    // Updates the tip after a change of the player's items. If the item is gone, the tip closes. If the player has put
    // on other equipment, the tip opens again and compares the item with that.
    void follow() {
        if (!shown) return;
        bool isThere = shown->follow();
        if (!isThere) return close();
        Hooks::Item item = shown->item();
        std::string from = shown->from();
        if (comparable(item, from) != shown->compared()) show(item, hasButtons, from);
    }
    // Closes the open tip, and opens that of an item. `from` is the name of the screen on which the item was tapped.
    void show(const Hooks::Item& item, bool buttons, const std::string& from) {
        session<MobiletipsManager>().closeAll();
        const Screen<TipPanel>* panel = item ? panelFor(*item, from) : nullptr;
        if (!panel) return;
        close();
        shown = std::static_pointer_cast<TipPanel>(panel->shared().self());
        auto compared = comparable(item, from);
        hasButtons = buttons;
        shown->setData(item, buttons, from, compared);
        shown->closeHandler(then(&TipUIManager::tipClosed));
        shown->show();
        showWorn(compared);
        place(compared != nullptr, dynamic_cast<const EquipVO*>(item.get()), from);
        // The tap that has opened this tip is still being handled, and must not close it again. So the tip only reacts
        // to taps from the next frame on.
        doFrameOnce(1, &TipUIManager::listenToTaps);
    }
    void listenToTaps() {
        if (shown) UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TipUIManager::removeTips));
    }
    // Called when the tip was closed. The type "beside" means that the player has touched the screen beside it. When he
    // lifts the finger, lookOn() opens the tip of the item that lies there.
    void tipClosed(const std::string& type) {
        if (type == "beside") UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TipUIManager::lookOn));
    }

    // The equipment that the player wears in place of the item. Null if the item isn't shown in a comparing window, if
    // it is for another class, or if he wears nothing there.
    static ItemDataManager::Equip comparable(const Hooks::Item& item, const std::string& from) {
        bool isComparingWindow = from == "beibao" || from == "paihangbang" || from == "otherinfo";
        auto* equip = dynamic_cast<const EquipVO*>(item.get());
        if (!equip || !isComparingWindow) return {};
        bool isForOtherClass = equip->job && equip->job != myself().faction;
        if (isForOtherClass && !EqConst::isBasePart(equip->part)) return {};
        auto compared = wornInPlaceOf(*equip);
        bool isComparable = compared && compared->type == equip->type && compared != item;
        return isComparable ? compared : nullptr;
    }
    // The equipment that the player wears on the part for which this piece is made. Rings and bracelets are worn on two
    // parts with consecutive numbers. If another player wears this piece on the second part, it is compared with what
    // the player wears there. `basouIndex` is the slot in which the other player wears it.
    static ItemDataManager::Equip wornInPlaceOf(const EquipVO& equip) {
        constexpr int32_t ring = 4, bracelet = 6;
        bool isPair = equip.part == ring || equip.part == bracelet;
        if (!isPair) return wornAt(equip.part);
        int32_t secondPart = equip.part + 1;
        bool isWornOnSecond = equip.basouIndex % 100 == secondPart;
        auto first = isWornOnSecond ? nullptr : wornAt(equip.part);
        return first ? first : wornAt(secondPart);
    }
    // Shows the tip of the worn equipment on the left of the item's tip.
    void showWorn(const ItemDataManager::Equip& compared) {
        worn->removeSelf();
        if (!compared) return;
        worn->setData(compared, false, "juese");
        worn->setPosition(-worn->width() - 6, 0);
        shown->addChild(worn);
    }

    // Puts the tip into its place. With the tip of the worn equipment on its left, it stands right of the middle. While
    // a wide panel is open, it stands on the left half of the screen if the item was tapped on the right half, and the
    // other way round. In all other cases it stays in the middle, or left of it if there are pictures on its right.
    void place(bool isCompared, bool isEquip, const std::string& from) const {
        double middle = StageObj::startWidth / 2;
        if (isCompared) return shown->x(middle + distanceToMiddle / 2);
        auto isOpen = [](const char* key) { return UIopenManager::isOpen(key); };
        bool isOverWidePanel = from == "duihuan" || any(widePanels, isOpen);
        if (isOverWidePanel) {
            bool isItemLeft = StageObj::toUI(UIMouseMgr::place(UIMouseMgr::last)).x < middle;
            shown->x(isItemLeft ? middle + distanceToMiddle : middle - shown->width() - distanceToMiddle);
            if (isEquip) shown->putSides(isItemLeft);
        } else if (!isEquip && shown->hasSides()) shown->x(middle - shown->width() + distanceToMiddle);
    }

    // Called when a tap beside the tip has closed it. If the player has tapped another item, the tip of that one opens.
    void lookOn(const UIMouseEvent& event) {
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TipUIManager::lookOn));
        if (!UIMouseMgr::isStill(event.touchPointID)) return;
        for (const Node3D* node = event.hit; node; node = node->parent()) {
            auto* slot = dynamic_cast<const Basebox*>(node);
            if (slot && slot->data() && slot->showTips) return show(slot->data(), slot->isShowTipsBut, slot->itemFrom);
        }
    }
    // Closes the tip after a tap beside it.
    void removeTips(const UIMouseEvent& event) {
        if (UIMouseMgr::isTap(event.touchPointID) && !event.isOver(*shown)) close();
    }
    void close() {
        if (!shown) return;
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TipUIManager::removeTips));
        std::shared_ptr<TipPanel> closed = std::exchange(shown, nullptr);
        closed->close();  // sends UIEvent::DialogClose, and windowClosed() must not find the tip any more
    }
};

const Answer tips(Hooks::showTips, [](const Hooks::Item& item, bool buttons, const std::string& from) {
    session<TipUIManager>().show(item, buttons, from);
});
// While a tip is open, a tap beside it only closes the tip, and doesn't reach other components.
const Answer isThere(Hooks::isTipShown, [] {
    auto* tips = session().find<TipUIManager>();
    return tips && tips->shown;
});
const TouchGuard onlyTip([](const UIPoint&) { return Hooks::isTipShown(); });

// For scripts. They pass an item, or a record with the field "award_item". Such a record is a whole reward, or a single
// prize if it also has the field "lb".
void showGiven(ScriptValue given, ScriptValue, bool buttons, std::string from) {
    auto& tips = session<TipUIManager>();
    ScriptValue award = given.object() ? given.get("award_item") : ScriptValue();
    if (!award.truthy()) return tips.show(fromScript<Hooks::Item>(given), buttons, from);
    session<MobiletipsManager>().closeAll();
    if (!given.get("lb").truthy()) return session<TipAward>().showTip(fromScript<TipAward::Reward>(given));
    auto prize = MoreUtil::getVobycid(fromScript<int32_t>(award));
    if (prize) prize->counts = fromScript<int64_t>(given.get("award_num"));
    tips.show(prize, false, "jiangpin");
}
const OfferAs tipOfScript("TipUIManager.show", showGiven, nullptr, true, "");
const OfferAs noTip("TipUIManager.removeTips", [] { session<TipUIManager>().close(); });

}  // namespace
