#pragma once
#include "engine/core/Clipping.h"
#include "engine/core/PassList.h"

class Camera3D;

// Walks the tree of nodes once a frame. It computes the world matrices of nodes that have moved, and lists the visible
// nodes in drawing order. Around a node with a clip rectangle or a mask, the list has one entry that switches the
// clipping or the mask on and one that switches it off again.
class BasicDoTransform3D {
public:
    BasicDoTransform3D() { noClip_.clips = false; }

    void doTransformCamera(Camera3D& camera);
    void doTransform(const Node3D& root);

    PassList passNodess[2];  // 0: nodes of the world, 1: nodes of the interface
    int dtcounter = 0;       // how many nodes the last walk has visited, hidden ones included

private:
    // `passIndex` is that of the node's parent. The node can only raise it, see Node3D::passIndex.
    void doTransformNode(Node3D& node, bool parentChanged, int passIndex);
    void doTransformClipped(Node3D& node, bool changed, PassList& pass, int passIndex);
    Rectangle project(const Node3D& node, const Rectangle& rectangle) const;

    ScrollRectMaterial* clip_ = nullptr;  // the innermost clip rectangle around the visited node; null without one
    ScrollRectMaterial noClip_;
    MaskMaterial noMask_;
};
