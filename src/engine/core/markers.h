#pragma once
#include "engine/core/Node3D.h"

// Stands in a pass list before the clipped nodes, and again behind what clipped them closer.
class ScrollRectNode : public Node3D {
public:
    Rectangle scrollRect;  // as its owner set it, in the owner's coordinates
    Rectangle rect;        // the same in pixels of the screen, from the top left, cut by those around it
    bool clips = true;
    ScrollRectNode* last = nullptr;  // the next one around it
};

// Shows its owner and all below it only where `node` and what hangs there would draw. Masks don't nest.
class MaskNode : public Node3D {
public:
    std::shared_ptr<Node3D> node;
};
