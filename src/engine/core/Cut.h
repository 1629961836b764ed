#pragma once
#include "engine/core/MaterialBase.h"
#include "engine/core/Node3D.h"

#include <memory>

// Shows only what lies in a rectangle, from its place in a pass list to that of the next one.
struct ScrollRectMaterial : MaterialBase {
    void draw(Nodes nodes) override;

    Rectangle rect;     // in pixels of the screen, cut by those around it
    bool clips = true;  // false shows everything
};

// Shows only what falls on `node` and all below it. Without a node the mask ends. Masks don't nest, and those of one
// frame add up.
struct MaskMaterial : MaterialBase {
    void draw(Nodes nodes) override;

    std::shared_ptr<Node3D> node;
};

// How a node is cut, with all below it.
struct Cut {
    Rectangle scrollRect;  // in coordinates of the node
    bool clips = false;
    ScrollRectMaterial clip;
    MaskMaterial mask;
};
