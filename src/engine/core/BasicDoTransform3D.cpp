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
    for (auto& nodes : passNodess) nodes.clear();
    dtcounter = 0;
    clip_ = nullptr;
    for (auto& child : root.children()) doTransformNode(*child, false, 0);
}

void BasicDoTransform3D::doTransformNode(Node3D& node, bool parentChanged, int passIndex) {
    ++dtcounter;
    if (!node.visible_) return;
    bool changed = node.updateWorld(parentChanged);
    passIndex = std::max(passIndex, node.passIndex);
    auto& nodes = passNodess[passIndex > 0];
    ScrollRectNode *outer = clip_, *clip = node.scrollRect() ? node.clip_.get() : nullptr;
    if (clip) {
        clip->rect = project(node, clip->scrollRect);
        if (outer) clip->rect = clip->rect.intersection(outer->rect);
        nodes.push_back(clip_ = clip);
    }
    MaskNode* mask = node.mask.get();
    if (mask) nodes.push_back(mask);
    if (node.drawable) nodes.push_back(&node);
    for (auto& child : node.children_) doTransformNode(*child, changed, passIndex);
    if (clip) nodes.push_back((clip_ = outer) ? outer : &nullScrollRectNode);
    if (mask) nodes.push_back(&nullMaskNode);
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
