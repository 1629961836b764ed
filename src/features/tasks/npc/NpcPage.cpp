#include "features/tasks/npc/NpcPage.h"

std::vector<NpcPages::Row>& NpcPages::all() {
    static std::vector<Row> rows;
    return rows;
}

const NpcPages::Row* NpcPages::find(int32_t type) {
    for (const Row& row : all())
        if (row.first <= type && type <= row.last) return &row;
    return nullptr;
}

UIBase3D* NpcPages::of(const NpcTag& npc) {
    const Row* row = find(npc.type);
    UIBase3D* page = row ? &row->page() : nullptr;
    if (page) row->fill(*page, npc);
    return page;
}
