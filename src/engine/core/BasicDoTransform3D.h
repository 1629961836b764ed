#pragma once
#include "engine/core/Cut.h"
#include "engine/core/PassList.h"

class Camera3D;

// Walks the tree once a frame: brings what moved up to date and lists what is to be drawn, with the clips and masks
// before and behind the nodes that they hold for.
class BasicDoTransform3D {
public:
    BasicDoTransform3D() { noClip_.clips = false; }

    void doTransformCamera(Camera3D& camera);
    void doTransform(const Node3D& root);

    PassList passNodess[2];  // the world, the interface
    int dtcounter = 0;       // nodes visited

private:
    void doTransformNode(Node3D& node, bool parentChanged, int passIndex);
    void doTransformCut(Node3D& node, bool changed, int passIndex);
    Rectangle project(const Node3D& node, const Rectangle& rectangle) const;

    ScrollRectMaterial* clip_ = nullptr;  // the innermost around the node that is visited
    ScrollRectMaterial noClip_;
    MaskMaterial noMask_;
};
