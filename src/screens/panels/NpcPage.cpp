/*
 * Looks up the page for an NPC's type and gives it the NPC's record before returning it.
 */
#include "screens/panels/NpcPage.h"

#include "script/Extension.h"

UIBase3D* NpcPages::of(const NpcTag& npc) {
    auto known = find(npc.type);
    if (!known) return nullptr;
    UIBase3D& page = (*known)();
    Value record = Value::object({{"type", npc.type}, {"npcid", npc.npcid}});
    page.dataSource(record);
    Extension::goOn(page, "tag", {fromValue(record)});
    return &page;
}
