#pragma once
#include "engine/core/Node3D.h"

// Stands in a pass list before the nodes that are clipped, and again where a closer clip has ended.
class ScrollRectNode : public Node3D {
public:
    ScrollRectNode();

    Rectangle scrollRect;  // as its owner set it, in the owner's coordinates
    Rectangle rect;        // the same in pixels of the screen, cut by those around it
    bool clips = false;    // false shows everything
};

// Shows its owner and all below it only where `node`, and what hangs there, would be drawn. Masks don't nest, and those
// of one frame add up.
class MaskNode : public Node3D {
public:
    explicit MaskNode(std::shared_ptr<Node3D> node = nullptr);

    std::shared_ptr<Node3D> node;  // without one, the mask ends
};
