#include "engine/core/BasicDoTransform3D.h"

#include "engine/core/Camera3D.h"
#include "engine/core/Instance3D.h"

void BasicDoTransform3D::doTransformCamera(Camera3D& camera) {
    bool hasMoved = camera.updateWorld(false);
    if (!hasMoved && !camera.projectionChanged) return;
    camera.invert = camera.worldMatrix().inverse();
    camera.perspectiveProjectionMatirx = camera.perspectiveProjection * camera.invert;
    camera.projectionChanged = false;
}

void BasicDoTransform3D::doTransform(const Node3D& root) {
    for (PassList& nodes : passNodess) nodes.clear();
    dtcounter = 0;
    clip_ = nullptr;
    for (auto& child : root.children()) doTransformNode(*child, false, 0);
}

void BasicDoTransform3D::doTransformNode(Node3D& node, bool parentChanged, int passIndex) {
    ++dtcounter;
    if (!node.visible_) return;
    bool changed = node.updateWorld(parentChanged);
    passIndex = std::max(passIndex, node.passIndex);
    bool isInterface = passIndex > 0;
    PassList& pass = passNodess[isInterface ? 1 : 0];
    if (node.clipping_) return doTransformClipped(node, changed, pass, passIndex);
    if (node.material) pass.add(node, *node.material);
    for (auto& child : node.children_) doTransformNode(*child, changed, passIndex);
}

// Lists a node that has a clip rectangle, a mask or both. First come the entries that switch these on, then the node
// and its children, and at the end the entries that restore the clipping outside the node and switch the mask off.
void BasicDoTransform3D::doTransformClipped(Node3D& node, bool changed, PassList& pass, int passIndex) {
    Clipping& clipping = *node.clipping_;
    ScrollRectMaterial* outerClip = clip_;
    bool hasClip = clipping.clips, hasMask = clipping.mask.node != nullptr;
    if (hasClip) {
        clipping.clip.rect = project(node, clipping.scrollRect);
        if (outerClip) clipping.clip.rect = clipping.clip.rect.intersection(outerClip->rect);
        pass.add(node, clipping.clip);
        clip_ = &clipping.clip;
    }
    if (hasMask) pass.add(node, clipping.mask);
    if (node.material) pass.add(node, *node.material);
    for (auto& child : node.children_) doTransformNode(*child, changed, passIndex);
    if (hasClip) pass.add(node, outerClip ? *outerClip : noClip_);
    if (hasMask) pass.add(node, noMask_);
    clip_ = outerClip;
}

// Converts a rectangle in the node's coordinates into pixels of the window, counted from its top left corner.
Rectangle BasicDoTransform3D::project(const Node3D& node, const Rectangle& rectangle) const {
    const Instance3D& engine = *Instance3D::current;
    Matrix3D toScreen = engine.camera->perspectiveProjectionMatirx * node.worldMatrix();
    auto pixel = [&](double x, double y) {
        Vector3D place = toScreen * Vector3D{float(x), float(y), 0, 1};  // from -1 to 1, y upwards
        return std::pair{(place[0] / 2 + 0.5) * engine.width, (0.5 - place[1] / 2) * engine.height};
    };
    auto [x1, y1] = pixel(rectangle.x, rectangle.y);
    auto [x2, y2] = pixel(rectangle.right(), rectangle.bottom());
    return {std::min(x1, x2), std::min(y1, y2), std::abs(x2 - x1), std::abs(y2 - y1)};
}
