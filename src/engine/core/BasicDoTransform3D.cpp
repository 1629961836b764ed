#include "engine/core/BasicDoTransform3D.h"

#include "engine/core/Camera3D.h"
#include "engine/core/Instance3D.h"

void BasicDoTransform3D::doTransformCamera(Camera3D& camera) {
    if (camera.updateWorld(false) || camera.projectionChanged) {
        camera.invert = camera.worldMatrix().inverse();
        camera.perspectiveProjectionMatirx = camera.perspectiveProjection * camera.invert;
        camera.projectionChanged = false;
    }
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
    if (node.cut_) return doTransformCut(node, changed, passIndex);
    if (node.material) passNodess[passIndex > 0].add(node, *node.material);
    for (auto& child : node.children_) doTransformNode(*child, changed, passIndex);
}

void BasicDoTransform3D::doTransformCut(Node3D& node, bool changed, int passIndex) {
    Cut& cut = *node.cut_;
    PassList& nodes = passNodess[passIndex > 0];
    ScrollRectMaterial* outer = clip_;
    bool clips = cut.clips, masks = cut.mask.node != nullptr;
    if (clips) {
        cut.clip.rect = project(node, cut.scrollRect);
        if (outer) cut.clip.rect = cut.clip.rect.intersection(outer->rect);
        nodes.add(node, cut.clip);
        clip_ = &cut.clip;
    }
    if (masks) nodes.add(node, cut.mask);
    if (node.material) nodes.add(node, *node.material);
    for (auto& child : node.children_) doTransformNode(*child, changed, passIndex);
    if (clips) nodes.add(node, outer ? *outer : noClip_);
    if (masks) nodes.add(node, noMask_);
    clip_ = outer;
}

// Where a rectangle of the node lies on the screen, in pixels from the top left.
Rectangle BasicDoTransform3D::project(const Node3D& node, const Rectangle& rectangle) const {
    const Instance3D& engine = *Instance3D::current;
    Matrix3D toScreen = engine.camera->perspectiveProjectionMatirx * node.worldMatrix();
    auto pixel = [&](double x, double y) {
        Vector3D place = toScreen * Vector3D{float(x), float(y), 0, 1};
        return std::pair{(place[0] / 2 + 0.5) * engine.width, (0.5 - place[1] / 2) * engine.height};
    };
    auto [x1, y1] = pixel(rectangle.x, rectangle.y);
    auto [x2, y2] = pixel(rectangle.right(), rectangle.bottom());
    return {std::min(x1, x2), std::min(y1, y2), std::abs(x2 - x1), std::abs(y2 - y1)};
}
