#pragma once
#include "net/BaseControl.h"
#include "velm/LaterOrder.h"

#include <optional>

class UIBase3D;

// The animation of a lottery: a frame jumps from prize to prize. It runs fast until the order for the draw is sent, and
// then slowly until it reaches the prize that the server has drawn. It also stops when the server refuses the draw.
class RunningLight : public BaseControl {
public:
    struct Pace {
        int fast, slow;  // milliseconds between two steps
        int least;       // the least number of fast steps before the order is sent
        int ask;         // the order is sent when the frame comes to the cell with this index
    };
    // `draw` is the command that draws. It is left out for draws of an activity, see `activity`.
    RunningLight(UIBase3D& frame, Pace pace, std::optional<Incoming> draw = {});

    void addCell(UIBase3D& cell) {
        cells_.push_back(&cell);
        skipped_.push_back(false);
    }
    // Called when the frame stops, with the index of its cell, or with `none` if the player hasn't won one of these
    // cells.
    void stopHandler(Callback handler) { stopped_ = std::move(handler); }
    // Called at each step, with the index of the cell.
    void stepHandler(Callback handler) { stepped_ = std::move(handler); }
    // The frame isn't shown on this cell, for example because its prize is gone.
    void skip(int cell, bool on) { skipped_[static_cast<size_t>(cell)] = on; }
    int margin = 3;        // the frame is larger than a cell by this margin on each side
    int32_t activity = 0;  // the id of the activity, if the draw is a claim in an activity

    static constexpr int none = -1;

    // Starts the animation. `ask` sends the order for the draw. Does nothing while the animation is running.
    void start(Order ask);
    void startTo(int cell);  // for a prize that the server has drawn already
    void won(int cell);      // the server has drawn this cell, or `none`
    // The server has answered. If won() isn't called within a second, the player has won nothing.
    void answered();
    // Ends the animation at once and hides the frame. If the order hasn't been sent yet, it is sent now, unless `asks`
    // is false.
    void cancel(bool asks = true);
    bool isRunning() const { return phase_ != Idle; }

private:
    enum Phase { Idle, Fast, Slow };
    int step();
    void mark(int cell);
    bool hasWonCell() const { return won_ && *won_ >= 0 && *won_ < static_cast<int>(cells_.size()); }
    void runFast();
    void runSlow();
    void ask();
    void noDraw() { won_ = none; }
    void stop(int cell);
    void reset();

    UIBase3D& frame_;
    Pace pace_;
    std::vector<UIBase3D*> cells_;
    std::vector<bool> skipped_;
    LaterOrder ask_;
    Callback stopped_, stepped_;
    Phase phase_ = Idle;
    int position_ = 0, steps_ = 0;
    std::optional<int> won_;  // the drawn cell, or `none`; empty until the server has answered
};
