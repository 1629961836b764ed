#pragma once
#include <cstdint>

// The clock of the game's server, as its heartbeat answers set it.
struct GlobalConfig {
    static void serverTime(int64_t milliseconds) { stamp_ = milliseconds; }
    // The latest stamp in seconds; 0 while there is none.
    static int32_t lastServerTime() { return static_cast<int32_t>(stamp_ / 1000); }

    static void restTime() { stamp_ = 0; }

private:
    static inline int64_t stamp_ = 0;
};
