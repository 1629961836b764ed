#pragma once
#include "base/owner.h"

#include <string>

class UILabel;

// Shows the time that is left, and updates it every second. It stores the time of the end by the server's clock, so it
// is still right after the game was in the background. While the game is in the background or the connection is lost,
// the countdown stands still and doesn't end. If the label's text in the layout has a "{0}", the time is filled in
// there.
class Countdown : public Owner {
public:
    using Format = std::string (*)(int64_t seconds);
    static std::string inSeconds(int64_t seconds) { return std::to_string(seconds); }
    explicit Countdown(UILabel& label, Format format = inSeconds);
    // Creates a countdown that has no label. Instead, it calls `show` every second with the number of seconds that are
    // left.
    explicit Countdown(Callback show = {});

    void start(int64_t seconds);
    void stop();
    int64_t left() const;
    // Sets a callback for the end of the time. start(0) calls it at once.
    void overHandler(Callback handler) { over_ = std::move(handler); }

private:
    void tick();
    void showText(int64_t seconds);

    UILabel* const label_ = nullptr;
    const Format format_ = inSeconds;
    const bool isFilledIn_ = false;  // the label has a text with a "{0}"
    const Callback show_;
    Callback over_;
    int64_t endTime_ = 0;  // in milliseconds, by the server's clock
};
