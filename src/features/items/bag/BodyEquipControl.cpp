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

// Puts equipment on and takes it off. What is worn changes only when the server says so.
struct BodyEquipControl : BaseControl {
    BodyEquipControl() {
        addEvent(Events::s_addequip, &BodyEquipControl::s_add);
        addEvent(Events::s_deletequip, &BodyEquipControl::s_delete);
        addEvent(Events::s_deletnyequip,
                 [this](int32_t part) { con.Send(takeOffItem, OwnSlot(SequenceUtil::nyBody + part)); });
        reply(wearItem, [](const Asked<WearItem>& item, Asked<bool> isTapped) {
            int32_t part = table("item")[item->cid].i("part");
            NewSoundControl::getInstance().playAudio("bodyClick");
            if (part > 100 && part % 100 > 10) SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::shizhuang});
            if (isTapped) showWearer(part);
        });
        addEvent(Events::s_zhuangbeimaju,
                 [this](int32_t cid, int32_t takesOff) { con.Send(wearMountGear, cid, takesOff, Aside{isTapped()}); });
        reply(wearMountGear, [](Asked<int32_t> cid, Asked<int32_t> takesOff, Asked<bool> isTapped) {
            if (!takesOff && isTapped) showWearer(table("item")[cid]["part"].i());
        });
        reply(listPartLevels, [](const PartLevels& levels) {
            auto& store = session<ItemDataManager>();
            auto& parts = levels.owner ? store.heroPartArr : store.EquptPartArr;
            parts.clear();
            for (const PartLevel& level : levels.parts)
                parts.push_back({static_cast<int32_t>(parts.size()) + 1, level.reglvl, level.zhufu});
            SendEvent(Events::up_equipt_partdate, levels.owner);
        });
    }
    void start() override {
        askLevels(0);
        askLevels(1);
    }
    void askLevels(int32_t owner) { con.Send(listPartLevels, owner); }

    void s_add(const std::shared_ptr<EquipVO>& equip, std::optional<int32_t> kind) {
        int32_t cid = equip->cid;
        OwnSlot slot = *equip;
        if (slot.told != equip->id) return con.Send(wearInSiege, cid, slot);  // the battleground of survival
        con.Send(wearItem, WearItem{cid, slot, kind.value_or(0)}, Aside{isTapped()});
    }
    // Without a number it is what the player wears there with his present class.
    void s_delete(int32_t part, std::optional<int32_t> seq) {
        const auto& classes = session<UserData>().funArr;
        int32_t worn = MapUtil::getADDBodyFunSeq(SequenceUtil::getBodySeq(part), myself().faction, classes);
        con.Send(takeOffItem, OwnSlot(seq.value_or(0) ? *seq : worn));
    }

    // What is put on by itself opens nothing.
    static bool isTapped() { return !Asker::current.expired(); }
    // What wings and mounts wear is seen on them.
    static void showWearer(int32_t part) {
        const char* panel = EqConst::isWingPart(part) ? "chibang" : EqConst::isMaJuPart(part) ? "zuoqi" : nullptr;
        if (panel && !UIopenManager::isOpen(panel)) UIopenManager::Open({.type = panel, .action = MenuParams::OPEN});
    }
};

const Controller<BodyEquipControl> bodyEquipControl;

// For scripts.
const OnScript<std::optional<int32_t>> partLevelsEvent("send_equipt_partdate", [](std::optional<int32_t> owner) {
    session<BodyEquipControl>().con.Send(listPartLevels, owner.value_or(0));  // 0 the player's, 1 the hero's
});

}  // namespace
