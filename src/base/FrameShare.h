#pragma once
#include <chrono>

// What a frame has time for, besides what must be done in it. The rest waits for the next one.
class FrameShare {
public:
    bool isLeft() const { return Clock::now() < end_; }

private:
    using Clock = std::chrono::steady_clock;
    const Clock::time_point end_ = Clock::now() + std::chrono::milliseconds(2);
};
