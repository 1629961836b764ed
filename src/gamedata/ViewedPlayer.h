#pragma once
#include "base/owner.h"
#include "gamedata/DragVO.h"
#include "gamedata/ThingData.h"

// Another player whom the player looks at, with all that tips tell of his equipment.
struct ViewedPlayer : UsData, std::enable_shared_from_this<ViewedPlayer> {
    std::vector<std::shared_ptr<EquipVO>> showBaseEqarr;  // worn with his first class, by part - 1

    struct Part {
        int32_t reglvl = 0, spirit = 0;  // enhancement, and the level of its holy spirit
    };
    std::vector<Part> qianhuaPart;                       // by part - 1
    std::map<int32_t, std::vector<Washed>> otherXilian;  // by part
    std::map<int32_t, int32_t> otherQiLingPart;          // awakening, by part
    std::map<int32_t, std::vector<Washed>> zhulingData;  // infusion, by slot

    Part partAt(size_t place) const { return place <= qianhuaPart.size() ? qianhuaPart[place - 1] : Part{}; }
};

// The one of whom the server has told last.
struct LastViewed : Owner {
    std::shared_ptr<const ViewedPlayer> player;
};
