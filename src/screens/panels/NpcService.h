#pragma once
#include "base/lists.h"

#include <cstdint>

// The tag of a panel that belongs to an NPC.
struct NpcTag {
    int32_t type, npcid;
};

// What an NPC does for the player who comes to him, by the `type` of his row. It stands in the feature's own file:
//   const NpcService shop(1, [](int32_t npc) { session<ShopView>().show(npc); });
struct NpcService {
    // Some types mean something else in each scene.
    NpcService(int32_t type, void (*run)(int32_t npc), int32_t scene = 0) : type(type), scene(scene), run(run) {
        all().push_back(*this);
    }

    static bool serve(int32_t type, int32_t npc, int32_t here = 0) {
        return any(all(), [&](const NpcService& service) {
            return service.type == type && (!service.scene || service.scene == here) && (service.run(npc), true);
        });
    }

private:
    int32_t type, scene;
    void (*run)(int32_t npc);

    static std::vector<NpcService>& all() {
        static std::vector<NpcService> services;
        return services;
    }
};
