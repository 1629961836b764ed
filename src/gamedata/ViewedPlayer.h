#pragma once
#include "base/owner.h"
#include "gamedata/DragVO.h"
#include "gamedata/ThingData.h"

// The player whom the player has looked at last, with all that tips tell of his equipment.
struct ViewedPlayer : Owner {
    std::shared_ptr<UsData> data;
    std::vector<std::shared_ptr<EquipVO>> showBaseEqarr;  // worn with his first class, by part - 1

    struct Part {
        int32_t reglvl = 0, spirit = 0;  // enhancement, and the level of its holy spirit
    };
    std::vector<Part> qianhuaPart;                       // by part - 1
    std::map<int32_t, std::vector<Washed>> otherXilian;  // by part
    std::map<int32_t, int32_t> otherQiLingPart;          // awakening, by part
    std::map<int32_t, std::vector<Washed>> zhulingData;  // infusion, by slot
};
