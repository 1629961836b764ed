#pragma once
#include "velm/UILabel.h"

#include <algorithm>

// A text has this size, or a smaller one where it would run into what stands beside it: players of other servers have
// theirs before their names. Some have more room than their label.
inline void fitText(UILabel& label, int size = 18, double room = 0) {
    label.size(size);
    room = std::max(label.width(), room);
    if (double length = label.textWidth(); length > room) label.size(static_cast<int>(size * room / length));
}
