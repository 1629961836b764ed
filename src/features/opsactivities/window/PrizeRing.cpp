#include "features/opsactivities/window/PrizeRing.h"

namespace {

// The places of a ring of cells, clockwise from the upper left one.
std::pair<int, int> placeOf(int cell, int columns, int rows) {
    if (cell < columns) return {cell, 0};
    if ((cell -= columns) < rows - 1) return {columns - 1, cell + 1};
    if ((cell -= rows - 1) < columns - 1) return {columns - 2 - cell, rows - 1};
    return {0, rows - 2 - (cell - (columns - 1))};
}

}  // namespace

PrizeRing::PrizeRing(int columns, int rows, RunningLight::Pace pace) : light(frame_, pace) {
    constexpr int width = 816, height = 470, side = 70;
    int stepX = std::min(170, (width - side) / (columns - 1));
    int stepY = std::min(130, (height - side - 4) / (rows - 1));
    int left = (width - side - stepX * (columns - 1)) / 2;
    light.margin = 4;
    for (int cell = 0; cell < 2 * (columns + rows) - 4; ++cell) {
        auto [column, row] = placeOf(cell, columns, rows);
        cells_.push_back(&add<Basebox>());
        cells_.back()->setPosition(left + column * stepX, row * stepY + light.margin);
        light.addCell(*cells_.back());
    }
    frame_.skin("png.comp.gezi_cloose_1");
    frame_.setSize(side + 2 * light.margin, side + 2 * light.margin);
    frame_.setPosition(left - light.margin, 0);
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
