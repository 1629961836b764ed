#pragma once
#include "velm/StageObj.h"

#include <cstdint>
#include <vector>

class Node3D;
class UIBase3D;

// A position that is given by its distance from an edge or from the middle of the canvas.
struct Anchor {
    enum Edge : int8_t { Near, Middle, Far };  // Near: left or top; Far: right or bottom

    Edge horizontal = Near, vertical = Near;
    double x = 0, y = 0;  // the distance from the edge inwards, or from the middle to the right and down

    // The position of `part`, in units of the canvas. At the left and right edge the notch of the display is left free.
    UIPoint placeOf(const UIBase3D& part) const;
};

// Places components relative to the canvas, and again whenever the display's size changes.
struct UILayout {
    static void layout(UIBase3D& part, const Anchor& place);
    // Places the node at a fraction of the canvas's size plus an offset: percentX = 0.5 is the middle. With a fraction
    // of 0 that coordinate isn't changed.
    static void layout(Node3D& node, double percentX = 0, double percentY = 0, double offsetX = 0, double offsetY = 0);
    // Places all nodes again that were given to layout().
    static void dolayout();
    // doHLayout() arranges nodes in a row, doVLayout() in a column and doGridLayout() in a grid, `gap` apart. They
    // aren't arranged again when the display's size changes. Only scripts call these functions.
    static void doHLayout(const std::vector<Node3D*>& nodes, double startX = 0, double startY = 0, double gap = 100);
    static void doVLayout(const std::vector<Node3D*>& nodes, double startX = 0, double startY = 0, double gap = 100);
    static void doGridLayout(const std::vector<Node3D*>& nodes, double startX = 0, double startY = 0, double gapX = 100,
                             double gapY = 100, int numPerLine = 3);
    // The width of the display's notch in units of the canvas. Components at the left and right edge keep this
    // distance.
    static int getOff();
};
