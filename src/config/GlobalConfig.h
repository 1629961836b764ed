#pragma once
#include "base/calendar.h"

// The clock of the game's server. It goes on by itself from the latest stamp that the server sent; before the first one
// it is that of the device.
struct GlobalConfig {
    static void serverTime(int64_t milliseconds);  // 0 forgets it
    static int64_t serverTime();
    static int32_t serverSeconds() { return static_cast<int32_t>(serverTime() / 1000); }
    // The second in which so many others have passed, whatever a server names.
    static int32_t secondsAfter(int64_t wait);
    // What the cipher counts with: the latest stamp itself, in seconds; 0 while there is none.
    static int32_t cipherTime() { return static_cast<int32_t>(stamp_ / 1000); }
    static void restTime() { serverTime(0); }

    // What the server's clock shows in this frame.
    static Calendar getDate() { return Calendar(serverTime()); }
    // Today as the servers write it, such as 20240315. It changes a few seconds after midnight: by then the server is
    // done with the day.
    static int32_t date();
    // Seconds that are left until then, below 0 when it is over.
    static int32_t daojishi(int64_t targetSeconds);

    static inline bool isHasFlaot = false;  // the channel shows an account window of its own over the game

private:
    static inline int64_t stamp_ = 0;
    static inline double ahead_ = 0;  // of the frame clock
};
