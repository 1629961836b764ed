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

PrizeRing::PrizeRing(int columns, int rows) {
    constexpr int width = 816, height = 470, side = 70;
    int stepX = std::min(170, (width - side) / (columns - 1));
    int stepY = std::min(130, (height - side - 4) / (rows - 1));
    int left = (width - side - stepX * (columns - 1)) / 2;
    for (int cell = 0; cell < 2 * (columns + rows) - 4; ++cell) {
        auto [column, row] = placeOf(cell, columns, rows);
        cells_.push_back(&add<Basebox>());
        cells_.back()->setPosition(left + column * stepX, row * stepY + 4);
    }
    light_.skin("png.comp.gezi_cloose_1");
    light_.setSize(side + 8, side + 8);
    light_.mouseEnabled = false;
    addChild(light_);  // above the cells
    mark(0);
}

void PrizeRing::mark(size_t cell) { light_.setPosition(cells_[cell]->x() - 4, cells_[cell]->y() - 4); }

void PrizeRing::run(Order ask) {
    constexpr int stepsBeforeAsking = 16;
    ask_ = std::move(ask), target_.reset();
    untilAsking_ = stepsBeforeAsking, isRunning_ = true;
    doLoop(30, &PrizeRing::step);
}

void PrizeRing::step() {
    at_ = (at_ + 1) % cells_.size();
    if (!cells_[at_]->itemSelect() || at_ == target_) mark(at_);
    if (untilAsking_ > 0 && --untilAsking_ == 0) ask_();
    if (untilLastLap_ > 0) return beginLastLap();
    if (at_ != target_) return;
    halt();
    done_();
}

void PrizeRing::beginLastLap() {
    constexpr int slow = 100;
    if (untilLastLap_ > 1) --untilLastLap_;
    else if (at_ == target_) untilLastLap_ = 0, doLoop(slow, &PrizeRing::step);
}

// It slows down for that.
void PrizeRing::stopOn(size_t cell, Callback done, bool hasLastLap) {
    constexpr int least = 6;  // quick steps before the last lap
    if (!isRunning_) return;
    target_ = cell % cells_.size(), done_ = std::move(done);
    untilLastLap_ = hasLastLap ? least : 0;
    if (!hasLastLap) doLoop(40, &PrizeRing::step);
}

// What he has begun is drawn all the same.
void PrizeRing::removedFromStage() {
    if (std::exchange(untilAsking_, 0) > 0) ask_();
    halt();
}

void PrizeRing::halt() {
    clearTimer(&PrizeRing::step);
    isRunning_ = false;
}
