#pragma once
#include "base/HtmlUtil.h"
#include "base/maps.h"
#include "base/owner.h"
#include "gamedata/DragVO.h"

#include <map>

// What stones have worked into them: attributes, and effects whose value is their level. The server tells of it by the
// numbers of slots, apart from the items.
struct ZhuLingData : Owner {
    ZhuLingData();

    std::map<int32_t, std::vector<Washed>> zhuilingData;
    const std::vector<Washed>& of(int32_t seq) const { return valueIn(zhuilingData, seq); }
    Html getZhuLingShowText(int32_t seq) const { return getZhulingTextByArr(of(seq)); }

    // A line for each, or for two of them where there are many.
    static Html getZhulingTextByArr(const std::vector<Washed>& entries);
    static Html textOf(const Washed& entry, std::string_view colourOfEffects = "#f9f5e0");

    void clearBag(int32_t container);
};
