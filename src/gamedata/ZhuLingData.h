#pragma once
#include "base/HtmlUtil.h"
#include "base/maps.h"
#include "base/owner.h"
#include "gamedata/DragVO.h"

#include <map>

// The attributes and effects that the player has infused into stones. The server sends them separately from the items,
// by the number of the slot in which a stone lies.
struct ZhuLingData : Owner {
    ZhuLingData();

    std::map<int32_t, std::vector<Washed>> zhuilingData;
    const std::vector<Washed>& of(int32_t seq) const { return valueIn(zhuilingData, seq); }
    Html getZhuLingShowText(int32_t seq) const { return getZhulingTextByArr(of(seq)); }

    // A text with a line for each entry. If there are many, each line contains two.
    static Html getZhulingTextByArr(const std::vector<Washed>& entries);
    static Html textOf(const Washed& entry, std::string_view colourOfEffects = "#f9f5e0");

    // Removes the data for all slots of a container.
    void clearBag(int32_t container);
};
