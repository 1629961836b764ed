#pragma once

class Node3D;

// Keeps nodes at a share of the canvas's size, whatever size the display has.
struct UILayout {
    // A share of 0 leaves that direction alone.
    static void layout(Node3D& node, double percentX = 0, double percentY = 0, double offsetX = 0, double offsetY = 0);
    // Places them all anew.
    static void dolayout();
};
