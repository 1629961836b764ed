#include "gamedata/RouteTarget.h"

#include <charconv>

std::vector<RouteTarget> RouteTarget::in(std::string_view text) {
    std::vector<RouteTarget> all;
    const char* end = text.data() + text.size();
    for (size_t open = text.find('('); open != text.npos; open = text.find('(', open + 1)) {
        RouteTarget target;
        const char* at = text.data() + open;
        bool isWhole = true;
        for (int32_t* number : {&target.scene, &target.thing, &target.x, &target.y}) {
            auto [behind, error] = std::from_chars(at + 1, end, *number);
            isWhole &= error == std::errc() && *number >= 0 && behind < end;
            if (!isWhole) break;
            at = behind;
            isWhole = *at == (number == &target.y ? ')' : ',');
        }
        target.at = open, target.size = static_cast<size_t>(at + 1 - text.data()) - open;
        if (isWhole) all.push_back(target);
    }
    return all;
}
