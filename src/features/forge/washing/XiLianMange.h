#pragma once
#include "base/maps.h"
#include "base/value.h"
#include "features/forge/washing/messages.h"
#include "gamedata/ItemDataManager.h"
#include "net/BaseControl.h"

#include <map>

// Washing (洗炼). Each part of the body has some attributes of its own, whatever equipment the player wears there.
// Washing replaces them by random ones. `part` is the number of a body part, and `kind` that of an attribute.
struct XiLianMange : BaseControl {
    XiLianMange();
    void start() override { con.Send(listWashedParts); }

    static const Value& getSingData(int32_t part) { return table()[part]; }  // null if the part can't be washed
    static std::vector<int32_t> getPartArr();                                // the parts that can be washed
    // The attributes of a part with the results of the last washing. Null until the server has sent them.
    std::vector<WashRow>* getPartPropose(int32_t part) { return findIn(rowsByPart_, part); }
    std::vector<Washed> chongzhu(int32_t part);  // only the present attributes of the part

    static std::string nameOf(int32_t kind);
    static std::string valueOf(int32_t kind, int32_t value);                // a number, or a percentage for some kinds
    static bool BaiFenBi(int32_t kind) { return isListed("bfbsx", kind); }  // whether the value is a percentage
    static bool WeiYiArr(int32_t kind) { return isListed("weiyi", kind); }  // whether a part has this kind at most once
    static int32_t maximum(int32_t part, int32_t kind);                     // the highest value, or 0

    static bool isWashable(const EquipVO& equip) { return !getSingData(equip.part).isNull(); }
    // Some equipment already has washed attributes when the player finds it. He can transfer them to the part.
    static bool isWashed(const EquipVO& equip) { return !equip.chongzhu.empty() && equip.chongzhu[0].value > 0; }
    // All equipment with washed attributes: first the pieces that the player wears, then those in his bag.
    static ItemDataManager::Items washedPieces();

private:
    static const Value& table();
    // Whether the attribute `kind` is in this column of the table, which is the same for all parts.
    static bool isListed(const char* list, int32_t kind);

    std::map<int32_t, std::vector<WashRow>> rowsByPart_;
};
