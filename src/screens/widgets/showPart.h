#pragma once
#include "gamedata/ItemDataManager.h"
#include "screens/widgets/Basebox.h"
#include "velm/Clip.h"

// Shows the piece of equipment that the player wears on a part of his body, or the picture of the empty slot.
inline void showPart(Clip& place, int32_t part) {
    constexpr const char* name = "worn";
    place.skin("png.juese.gezi_" + std::to_string(part));
    auto* slot = static_cast<Basebox*>(place.getChildByName(name));
    if (!slot) {
        slot = &place.add<Basebox>("");
        slot->name = name;
        slot->showTips = false;
        slot->scale(place.width() / slot->itemW);
    }
    auto worn = wornAt(part);
    slot->visible(worn != nullptr);
    slot->data(worn);
}
