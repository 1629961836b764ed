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

// Screens on which the tip stands on the other side than the item.
constexpr const char* large[] = {"beibao", "juese", "hero", "shoucang"};
constexpr double apart = 20;

const Screen<TipPanel> equip("TipsEquipNewView"), gem("TipsGem"), thing("TipsPropsNewView"), prize("TipsItemShowView"),
    skill("TipsSkillNewView");

const Screen<TipPanel>* panelFor(const DragVO& item, const std::string& from) {
    if (from == "jiangpin" && dynamic_cast<const PropsVO*>(&item)) return &prize;
    if (dynamic_cast<const EquipVO*>(&item)) return &equip;
    if (dynamic_cast<const GemVO*>(&item)) return &gem;
    if (dynamic_cast<const PropsVO*>(&item)) return &thing;
    return dynamic_cast<const SkillVO*>(&item) && from == "hero" ? &skill : nullptr;
}

// Shows the one tip that there is, and beside it what the player wears in the same place. A touch elsewhere closes it.
struct TipUIManager : Owner {
    std::shared_ptr<TipPanel> shown, worn = equip.fresh();
    bool hasButtons = false;

    TipUIManager() {
        worn->isBeside = true;
        DialogManager::current().addEventListener(UIEvent::DialogClose, then([this] {
                                                      // Its buttons belong to the window below; one closes it as well.
                                                      bool isAlone = hasButtons && !UIopenManager::isOpenModule();
                                                      if (isAlone || (shown && !shown->scene())) close();
                                                  }));
        addEvent(Events::eqdata_update, &TipUIManager::follow);
    }
    // What he puts on meanwhile is what it is compared with.
    void follow() {
        if (!shown) return;
        if (!shown->follow()) return close();
        auto [item, from] = std::pair(shown->item(), shown->from());
        if (comparable(item, from) != shown->compared()) show(item, hasButtons, from);
    }
    void show(const Hooks::Item& item, bool buttons, const std::string& from) {
        session<MobiletipsManager>().closeAll();
        const Screen<TipPanel>* panel = item ? panelFor(*item, from) : nullptr;  // chests have links as well
        if (!panel) return;
        close();
        shown = std::static_pointer_cast<TipPanel>(panel->shared().self());
        auto own = comparable(item, from);
        hasButtons = buttons;
        shown->setData(item, buttons, from, own);
        shown->closeHandler(then([this](const std::string& type) {
            if (type == "beside") UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TipUIManager::lookOn));
        }));
        shown->show();
        showWorn(own);
        place(own != nullptr, dynamic_cast<const EquipVO*>(item.get()), from);
        // The touch that asked for it is still on its way.
        doFrameOnce(1, [this] {
            if (shown) UIMouseMgr::stage.add(UIEvent::mouseUp, then(&TipUIManager::removeTips));
        });
    }

    // What the player wears in the same place.
    static ItemDataManager::Equip comparable(const Hooks::Item& item, const std::string& from) {
        auto* equip = dynamic_cast<const EquipVO*>(item.get());
        if (!equip || (from != "beibao" && from != "paihangbang" && from != "otherinfo")) return {};
        if (equip->job && equip->job != myself().faction && !EqConst::isBasePart(equip->part)) return {};
        auto& items = session<ItemDataManager>();
        bool isSecond = (equip->part == 4 || equip->part == 6) && equip->basouIndex % 100 == equip->part + 1;
        auto own = items.getDataByPart(equip->part + isSecond);
        if (!own && (equip->part == 4 || equip->part == 6)) own = items.getDataByPart(equip->part + 1);
        return own && own->type == equip->type && own != item ? own : nullptr;
    }
    void showWorn(const ItemDataManager::Equip& own) {
        worn->removeSelf();
        if (!own) return;
        worn->setData(own, false, "juese");
        worn->setPosition(-worn->width() - 6, 0);
        shown->addChild(worn);
    }

    void place(bool isCompared, bool isEquip, const std::string& from) const {
        double middle = StageObj::startWidth / 2;
        if (isCompared) return shown->x(middle + apart / 2);
        if (from == "duihuan" || any(large, [](const char* key) { return UIopenManager::isOpen(key); })) {
            bool isLeft = StageObj::toUI(UIMouseMgr::place(UIMouseMgr::last)).x < middle;
            shown->x(isLeft ? middle + apart : middle - shown->width() - apart);
            if (isEquip) shown->setTexiaoLeft(isLeft);
        } else if (!isEquip && shown->isShowTexiao()) shown->x(middle - shown->width() + apart);
    }

    // The tap beside it was on another thing.
    void lookOn(const UIMouseEvent& event) {
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TipUIManager::lookOn));
        for (const Node3D* at = UIMouseMgr::isStill(event.touchPointID) ? event.hit : nullptr; at; at = at->parent())
            if (auto* slot = dynamic_cast<const Basebox*>(at); slot && slot->data() && slot->showTips)
                return show(slot->data(), slot->isShowTipsBut, slot->itemFrom);
    }
    void removeTips(const UIMouseEvent& event) {
        if (UIMouseMgr::isTap(event.touchPointID) && !event.isOver(*shown)) close();
    }
    void close() {
        if (!shown) return;
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&TipUIManager::removeTips));
        std::exchange(shown, nullptr)->close();
    }
};

const Answer tips(Hooks::showTips, [](const Hooks::Item& item, bool buttons, const std::string& from) {
    session<TipUIManager>().show(item, buttons, from);
});
// A touch beside a tip only closes that.
const Answer isThere(Hooks::isTipShown, [] {
    auto* tips = session().find<TipUIManager>();
    return tips && tips->shown;
});
const TouchGuard onlyTip([](const UIPoint&) { return Hooks::isTipShown(); });

// Scripts show rewards as well, and a single prize, which has an "lb".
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
