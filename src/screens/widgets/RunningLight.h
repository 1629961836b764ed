#pragma once
#include "base/order.h"
#include "net/BaseControl.h"

class UIBase3D;

// A frame that runs over cells while the server draws one: quickly at first, then slowly until it reaches what was won.
class RunningLight : public BaseControl {
public:
    struct Pace {
        int fast, slow;  // milliseconds a step
        int least;       // quick steps before the server is asked, which it is
        int ask;         // when the light passes this cell
    };
    // `answer`: whose refusal ends it, as a lost link does.
    RunningLight(UIBase3D& frame, Pace pace, int32_t answer = 0);

    void addCell(UIBase3D& cell) { cells_.push_back(&cell), skipped_.push_back(false); }
    // Hears the cell on which it stands; -1 when the server refused.
    void stopHandler(Callback handler) { stopped_ = std::move(handler); }
    // Hears each cell that the light comes to.
    void stepHandler(Callback handler) { stepped_ = std::move(handler); }
    // Over this one it passes unseen.
    void skip(int cell, bool on) { skipped_[static_cast<size_t>(cell)] = on; }
    int margin = 3;        // by which the frame is larger than a cell, on each side
    int32_t activity = 0;  // whose claims draw, if an activity's do

    void start(Order ask);  // nothing changes while it runs
    void won(int cell) { won_ = cell; }
    // At once, and without the frame. The server is asked for what was started, or it was never meant.
    void cancel(bool asks = true);
    bool isRunning() const { return phase_ != Idle; }

private:
    enum Phase { Idle, Fast, Slow };
    int step();
    void runFast();
    void runSlow();
    void ask();
    void noDraw();
    void stop(int cell);

    UIBase3D& frame_;
    const Pace pace_;
    std::vector<UIBase3D*> cells_;
    std::vector<bool> skipped_;
    Order ask_;
    Callback stopped_, stepped_;
    Phase phase_ = Idle;
    int at_ = 0, steps_ = 0, won_ = -1;
};
