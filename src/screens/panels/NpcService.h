#pragma once
#include "base/Rows.h"
#include "screens/panels/MenuParams.h"

#include <cstdint>

// The tag of a panel that belongs to an NPC.
struct NpcTag {
    int32_t type, npcid;
};

// What an NPC does, by the `type` of his row.
template <class Kind> struct NpcDeed : private Rows<Kind, std::pair<int32_t, int32_t>, void (*)(int32_t npc)> {
    // Some types mean something else in each scene.
    NpcDeed(int32_t type, void (*run)(int32_t npc), int32_t scene = 0,
            std::source_location at = std::source_location::current())
        : NpcDeed::Rows({type, scene}, run, at) {}

    static bool serve(int32_t type, int32_t npc, int32_t here = 0) {
        auto run = NpcDeed::find(std::pair(type, here));
        if (!run) run = NpcDeed::find(std::pair(type, 0));
        if (run) (*run)(npc);
        return run;
    }
};

// For the player who comes to him. It stands in the feature's own file:
//   const NpcService shop(1, [](int32_t npc) { session<ShopView>().show(npc); });
struct NpcService : NpcDeed<NpcService> {
    using NpcDeed::NpcDeed;
};
// Opens what he offers. It closes when the player leaves him.
void openAt(int32_t npc, const MenuParams& panel);

// When the player taps the large button in his window. Without one it is the way to where he stands guard.
struct NpcEntrance : NpcDeed<NpcEntrance> {
    using NpcDeed::NpcDeed;
};
