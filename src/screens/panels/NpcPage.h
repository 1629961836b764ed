#pragma once
#include "base/Rows.h"
#include "screens/panels/NpcService.h"
#include "script/session.h"
#include "velm/UIBase3D.h"

// The pages that the window of an NPC can show, by the `type` of the NPC in his table.
struct NpcPages : Rows<NpcPages, int32_t, UIBase3D& (*)()> {
    static bool has(int32_t type) { return find(type); }
    // The page for this NPC, or null when there is none for his type. The page gets a record with the `type` and the
    // `npcid` by its dataSource().
    static UIBase3D* of(const NpcTag& npc);
};

// Enters a page for one type of NPCs, or for all types from `first` to `last`. Each page does this in its own file:
//   const NpcPage<NpcHuifuView> healer(313);

template <class Page> struct NpcPage : Registered<Page>, private NpcPages {
    explicit NpcPage(int32_t type, std::source_location at = std::source_location::current())
        : NpcPage(type, type, at) {}
    NpcPage(int32_t first, int32_t last, std::source_location at = std::source_location::current()) {
        auto page = []() -> UIBase3D& { return session<Page>(); };
        for (int32_t type = first; type <= last; ++type) enter(type, page, at);
    }
};
