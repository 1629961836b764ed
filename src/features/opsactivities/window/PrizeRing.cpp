#include "features/opsactivities/window/PrizeRing.h"

namespace {

constexpr double slotSize = 80;
constexpr int rim = 8;  // between the slots and the edges of the ring's background

// The column and the row of a slot. Slot 0 is in the upper left corner, and the others follow clockwise.
std::pair<int, int> placeOf(int slot, int columns, int rows) {
    int lastColumn = columns - 1, lastRow = rows - 1;
    if (slot <= lastColumn) return {slot, 0};  // the upper side
    slot -= lastColumn;
    if (slot <= lastRow) return {lastColumn, slot};  // the right side
    slot -= lastRow;
    if (slot <= lastColumn) return {lastColumn - slot, lastRow};  // the lower side
    return {0, lastRow - (slot - lastColumn)};                    // the left side
}

}  // namespace

PrizeRing::PrizeRing(Shape shape, RunningLight::Pace pace) : light(frame_, pace) {
    constexpr int pageWidth = 816, pageHeight = 470;
    light.margin = 4;
    int left = (pageWidth - shape.width) / 2, top = (pageHeight - shape.height) / 2;
    double width = shape.width, height = shape.height, hole = slotSize + rim;
    addBackground("png.comp.hang", {double(left - rim), double(top - rim), width + 2 * rim, height + 2 * rim});
    addBackground("png.comp.mianban", {left + hole, top + hole, width - 2 * hole, height - 2 * hole});

    addCells(shape, left, top);

    frame_.skin("png.comp.gezi_cloose_1");
    frame_.setSize(slotSize + 2 * light.margin, slotSize + 2 * light.margin);
    frame_.setPosition(left - light.margin, top - light.margin);
    frame_.mouseEnabled = false;
    addChild(frame_);  // above the cells
}

void PrizeRing::addCells(const Shape& shape, int left, int top) {
    double stepX = (shape.width - slotSize) / (shape.columns - 1);
    double stepY = (shape.height - slotSize) / (shape.rows - 1);
    int count = 2 * (shape.columns + shape.rows) - 4;  // each corner belongs to a row and to a column
    for (int slot = 0; slot < count; ++slot) {
        auto [column, row] = placeOf(slot, shape.columns, shape.rows);
        auto& cell = add<Basebox>();
        cell.scale(slotSize / cell.width());
        cell.setPosition(left + column * stepX, top + row * stepY);
        light.addCell(cell);
        cells_.push_back(&cell);
    }
}

void PrizeRing::addBackground(const char* skin, Rectangle area) {
    auto& background = add<Image>(skin);
    background.sizeGrid({16, 16, 16, 16});
    background.setPosition(area.x, area.y);
    background.setSize(area.width, area.height);
}

void PrizeRing::tick(size_t cell, bool on) {
    cells_[cell]->itemSelect(on);
    light.skip(static_cast<int>(cell), on);
}

void PrizeRing::removedFromStage() {
    light.cancel();
    frame_.visible(true);
}
