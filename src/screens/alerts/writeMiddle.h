#pragma once
#include "velm/UILabel.h"

// Writes a text into a label and centres it vertically. Returns by how much the text is higher than the label, or 0.
inline double writeMiddle(UILabel& label, std::string_view text) {
    label.text(text);
    double excess = label.textHeight() - label.height();
    if (excess < 0) label.y(label.y() - excess / 2);
    return std::max(excess, 0.0);
}
