#pragma once
#include "net/BaseControl.h"
#include "velm/LaterOrder.h"

#include <optional>

class UIBase3D;

// A frame that runs over cells while the server draws one: quickly at first, then slowly until it reaches what was won.
// Whatever the answer is, it ends.
class RunningLight : public BaseControl {
public:
    struct Pace {
        int fast, slow;  // milliseconds a step
        int least;       // quick steps before the server is asked, which it is
        int ask;         // when the light passes this cell
    };
    // `draw` is the command that draws, if it isn't a claim of an activity.
    RunningLight(UIBase3D& frame, Pace pace, std::optional<Incoming> draw = {});

    void addCell(UIBase3D& cell) {
        cells_.push_back(&cell);
        skipped_.push_back(false);
    }
    // Hears the cell on which it stands, or `none` when nothing was won that lies here.
    void stopHandler(Callback handler) { stopped_ = std::move(handler); }
    // Hears each cell that the light comes to.
    void stepHandler(Callback handler) { stepped_ = std::move(handler); }
    // Over this one it passes unseen.
    void skip(int cell, bool on) { skipped_[static_cast<size_t>(cell)] = on; }
    int margin = 3;        // by which the frame is larger than a cell, on each side
    int32_t activity = 0;  // whose claims draw, if an activity's do

    static constexpr int none = -1;

    void start(Order ask);   // nothing changes while it runs
    void startTo(int cell);  // that was drawn before: it comes there twice
    void won(int cell);
    // Who names no cell within a moment has won none.
    void answered();
    // At once, and without the frame. The server is asked for what was started, or it was never meant.
    void cancel(bool asks = true);
    bool isRunning() const { return phase_ != Idle; }

private:
    enum Phase { Idle, Fast, Slow };
    int step();
    void mark(int cell);
    bool isHere() const { return won_ && *won_ >= 0 && *won_ < static_cast<int>(cells_.size()); }  // what was won
    void runFast();
    void runSlow();
    void ask();
    void noDraw() { won_ = none; }
    void stop(int cell);
    void rest();

    UIBase3D& frame_;
    Pace pace_;
    std::vector<UIBase3D*> cells_;
    std::vector<bool> skipped_;
    LaterOrder ask_;
    Callback stopped_, stepped_;
    Phase phase_ = Idle;
    int at_ = 0, steps_ = 0;
    std::optional<int> won_;
};
