// What the player wants of that which lies on the ground, as his assist settings say.
#include "combat/HookDataControl.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/ItemConst.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/Player.h"
#include "world/player/ThingPickControl.h"

namespace {

using Fuzhu = FuzhuDatacontrol;

// The first check that matches decides, so the order counts: special equipment is judged by its
// own setting and never reaches the level limit for ordinary equipment.
bool isWanted(const std::string& cid) {
    const Value& row = table("item")[cid];
    int32_t id = Value(cid).i(), type = row.i("type"), part = row.i("part");
    if (id < 10) return id == 1 || Fuzhu::arr[Fuzhu::pickMoney];
    if (ItemConst::isType(cid, ItemConst::EQUIP)) {
        if (type > 100) return Fuzhu::getPickbyType(Fuzhu::pickJueXing);
        if (EqConst::isWingPart(part)) return Fuzhu::getPickbyType(Fuzhu::pickYuMao);
        if (EqConst::isShenZhuang(part)) return Fuzhu::getPickbyType(Fuzhu::pickShenZhuang);
        if (EqConst::isHunZhuang(part)) return Fuzhu::getPickbyType(Fuzhu::picjHunZhuang);
        int32_t least = Fuzhu::arr[Fuzhu::pickLevel], level = row.i("lvl");
        // A level of 0, in the table or in the setting, switches the limit off. With a setting of
        // 60, an item of level 50 stays on the ground and one of level 60 is taken.
        return Fuzhu::arr[Fuzhu::pickEquip] && (!level || !least || level >= least);
    }
    if (!type) return true;
    if (EqConst::isMajuType(type)) return Fuzhu::getPickbyType(Fuzhu::pickZuoqi);
    constexpr Fuzhu::Setting kinds[] = {Fuzhu::pickEquip, Fuzhu::pickPotions, Fuzhu::pickMaterials, Fuzhu::pickOthers};
    // Types 1 to 4 pick the entries 0 to 3, and higher ones share entry 2: type 4 follows
    // pickOthers, but type 7 follows pickMaterials.
    return Fuzhu::arr[kinds[type <= 4 ? type - 1 : 2]];
}

// Initialising this constant installs the hooks, before anything here is called.
const bool entered = [] {
    ThingPickControl::isWanted = isWanted;
    HookDataControl::canPick = [](const ThingData& item) { return ThingPickControl::canPick(item); };
    HookDataControl::getPickdata = []() -> int64_t {
        Thing* next = session<ThingPickControl>().getPickdata();
        return next ? next->key.id : 0;
    };
    return true;
}();

}  // namespace
