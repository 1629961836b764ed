#pragma once
#include "engine/core/MaterialBase.h"
#include "engine/core/Node3D.h"

#include <memory>

// An entry of a pass list that sets the scissor rectangle. It holds for all nodes behind it, up to the next entry of
// this kind.
struct ScrollRectMaterial : MaterialBase {
    void draw(Nodes nodes) override;

    Rectangle rect;     // in pixels of the window; already intersected with the rectangles of outer nodes
    bool clips = true;  // false switches clipping off
};

// An entry of a pass list that sets the stencil mask. From there on only those pixels are drawn which `node` and its
// children cover. Null switches the mask off. Masks can't be nested. The stencil is cleared once a frame, so a second
// mask of the same frame also shows what lies under the first one.
struct MaskMaterial : MaterialBase {
    void draw(Nodes nodes) override;

    std::shared_ptr<Node3D> node;
};

// How a node and its children are clipped and masked.
struct Clipping {
    Rectangle scrollRect;  // the clip rectangle in the node's own coordinates
    bool clips = false;
    ScrollRectMaterial clip;
    MaskMaterial mask;
};
