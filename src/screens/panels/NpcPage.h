#pragma once
#include "base/Rows.h"
#include "screens/panels/NpcService.h"
#include "script/session.h"
#include "velm/UIBase3D.h"

// What stands in the window of an NPC, by the `type` of his row. A page takes the NPC as its record, which has
// his `type` and `npcid`, and enters itself at the end of its own file:
//   const NpcPage<NpcHuifuView> healer(313);
struct NpcPages : Rows<NpcPages, int32_t, UIBase3D& (*)()> {
    static bool has(int32_t type) { return find(type); }
    // Filled for this NPC; nothing when nobody of his type has a page.
    static UIBase3D* of(const NpcTag& npc);
};

template <class Page> struct NpcPage : Registered<Page>, private NpcPages {
    explicit NpcPage(int32_t type, std::source_location at = std::source_location::current())
        : NpcPage(type, type, at) {}
    NpcPage(int32_t first, int32_t last, std::source_location at = std::source_location::current()) {
        auto page = []() -> UIBase3D& { return session<Page>(); };
        for (int32_t type = first; type <= last; ++type) enter(type, page, at);
    }
};
