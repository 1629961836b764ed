#pragma once
#include "gamedata/ItemDataManager.h"
#include "screens/widgets/Basebox.h"
#include "velm/Clip.h"

// Which part of his equipment is meant: the piece that he wears there, over the picture of its empty place.
inline void showPart(Clip& place, int32_t part) {
    constexpr const char* name = "worn";
    place.skin("png.juese.gezi_" + std::to_string(part));
    auto* piece = static_cast<Basebox*>(place.getChildByName(name));
    if (!piece) {
        piece = &place.add<Basebox>("");
        piece->name = name;
        piece->showTips = false;
        piece->scale(place.width() / piece->itemW);
    }
    auto worn = wornAt(part);
    piece->visible(worn != nullptr);
    piece->data(worn);
}
