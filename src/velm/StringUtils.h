#pragma once
#include "base/number.h"
#include "base/text.h"
#include "base/value.h"
#include "engine/core/Rectangle.h"

#include <functional>

// Lists and rectangles as texts with commas between their numbers. Nothing of ours calls these.
struct StringUtils {
    // The list, with the text's parts in the places of its first entries: as flags and texts, or as `type` makes them.
    static std::vector<Value> fillArray(std::vector<Value> list, std::string_view text,
                                        const std::function<Value(std::string_view part)>& type = nullptr) {
        if (text.empty()) return list;
        auto parts = split(text, ',');
        for (size_t i = 0; i < std::min(list.size(), parts.size()); ++i) {
            if (type) list[i] = type(parts[i]);
            else if (parts[i] == "true" || parts[i] == "false") list[i] = parts[i] == "true";
            else list[i] = std::string(parts[i]);
        }
        return list;
    }
    static std::string rectToString(const Rectangle& area) {
        return numberText(area.x) + "," + numberText(area.y) + "," + numberText(area.width) + "," +
               numberText(area.height);
    }
};
