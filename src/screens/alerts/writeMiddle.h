#pragma once
#include "velm/UILabel.h"

// Writes a message into the middle of the room that the layout has for it. Gives by how much it is too high for that.
inline double writeMiddle(UILabel& label, std::string_view text) {
    label.text(text);
    double more = label.textHeight() - label.height();
    if (more < 0) label.y(label.y() - more / 2);
    return std::max(more, 0.0);
}
