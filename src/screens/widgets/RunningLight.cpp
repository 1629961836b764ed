/*
 * Moves the frame of a lottery with timers, through the phases Idle, Fast and Slow. runFast()
 * hands over to runSlow() once the order is sent, and runSlow() goes on until won_ is filled and
 * the frame has reached that cell. Both stop() and cancel() pass through reset(), so no old result
 * is left for the next start.
 */
#include "screens/widgets/RunningLight.h"

#include "gamedata/events.h"
#include "velm/UIBase3D.h"

RunningLight::RunningLight(UIBase3D& frame, Pace pace, std::optional<Incoming> draw) : frame_(frame), pace_(pace) {
    if (draw) {
        reply(*draw, *this, &RunningLight::answered);
        failed(*draw, [this] { won(none); });
    }
    addEvent(Events::claimFailed, [this](int32_t hid) {
        if (hid == activity) won(none);
    });
}

void RunningLight::start(Order ask) {
    if (isRunning() || cells_.empty()) return;
    ask_ = std::move(ask);
    phase_ = Fast;
    steps_ = 0;
    doLoop(pace_.fast, &RunningLight::runFast);
}

void RunningLight::startTo(int cell) {
    // The slow phase begins at the drawn cell itself, so the frame makes one more full round: with
    // 8 cells it stops at the eighth slow step.
    pace_.ask = cell;
    start({});
    won_ = cell;
}

// Moves the frame to the next cell and returns its index. A new animation begins where the last one has stopped.
int RunningLight::step() {
    int cell = position_ % static_cast<int>(cells_.size());
    ++position_;
    // A skipped cell still takes up a step, so the rhythm and the returned index stay right.
    if (skipped_[static_cast<size_t>(cell)]) return cell;
    mark(cell);
    stepped_(cell);
    return cell;
}

void RunningLight::mark(int cell) {
    frame_.setPosition(cells_[cell]->x() - margin, cells_[cell]->y() - margin);
    frame_.visible(true);
}

void RunningLight::runFast() {
    int cell = step();
    ++steps_;
    bool isTimeToAsk = steps_ > pace_.least && cell == pace_.ask;
    if (!isTimeToAsk) return;
    ask();
    doLoop(pace_.slow, &RunningLight::runSlow);
}

void RunningLight::runSlow() {
    int cell = step();
    if (!won_) return;
    // With `none` or an index out of range there is no cell to wait for, so the animation ends at
    // this step.
    if (!hasWonCell()) stop(none);
    else if (cell == won_) stop(cell);
}

void RunningLight::ask() {
    clearTimer(&RunningLight::runFast);
    phase_ = Slow;
    ask_();
}

void RunningLight::won(int cell) {
    clearTimer(&RunningLight::noDraw);
    if (phase_ == Slow) won_ = cell;
}

void RunningLight::answered() {
    constexpr int moment = 1000;
    // The result may have come before the answer; then there is nothing to wait for.
    if (phase_ == Slow && !won_) doOnce(moment, &RunningLight::noDraw);
}

void RunningLight::cancel(bool asks) {
    if (phase_ == Fast && asks) ask();
    if (hasWonCell()) mark(*won_);
    reset();
    frame_.visible(false);
}

void RunningLight::stop(int cell) {
    // The state is cleared first, so that the handler can start a new animation at once.
    reset();
    stopped_(cell);
}

void RunningLight::reset() {
    clearTimer(&RunningLight::runFast);
    clearTimer(&RunningLight::runSlow);
    clearTimer(&RunningLight::noDraw);
    phase_ = Idle;
    won_.reset();
}
