#pragma once
#include "velm/UILabel.h"

#include <algorithm>

// Gives a label this font size, or a smaller one if the text would be wider than the label. The names of players are
// long when they begin with the name of another server. `room` is the available width, if it is larger than that of the
// label.
inline void fitText(UILabel& label, int size = 18, double room = 0) {
    label.size(size);
    double available = std::max(label.width(), room), textWidth = label.textWidth();
    if (textWidth > available) label.size(static_cast<int>(size * available / textWidth));
}
