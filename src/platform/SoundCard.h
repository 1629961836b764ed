#pragma once

// The device that sounds come out of. Without one everything plays on in its time, and nothing is heard.
struct SoundCard {
    static constexpr int channels = 29;  // sounds at once, the music apart

    // Whoever wants to play calls this first; it opens at the first call.
    static void open();
    static void close();
    // False when nobody can hear or be heard.
    static bool works();
    // The mixer counts volume from 0 to 128.
    static int mixed(double volume);
};
