#include "screens/panels/NpcPage.h"

UIBase3D* NpcPages::of(const NpcTag& npc) {
    const NpcPageRow* row = find(npc.type);
    UIBase3D* page = row ? &row->page() : nullptr;
    if (page) row->fill(*page, npc);
    return page;
}
