#pragma once
#include "base/lists.h"

#include <cstdint>
#include <vector>

// The tag of a panel that belongs to an NPC.
struct NpcTag {
    int32_t type, npcid;
};

// What an NPC does, by the `type` of his row.
template <class Kind> struct NpcDeed {
    // Some types mean something else in each scene.
    NpcDeed(int32_t type, void (*run)(int32_t npc), int32_t scene = 0) { all().push_back({type, scene, run}); }

    static bool serve(int32_t type, int32_t npc, int32_t here = 0) {
        return any(all(), [&](const Row& row) {
            return row.type == type && (!row.scene || row.scene == here) && (row.run(npc), true);
        });
    }

private:
    struct Row {
        int32_t type, scene;
        void (*run)(int32_t npc);
    };
    static std::vector<Row>& all() {
        static std::vector<Row> rows;
        return rows;
    }
};

// For the player who comes to him. It stands in the feature's own file:
//   const NpcService shop(1, [](int32_t npc) { session<ShopView>().show(npc); });
struct NpcService : NpcDeed<NpcService> {
    using NpcDeed::NpcDeed;
};
// When the player taps the large button in his window. Without one it is the way to where he stands guard.
struct NpcEntrance : NpcDeed<NpcEntrance> {
    using NpcDeed::NpcDeed;
};
