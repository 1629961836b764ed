#pragma once
#include "base/value.h"
#include "features/character/outfits/messages.h"
#include "gamedata/DragVO.h"
#include "gamedata/OwnSlot.h"
#include "net/BaseControl.h"
#include "script/session.h"

// The divine and the soul outfit, and what the player wears with his second and his third class. Their pieces aren't
// found but made, and made better, out of materials. Only the first divine ones are exchanged in a shop.
struct ShenZhuangControl : BaseControl {
    enum Kind { Divine, Soul, Second, Third };

    void s_hecheng(int32_t cid, const OwnSlot& worn, int32_t count = 0) { con.Send(makeOutfit, cid, worn, count); }

    static const Value& rowOf(int32_t cid);
    static std::shared_ptr<const EquipVO> wornAt(int32_t part, Kind kind = Divine);
    // What can be made for a part: the first piece, or what follows the one that is worn; 0 at the top.
    static int32_t nextOf(int32_t part, Kind kind = Divine);
    static bool canMake(int32_t cid);
    static bool isWaiting(int32_t part, Kind kind);
    static bool isWaiting(Kind kind);
};
