#include "features/opsactivities/window/PrizeRing.h"

namespace {

// The places of a ring of cells, clockwise from the upper left one.
std::pair<int, int> placeOf(int cell, int columns, int rows) {
    if (cell < columns) return {cell, 0};
    cell -= columns;
    if (cell < rows - 1) return {columns - 1, cell + 1};
    cell -= rows - 1;
    if (cell < columns - 1) return {columns - 2 - cell, rows - 1};
    return {0, rows - 2 - (cell - (columns - 1))};
}

}  // namespace

PrizeRing::PrizeRing(Shape shape, RunningLight::Pace pace) : light(frame_, pace) {
    constexpr int pageWidth = 816, pageHeight = 470, rim = 8;
    constexpr double side = 80;
    int left = (pageWidth - shape.width) / 2, top = (pageHeight - shape.height) / 2;
    double stepX = (shape.width - side) / (shape.columns - 1), stepY = (shape.height - side) / (shape.rows - 1);
    auto lay = [&](const char* skin, int inset) {
        auto& ground = add<Image>(skin);
        ground.sizeGrid({16, 16, 16, 16});
        ground.setPosition(left + inset, top + inset);
        ground.setSize(shape.width - 2 * inset, shape.height - 2 * inset);
    };
    lay("png.comp.hang", -rim);
    lay("png.comp.mianban", side + rim);
    light.margin = 4;
    for (int cell = 0; cell < 2 * (shape.columns + shape.rows) - 4; ++cell) {
        auto [column, row] = placeOf(cell, shape.columns, shape.rows);
        cells_.push_back(&add<Basebox>());
        cells_.back()->scale(side / cells_.back()->width());
        cells_.back()->setPosition(left + column * stepX, top + row * stepY);
        light.addCell(*cells_.back());
    }
    frame_.skin("png.comp.gezi_cloose_1");
    frame_.setSize(side + 2 * light.margin, side + 2 * light.margin);
    frame_.setPosition(left - light.margin, top - light.margin);
    frame_.mouseEnabled = false;
    addChild(frame_);  // above the cells
}

void PrizeRing::tick(size_t cell, bool on) {
    cells_[cell]->itemSelect(on);
    light.skip(static_cast<int>(cell), on);
}

void PrizeRing::removedFromStage() {
    light.cancel();
    frame_.visible(true);
}
