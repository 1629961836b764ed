#pragma once

// The device that plays sounds. If there is none, sounds and music still take their time and end as usual, but nothing
// is heard.
struct SoundCard {
    static constexpr int channels = 29;  // how many sounds can play at once, not counting the music

    // Has to be called before anything is played or recorded. Only the first call opens the device.
    static void open();
    static void close();
    // Whether the device is open and really plays sounds.
    static bool works();
    // Converts a volume from 0 to 1 into that of the mixer, which goes from 0 to 128.
    static int mixed(double volume);
};
