#pragma once
#include "base/calendar.h"

// The current time of the game's server. The server sends its time now and then, and the client counts on from there.
// Before the server has sent it, the device's own clock is used.
struct GlobalConfig {
    // Called whenever the server has sent its current time, in milliseconds since 1970. Called with 0 when the
    // connection has ended.
    static void serverTime(int64_t milliseconds);
    // The current time of the server.
    static int64_t serverTime();
    static int32_t serverSeconds() { return static_cast<int32_t>(serverTime() / 1000); }
    // The time in `wait` seconds, in seconds since 1970. A wait that is too long for 32 bits gives the largest number.
    static int32_t secondsAfter(int64_t wait);
    // The latest time that the server has sent, in seconds; 0 before the first one. Client and server both know it, so
    // the encryption of the commands uses it.
    static int32_t cipherTime() { return static_cast<int32_t>(stamp_ / 1000); }
    static void restTime() { serverTime(0); }

    // The server's current date and time.
    static Calendar getDate() { return Calendar(serverTime()); }
    // Today's date as one number, such as 20240315. It changes a few seconds after midnight, because the server needs
    // some time to begin the new day.
    static int32_t date();
    // The seconds from now until `targetSeconds`. Negative when that time is over.
    static int32_t daojishi(int64_t targetSeconds);

    // True if the platform's login module shows a floating button, by which the player opens the page of his account.
    static inline bool isHasFlaot = false;

private:
    static inline int64_t stamp_ = 0;  // the latest time that the server has sent
    static inline double offset_ = 0;  // the server's time minus the frame clock's (CacheTimer)
};
