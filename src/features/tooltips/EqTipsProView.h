#pragma once
#include "features/tooltips/TipRows.h"

struct EquipVO;
struct WornPlace;

// The part of a tip that lists everything that a piece of equipment gives the player: its own attributes, its
// improvements, those of the part of the body on which it is worn, and the sets to which it belongs.
struct EqTipsProView : TipRows {
    // Fills `rows`. If the piece is compared with another one, an arrow marks a higher luck.
    static void setData(TipRows& rows, const EquipVO& item, const WornPlace& place, const EquipVO* compared);
    // Players can rent legendary weapons (神器). Returns the index of such a weapon; -1 for other equipment.
    static int artifact(int32_t cid);
};
