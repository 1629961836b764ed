#pragma once
#include "engine/core/markers.h"

class Camera3D;

// Walks the tree once a frame: brings what moved up to date and lists what is to be drawn, with the marks of clips and
// masks before and behind the nodes that they hold for.
class BasicDoTransform3D {
public:
    void doTransformCamera(Camera3D& camera);
    void doTransform(const Node3D& root);

    std::vector<Node3D*> passNodess[2];  // the world, the interface
    int dtcounter = 0;                   // nodes visited

private:
    void doTransformNode(Node3D& node, bool parentChanged, int passIndex);
    Rectangle project(const Node3D& node, const Rectangle& rectangle) const;

    ScrollRectNode* clip_ = nullptr;  // the innermost around the node that is visited
    ScrollRectNode nullScrollRectNode;
    MaskNode nullMaskNode;
};
