#pragma once
#include "screens/panels/NpcService.h"
#include "script/session.h"
#include "velm/UIBase3D.h"

// What stands in the window of an NPC, by the `type` of his row. A page takes the NPC as its record, and enters itself
// at the end of its own file:
//   const NpcPage<NpcHuifuView> healer(313);
class NpcPages {
public:
    static bool has(int32_t type) { return find(type); }
    // Filled for this NPC; nothing when nobody of his type has a page.
    static UIBase3D* of(const NpcTag& npc);

protected:
    struct Row {
        int32_t first, last;
        UIBase3D& (*page)();
        void (*fill)(UIBase3D& page, const NpcTag& npc);
    };
    static std::vector<Row>& all();

private:
    static const Row* find(int32_t type);
};

template <class Page> struct NpcPage : private NpcPages {
    explicit NpcPage(int32_t type) : NpcPage(type, type) {}
    NpcPage(int32_t first, int32_t last) {
        all().push_back({first, last, []() -> UIBase3D& { return session<Page>(); },
                         [](UIBase3D& page, const NpcTag& npc) { static_cast<Page&>(page).dataSource(npc); }});
    }
};
