#pragma once
#include "base/owner.h"

#include <string>

class UILabel;

// Shows how much time is left, second by second. What it keeps is the end by the server's clock, so that it is right
// again after the game was in the background. Until then, and while the link is lost, it holds still: nothing ends
// behind his back. A "{0}" in what the layout has for the label is where the time stands.
class Countdown : public Owner {
public:
    using Format = std::string (*)(int64_t seconds);
    static std::string inSeconds(int64_t seconds) { return std::to_string(seconds); }
    explicit Countdown(UILabel& label, Format format = inSeconds);
    // For what isn't just a label: `show` is called with the seconds that are left.
    explicit Countdown(Callback show = {});

    void start(int64_t seconds);
    void stop();
    int64_t left() const;
    // Called when the time is over, and at once by start() when there is none.
    void overHandler(Callback handler) { over_ = std::move(handler); }

private:
    void tick();
    void showText(int64_t seconds);

    UILabel* const label_ = nullptr;
    const Format format_ = inSeconds;
    const bool isPart_ = false;  // of the label's text
    const Callback show_;
    Callback over_;
    int64_t ends_ = 0;  // in milliseconds of the server
};
