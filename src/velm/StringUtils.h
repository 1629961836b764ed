#pragma once
#include "base/number.h"
#include "base/text.h"
#include "base/value.h"
#include "engine/core/Rectangle.h"

#include <functional>

// Converts between comma-separated texts and lists or rectangles. Only scripts call these functions.
struct StringUtils {
    // Returns `list` with its first entries replaced by the parts of a comma-separated text. The parts are converted by
    // `type`. Without it "true" and "false" become flags, and all others stay texts.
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
