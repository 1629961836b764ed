#pragma once
#include "features/tooltips/TipRows.h"

struct EquipVO;
struct WornPlace;

// All that a piece of equipment gives, by where it comes from: the piece itself, what was made of it, the place in
// which it is worn, and the sets that it belongs to.
struct EqTipsProView : TipRows {
    // With another piece beside it, the better luck is marked.
    static void setData(TipRows& rows, const EquipVO& item, const WornPlace& place, const EquipVO* compared);
    // Which of the weapons of legend it is, that players rent; -1 for all else.
    static int artifact(int32_t cid);
};
