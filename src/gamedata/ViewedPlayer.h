#pragma once
#include "base/owner.h"
#include "gamedata/DragVO.h"
#include "gamedata/ThingData.h"

// Another player whose equipment the player is looking at, with the data for the tooltips of this equipment.
struct ViewedPlayer : UsData, std::enable_shared_from_this<ViewedPlayer> {
    std::vector<std::shared_ptr<EquipVO>>
        showBaseEqarr;  // what he wears with his first class. The index is the part - 1

    struct Part {
        int32_t reglvl = 0, spirit = 0;  // the enhancement level of a part, and the level of its holy spirit
    };
    std::vector<Part> qianhuaPart;                       // the index is the part - 1
    std::map<int32_t, std::vector<Washed>> otherXilian;  // the additional attributes of each part
    std::map<int32_t, int32_t> otherQiLingPart;          // the awakening level of each part
    std::map<int32_t, std::vector<Washed>> zhulingData;  // the infused attributes of the item in each slot

    // Returns the enhancement level and the spirit level of a part of the body. `place` is the number of the part, from
    // 1.
    Part partAt(size_t place) const { return place <= qianhuaPart.size() ? qianhuaPart[place - 1] : Part{}; }
};

// The player whose data the server has sent last.
struct LastViewed : Owner {
    std::shared_ptr<const ViewedPlayer> player;
};
