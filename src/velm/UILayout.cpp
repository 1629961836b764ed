#include "velm/UILayout.h"

#include "platform/DeviceUtils.h"
#include "velm/UIBase3D.h"

namespace {

// A node and the position that it keeps: an anchor, or fractions of the canvas's size.
struct Part {
    Node3D* node;
    Callback life;  // an empty callback of the node, which tells whether the node still exists
    std::optional<Anchor> anchor = {};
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

// Places a node and remembers its position. An earlier position of the same node is replaced.
void keep(Part part) {
    std::erase_if(parts, [&](const Part& known) { return !known.life.alive() || known.node == part.node; });
    part.place();
    parts.push_back(std::move(part));
}

// The x or y coordinate with which a part has this distance from an edge, or from the middle. `size` and `canvas` are
// the width or height of the part and of the canvas.
double coordinateOf(Anchor::Edge edge, double distance, double size, double canvas) {
    if (edge == Anchor::Middle) return (canvas - size) / 2 + distance;
    return edge == Anchor::Near ? distance : canvas - size - distance;
}

}  // namespace

UIPoint Anchor::placeOf(const UIBase3D& part) const {
    double notch = horizontal == Middle ? 0 : UILayout::getOff();
    return {coordinateOf(horizontal, x + notch, part.width(), StageObj::startWidth),
            coordinateOf(vertical, y, part.height(), StageObj::startHeight)};
}

void UILayout::layout(UIBase3D& part, const Anchor& place) {
    keep({.node = &part, .life = part.then([] {}), .anchor = place});
}

void UILayout::layout(Node3D& node, double percentX, double percentY, double offsetX, double offsetY) {
    keep({
        .node = &node,
        .life = node.then([] {}),
        .percentX = percentX,
        .percentY = percentY,
        .offsetX = offsetX,
        .offsetY = offsetY,
    });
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
    for (int i = 0; i < static_cast<int>(nodes.size()); ++i) {
        int column = i % numPerLine, row = i / numPerLine;
        if (nodes[i]) nodes[i]->setPosition(startX + column * gapX, startY + row * gapY);
    }
}

// Devices that don't report the size of their notch are assumed to have one when the display is very wide.
int UILayout::getOff() {
    constexpr int usualNotch = 60, smallNotch = 30;
    constexpr double wideRatio = 2.05;
    int notchPixels = DeviceUtils::getBangHeight();
    bool isReported = notchPixels > 0, isSmall = notchPixels < 0;
    if (isReported) return static_cast<int>(notchPixels / StageObj::scaleX);
    bool isWide = StageObj::startWidth > wideRatio * StageObj::startHeight;
    if (!isWide) return 0;
    return isSmall ? smallNotch : usualNotch;
}
