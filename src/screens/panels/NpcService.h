#pragma once
#include "base/Rows.h"
#include "screens/panels/MenuParams.h"

#include <cstdint>

// The tag for opening a panel that belongs to an NPC.
struct NpcTag {
    int32_t type, npcid;
};

// A function that is called for an NPC, by the `type` of the NPC in his table.
template <class Kind> struct NpcDeed : private Rows<Kind, std::pair<int32_t, int32_t>, void (*)(int32_t npc)> {
    // Sets the function that is called for all NPCs of this type. If a `scene` is given, the function is called only
    // for the NPCs in that scene, in place of the general function.
    NpcDeed(int32_t type, void (*run)(int32_t npc), int32_t scene = 0,
            std::source_location at = std::source_location::current())
        : NpcDeed::Rows({type, scene}, run, at) {}

    // Calls the function for this type of NPC. Returns false when there is none. `here` is the present scene.
    static bool serve(int32_t type, int32_t npc, int32_t here = 0) {
        auto run = NpcDeed::find(std::pair(type, here));
        if (!run) run = NpcDeed::find(std::pair(type, 0));
        if (run) (*run)(npc);
        return run;
    }
};

// Defines the function that is called when the player talks to an NPC of a certain type. Each feature defines the
// functions for its NPCs in its own file:
//   const NpcService shop(1, [](int32_t npc) { session<ShopView>().show(npc); });
struct NpcService : NpcDeed<NpcService> {
    using NpcDeed::NpcDeed;
};
// Opens the panel of an NPC. It closes when the player goes away from the NPC.
void openAt(int32_t npc, const MenuParams& panel);

// Defines the function that is called when the player taps the large button in the window of an NPC. For types of NPCs
// without a function, the button takes him to the place whose entrance this NPC guards.
struct NpcEntrance : NpcDeed<NpcEntrance> {
    using NpcDeed::NpcDeed;
};
