#include "screens/widgets/RunningLight.h"

#include "gamedata/events.h"
#include "velm/UIBase3D.h"

RunningLight::RunningLight(UIBase3D& frame, Pace pace, int32_t answer) : frame_(frame), pace_(pace) {
    if (answer) refused(answer, [this] { noDraw(); });
    addEvent(Events::claimFailed, [this](int32_t hid) {
        if (hid == activity) noDraw();
    });
}

void RunningLight::start(Order ask) {
    if (isRunning() || cells_.empty()) return;
    ask_ = std::move(ask), phase_ = Fast, steps_ = 0, won_ = -1;
    frame_.visible(true);
    doLoop(pace_.fast, &RunningLight::runFast);
}

// Goes on from where it stood the last time.
int RunningLight::step() {
    int cell = at_++ % static_cast<int>(cells_.size());
    if (skipped_[static_cast<size_t>(cell)]) return cell;
    frame_.setPosition(cells_[cell]->x() - margin, cells_[cell]->y() - margin);
    stepped_(cell);
    return cell;
}

void RunningLight::runFast() {
    int cell = step();
    if (++steps_ <= pace_.least || cell != pace_.ask) return;
    ask();
    doLoop(pace_.slow, &RunningLight::runSlow);
}

void RunningLight::runSlow() {
    int cell = step();
    if (cell == won_) stop(cell);
    else if (won_ >= static_cast<int>(cells_.size())) stop(-1);
}

void RunningLight::ask() {
    clearTimer(&RunningLight::runFast);
    phase_ = Slow;
    ask_();
}

void RunningLight::noDraw() {
    if (phase_ == Slow) stop(-1);
}

void RunningLight::cancel(bool asks) {
    if (phase_ == Fast && asks) ask();
    clearTimer(&RunningLight::runFast), clearTimer(&RunningLight::runSlow);
    phase_ = Idle;
    frame_.visible(false);
}

void RunningLight::stop(int cell) {
    clearTimer(&RunningLight::runSlow);
    phase_ = Idle;
    stopped_(cell);
}
