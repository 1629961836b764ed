#include "features/items/bag/messages.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"

namespace {

constexpr int32_t survivalScene = 30600;

// Puts equipment on and takes it off. What is worn changes only when the server says so.
struct BodyEquipControl : BaseControl {
    BodyEquipControl() {
        addEvent("s_addequip", &BodyEquipControl::s_add);
        addEvent("s_deletequip", &BodyEquipControl::s_delete);
        reply(500252, [this] {
            if (isFashion_) SendEvent("s_itemlistbuyseq", int32_t{SequenceUtil::shizhuang});
        });
        reply(500251, [] {});
    }

    void s_add(const std::shared_ptr<EquipVO>& equip, std::optional<int32_t> kind) {
        int32_t cid = Value(equip->cid).i();
        if (myself().sceneId == survivalScene) return con.Send(100243, cid, equip->id + 30000);
        isFashion_ = equip->part > 100 && equip->part % 100 > 10;
        con.Send(100252, WearItem{cid, equip->id, kind.value_or(0)});
    }
    // Without a number it is what the player wears there with his present class.
    void s_delete(int32_t part, std::optional<int32_t> seq) {
        int32_t worn = SequenceUtil::getBodySeq(part) + 100 * static_cast<int32_t>(ItemDataManager::getFunIndex());
        if (myself().sceneId == survivalScene) worn += 30000;
        con.Send(100251, seq.value_or(0) ? *seq : worn);
    }

    bool isFashion_ = false;
};

const Registered<BodyEquipControl> entered;

}  // namespace
