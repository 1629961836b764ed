#pragma once
#include "velm/StageObj.h"

#include <cstdint>
#include <vector>

class Node3D;
class UIBase3D;

// Where a part rests on the display: so far from these edges inwards, at the sides beside the notch, or so far behind
// the middle.
struct Anchor {
    enum Edge : int8_t { Near, Middle, Far };  // left or top, the middle, right or bottom

    Edge horizontal = Near, vertical = Near;
    double x = 0, y = 0;

    UIPoint placeOf(const UIBase3D& part) const;
};

// Keeps parts in their places, whatever size the display has.
struct UILayout {
    static void layout(UIBase3D& part, const Anchor& place);
    // At a share of the canvas's size. A share of 0 leaves that direction alone.
    static void layout(Node3D& node, double percentX = 0, double percentY = 0, double offsetX = 0, double offsetY = 0);
    // Places them all anew.
    static void dolayout();
    // Nothing of ours calls these: in a row, a column or lines, so far from each other.
    static void doHLayout(const std::vector<Node3D*>& nodes, double startX = 0, double startY = 0, double gap = 100);
    static void doVLayout(const std::vector<Node3D*>& nodes, double startX = 0, double startY = 0, double gap = 100);
    static void doGridLayout(const std::vector<Node3D*>& nodes, double startX = 0, double startY = 0, double gapX = 100,
                             double gapY = 100, int numPerLine = 3);
    // What stands at the left or right edge keeps so far from it, in units of the canvas: a wide display has a notch.
    static int getOff();
};
