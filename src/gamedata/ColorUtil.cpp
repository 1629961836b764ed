/*
 * Maps an item's quality to a colour and writes names in it as markup.
 */
#include "gamedata/ColorUtil.h"

#include "base/HtmlUtil.h"
#include "gamedata/DragVO.h"

#include <algorithm>
#include <iterator>

uint32_t ColorUtil::getStrByColor(int32_t quality) {
    constexpr uint32_t colors[] = {0xDCD9C3, 0x55E714, 0x0DECFC, 0xF40AFD, 0xFD820A, 0xEA4897, 0xFF0000};
    // Negatives must be caught first, because as size_t they would become huge and get the last
    // colour. Quality 9 gets that of 6.
    return quality < 0 ? 0 : colors[std::min<size_t>(quality, std::size(colors) - 1)];
}

std::string ColorUtil::getColorStr(uint32_t color) {
    char text[16];
    std::snprintf(text, sizeof text, "#%06x", color);
    return text;
}

Html ColorUtil::nameOf(const PropsVO& item) { return colored(getColorStr(getStrByColor(item.color)), item.name); }
