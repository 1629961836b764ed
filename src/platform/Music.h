#pragma once
#include "base/callback.h"

#include <memory>
#include <string>

// The one piece of music that plays, decoded while it does.
struct Music {
    // Takes the place of what played. The bytes are those of an MP3, OGG or WAV file; it starts at so many
    // milliseconds. `ended` runs when it has come to its end, not when it is stopped. False when it can't be played.
    static bool play(std::shared_ptr<const std::string> file, double volume, int start = 0, const Callback& ended = {});
    static void stop();
    static void volume(double volume);
    static int position();  // in milliseconds; 0 when nothing plays

    // Once a frame: tells who waits that it has ended.
    static void poll();
};
