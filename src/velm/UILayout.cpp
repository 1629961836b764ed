#include "velm/UILayout.h"

#include "platform/DeviceUtils.h"
#include "velm/UIBase3D.h"

namespace {

struct Part {
    Node3D* node;
    Callback life;  // as long as the node's
    std::optional<Anchor> anchor;
    double percentX = 0, percentY = 0, offsetX = 0, offsetY = 0;

    void place() const {
        if (anchor) {
            UIPoint to = anchor->placeOf(static_cast<const UIBase3D&>(*node));
            return node->setPosition(to.x, to.y);
        }
        if (percentX != 0) node->x(StageObj::stageWidth() * percentX + offsetX);
        if (percentY != 0) node->y(StageObj::stageHeight() * percentY + offsetY);
    }
};
std::vector<Part> parts;

void keep(Part part) {
    std::erase_if(parts, [&](const Part& known) { return !known.life.alive() || known.node == part.node; });
    part.place();
    parts.push_back(std::move(part));
}

double along(Anchor::Edge edge, double distance, double size, double room) {
    if (edge == Anchor::Middle) return (room - size) / 2 + distance;
    return edge == Anchor::Near ? distance : room - size - distance;
}

}  // namespace

UIPoint Anchor::placeOf(const UIBase3D& part) const {
    double notch = horizontal == Middle ? 0 : UILayout::getOff();
    return {along(horizontal, x + notch, part.width(), StageObj::startWidth),
            along(vertical, y, part.height(), StageObj::startHeight)};
}

void UILayout::layout(UIBase3D& part, const Anchor& place) {
    keep({&part, part.then([] {}), place});
}

void UILayout::layout(Node3D& node, double percentX, double percentY, double offsetX, double offsetY) {
    keep({&node, node.then([] {}), {}, percentX, percentY, offsetX, offsetY});
}

void UILayout::dolayout() {
    for (const Part& part : parts)
        if (part.life.alive()) part.place();
}

void UILayout::doHLayout(const std::vector<Node3D*>& nodes, double startX, double startY, double gap) {
    doGridLayout(nodes, startX, startY, gap, 0, std::max(static_cast<int>(nodes.size()), 1));
}

void UILayout::doVLayout(const std::vector<Node3D*>& nodes, double startX, double startY, double gap) {
    doGridLayout(nodes, startX, startY, 0, gap, 1);
}

void UILayout::doGridLayout(const std::vector<Node3D*>& nodes, double startX, double startY, double gapX, double gapY,
                            int numPerLine) {
    for (int i = 0; i < static_cast<int>(nodes.size()); ++i)
        if (nodes[i]) nodes[i]->setPosition(startX + i % numPerLine * gapX, startY + i / numPerLine * gapY);
}

int UILayout::getOff() {
    constexpr int notch = 60, smallNotch = 30;
    constexpr double wide = 2.05;
    int pixels = DeviceUtils::getBangHeight();
    if (pixels > 0) return static_cast<int>(pixels / StageObj::scaleX);
    if (StageObj::startWidth <= wide * StageObj::startHeight) return 0;
    return pixels < 0 ? smallNotch : notch;
}
