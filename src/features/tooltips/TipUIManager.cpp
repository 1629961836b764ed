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

// While one of these panels is open, the tip stands on the other half of the screen than the tapped item.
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

// Shows the tip of an item, and beside it the tip of the equipment that the player wears in its place. There is only
// one tip at a time. A tap beside it closes it.
struct TipUIManager : Owner {
    std::shared_ptr<TipPanel> shown;  // null if there is none
    std::shared_ptr<TipPanel> worn = equip.fresh();
    bool hasButtons = false;

    TipUIManager() {
        worn->isBeside = true;
        DialogManager::current().addEventListener(UIEvent::DialogClose, then(&TipUIManager::windowClosed));
        addEvent(Events::eqdata_update, &TipUIManager::follow);
    }
    // The buttons of a tip belong to the panel below it, so the tip closes together with this panel.
    void windowClosed() {
        bool hasLostPanel = hasButtons && !UIopenManager::isOpenModule();
        if (hasLostPanel || (shown && !shown->scene())) close();
    }
    // Updates the tip after a change of the player's items. If he has put on other equipment, the item is compared with
    // that.
    void follow() {
        if (!shown) return;
        if (!shown->follow()) return close();
        Hooks::Item item = shown->item();
        std::string from = shown->from();
        if (comparable(item, from) != shown->compared()) show(item, hasButtons, from);
    }
    // Opens the tip of an item, in place of the one that is open.
    void show(const Hooks::Item& item, bool buttons, const std::string& from) {
        session<MobiletipsManager>().closeAll();
        const Screen<TipPanel>* panel = item ? panelFor(*item, from) : nullptr;
        if (!panel) return;
        close();
        shown = std::static_pointer_cast<TipPanel>(panel->shared().self());
        auto compared = comparable(item, from);
        hasButtons = buttons;
        shown->setData(item, buttons, from, compared);
        // With the type "beside" a touch beside the tip has closed it. When the finger is lifted, lookOn() opens the
        // tip of the item there.
        shown->closeHandler(then([this](const std::string& type) {
            if (type == "beside") UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TipUIManager::lookOn));
        }));
        shown->show();
        showWorn(compared);
        place(compared != nullptr, dynamic_cast<const EquipVO*>(item.get()), from);
        // From the next frame on, because the touch that has opened the tip must not close it again.
        doFrameOnce(1, [this] {
            if (shown) UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TipUIManager::removeTips));
        });
    }

    // The equipment that the player wears in place of the item. Null if the item isn't shown in a comparing window, if
    // it is for another class, or if he wears nothing there.
    static ItemDataManager::Equip comparable(const Hooks::Item& item, const std::string& from) {
        bool isCompared = from == "beibao" || from == "paihangbang" || from == "otherinfo";
        auto* equip = dynamic_cast<const EquipVO*>(item.get());
        if (!equip || !isCompared) return {};
        if (equip->job && equip->job != myself().faction && !EqConst::isBasePart(equip->part)) return {};
        // Rings and bracelets are worn in pairs. The second one is compared with the player's second one.
        bool isPair = equip->part == 4 || equip->part == 6;
        bool isSecond = isPair && equip->basouIndex % 100 == equip->part + 1;
        auto compared = wornAt(equip->part + isSecond);
        if (!compared && isPair) compared = wornAt(equip->part + 1);
        return compared && compared->type == equip->type && compared != item ? compared : nullptr;
    }
    void showWorn(const ItemDataManager::Equip& compared) {
        worn->removeSelf();
        if (!compared) return;
        worn->setData(compared, false, "juese");
        worn->setPosition(-worn->width() - 6, 0);
        shown->addChild(worn);
    }

    // Puts the tip into its place. With a second tip beside it, it stands right of the middle. While a wide panel is
    // open, it stands on the other half of the screen than the tapped item. Otherwise it stays in the middle, or
    // left of it if there are pictures on the right side of the tip.
    void place(bool isCompared, bool isEquip, const std::string& from) const {
        double middle = StageObj::startWidth / 2;
        if (isCompared) return shown->x(middle + distanceToMiddle / 2);
        auto isOpen = [](const char* key) { return UIopenManager::isOpen(key); };
        if (from == "duihuan" || any(widePanels, isOpen)) {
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
    void removeTips(const UIMouseEvent& event) {
        if (UIMouseMgr::isTap(event.touchPointID) && !event.isOver(*shown)) close();
    }
    void close() {
        if (!shown) return;
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TipUIManager::removeTips));
        std::exchange(shown, nullptr)->close();  // `shown` is already null when the window sends its events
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
