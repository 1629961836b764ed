#pragma once
#include "base/owner.h"

#include <string>

class UILabel;

// Shows in a label how much time is left, second by second. A "{0}" in the label's text is where the time stands.
class Countdown : public Owner {
public:
    using Format = std::string (*)(int64_t seconds);
    static std::string inSeconds(int64_t seconds) { return std::to_string(seconds); }
    explicit Countdown(UILabel& label, Format format = inSeconds);

    void start(int64_t seconds);
    void stop();
    // Called when the time is over, and at once by start() when there is none.
    void overHandler(Callback handler) { over_ = std::move(handler); }

private:
    void tick();
    void show();

    UILabel& label_;
    const Format format_;
    const std::string pattern_;
    Callback over_;
    int64_t left_ = 0;
};
