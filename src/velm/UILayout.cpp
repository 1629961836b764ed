#include "velm/UILayout.h"

#include "engine/core/Node3D.h"
#include "velm/StageObj.h"

namespace {

struct Part {
    std::weak_ptr<Node3D> node;
    double percentX, percentY, offsetX, offsetY;

    void place() const {
        auto target = node.lock();
        if (target && percentX != 0) target->x(StageObj::stageWidth() * percentX + offsetX);
        if (target && percentY != 0) target->y(StageObj::stageHeight() * percentY + offsetY);
    }
};
std::vector<Part> parts;

}  // namespace

void UILayout::layout(Node3D& node, double percentX, double percentY, double offsetX, double offsetY) {
    std::erase_if(parts, [&](const Part& part) { return part.node.expired() || part.node.lock().get() == &node; });
    parts.push_back({node.self(), percentX, percentY, offsetX, offsetY});
    parts.back().place();
}

void UILayout::dolayout() {
    for (const Part& part : parts) part.place();
}
