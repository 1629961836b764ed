#include "features/companions/mounts/events.h"
#include "features/forge/enhancement/events.h"
#include "features/items/bag/events.h"
#include "features/items/bag/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "net/ScriptRows.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/UIopenManager.h"
#include "velm/Asker.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"

namespace {

const Refusal partLevels(Silent, {listPartLevels});

// Sends the commands for putting equipment on and taking it off. What the player wears changes only when the server has
// answered.
struct BodyEquipControl : BaseControl {
    enum Wearer : int32_t { Player, Hero };
    BodyEquipControl() {
        // Equipment of the player and of his hero is put on or taken off.
        addEvent(Events::s_addequip, &BodyEquipControl::putOn);
        addEvent(Events::s_deletequip, &BodyEquipControl::takeOff);
        // Takes off equipment of the hero. The slot is sent as a plain number, because in the zombies' siege an OwnSlot
        // changes it. There only the player's own slots have other numbers, and those of the hero don't.
        addEvent(Events::s_deletnyequip, [this](int32_t part) {
            constexpr Command<void(int32_t slot)> takeOffHero{takeOffItem.id};
            con.Send(takeOffHero, SequenceUtil::nyBody + part);
        });
        reply(wearItem, &BodyEquipControl::worn);
        // Puts gear (马具) on the mount, or takes it off. `isTapped` isn't sent to the server: the client keeps it with
        // the command, and passes it to the function that handles the answer.
        addEvent(Events::s_zhuangbeimaju,
                 [this](int32_t cid, int32_t takesOff) { con.Send(wearMountGear, cid, takesOff, Aside{isTapped()}); });
        reply(wearMountGear, [](Asked<int32_t> cid, Asked<int32_t> takesOff, Asked<bool> isTapped) {
            if (!takesOff && isTapped) showWearer(table("item")[cid]["part"].i());
        });
        // The levels of the enhanced parts of the body have come.
        reply(listPartLevels, &BodyEquipControl::partLevelsCame);
    }
    void start() override {
        askLevels(Player);
        askLevels(Hero);
    }
    void askLevels(int32_t owner) { con.Send(listPartLevels, owner); }

    // Called when the server has put equipment on the player. `isTapped` is the Aside from putOn().
    void worn(const Asked<WearItem>& item, Asked<bool> isTapped) {
        int32_t part = table("item")[item->cid].i("part");
        NewSoundControl::getInstance().playAudio("bodyClick");
        // The server doesn't report a new outfit in the wardrobe, so the client asks for the wardrobe's content.
        // The parts of these outfits have the numbers 111 to 199, 211 to 299 and so on.
        bool isInWardrobe = part > 100 && part % 100 > 10;
        if (isInWardrobe) SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::shizhuang});
        if (isTapped) showWearer(part);
    }
    // Stores the levels to which the parts of the body are enhanced. They are sent in the order of the parts, from 1
    // on.
    void partLevelsCame(const PartLevels& levels) {
        auto& store = session<ItemDataManager>();
        auto& parts = levels.owner != Player ? store.heroPartArr : store.EquptPartArr;
        parts.clear();
        for (const PartLevel& level : levels.parts) {
            int32_t part = static_cast<int32_t>(parts.size()) + 1;
            parts.push_back({part, level.reglvl, level.zhufu});
        }
        SendEvent(Events::up_equipt_partdate, levels.owner);
    }

    // Puts equipment on. In the zombies' siege there is a separate command for that. The player is there if the slot is
    // sent with another number than usual.
    void putOn(const std::shared_ptr<EquipVO>& equip, std::optional<int32_t> kind) {
        int32_t cid = equip->cid;
        OwnSlot slot = *equip;
        bool isInSiege = slot.told != equip->id;
        if (isInSiege) con.Send(wearInSiege, cid, slot);
        else con.Send(wearItem, WearItem{cid, slot, kind.value_or(0)}, Aside{isTapped()});
    }
    // Takes off the equipment in the slot `seq`. Without `seq` it is the piece that the player wears on this part with
    // his present class.
    void takeOff(int32_t part, std::optional<int32_t> seq) {
        int32_t slotOfFirstClass = SequenceUtil::getBodySeq(part);
        int32_t slotOfPresentClass =
            MapUtil::getADDBodyFunSeq(slotOfFirstClass, myself().faction, session<UserData>().funArr);
        con.Send(takeOffItem, OwnSlot(seq.value_or(0) ? *seq : slotOfPresentClass));
    }

    // Whether the present command was caused by a tap of the player. After such a command showWearer() opens a panel.
    // When the client puts on better equipment by itself, no panel opens.
    static bool isTapped() { return !Asker::current.expired(); }
    // Opens the panel of the wings or of the mount, on which the player sees his new gear for them.
    static void showWearer(int32_t part) {
        const char* panel = nullptr;
        if (EqConst::isWingPart(part)) panel = "chibang";
        else if (EqConst::isMaJuPart(part)) panel = "zuoqi";
        if (panel && !UIopenManager::isOpen(panel)) UIopenManager::Open({.type = panel, .action = MenuParams::OPEN});
    }
};

const Controller<BodyEquipControl> bodyEquipControl;

// For scripts: the owner is a Wearer, and the player if it is missing.
const OnScript<std::optional<int32_t>> partLevelsEvent("send_equipt_partdate", [](std::optional<int32_t> owner) {
    session<BodyEquipControl>().askLevels(owner.value_or(BodyEquipControl::Player));
});

}  // namespace
