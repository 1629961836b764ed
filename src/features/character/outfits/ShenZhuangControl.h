#pragma once
#include "base/value.h"
#include "features/character/outfits/messages.h"
#include "gamedata/DragVO.h"
#include "gamedata/OwnSlot.h"
#include "net/BaseControl.h"
#include "script/session.h"

// Equipment that the player doesn't find, but makes from materials: the divine outfit (神装), the soul outfit (魂装),
// and the equipment for his second and third class. From a piece and more materials he makes the next better piece. The
// first divine pieces aren't made, but exchanged for materials in a shop.
struct ShenZhuangControl : BaseControl {
    enum Kind { Divine, Soul, Second, Third };  // the outfits, and the equipment of the two classes

    void make(int32_t cid, const OwnSlot& worn, int32_t count = 0) { con.Send(makeOutfit, cid, worn, count); }

    static const Value& rowOf(int32_t cid);  // the materials and the level that such a piece needs
    static std::shared_ptr<const EquipVO> wornAt(int32_t part, Kind kind = Divine);
    // The kind of piece that the player can make next for a part: the first one, or the one that follows the worn
    // piece. 0 if he wears the best one or hasn't learnt the class.
    static int32_t nextOf(int32_t part, Kind kind = Divine);
    static bool canMake(int32_t cid);  // whether the player has the materials and the level for this piece
    static bool isWaiting(int32_t part, Kind kind);  // whether he can make the next piece for this part
    static bool isWaiting(Kind kind);                // the same for any part
};
