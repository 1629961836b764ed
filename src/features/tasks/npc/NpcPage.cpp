/*
 * Looks up the page for an NPC's type and fills it before returning it.
 */
#include "features/tasks/npc/NpcPage.h"

#include "script/session.h"

UIBase3D* NpcPages::of(const NpcTag& npc) {
    const NpcPageRow* row = find(npc.type);
    auto* page = row ? dynamic_cast<UIBase3D*>(session().getInstanceScript(row->page)) : nullptr;
    if (page) row->fill(*page, npc);
    return page;
}
