#pragma once
#include "base/callback.h"

#include <memory>
#include <string>

// Plays music. Only one piece plays at a time. Unlike a Sound it is decoded while it plays.
struct Music {
    // Stops the present music and plays the content of an MP3, OGG or WAV file, from the millisecond `start` on.
    // `ended` is called when the music has come to its end, but not when it was stopped. Returns false if the file
    // can't be played.
    static bool play(std::shared_ptr<const std::string> file, double volume, int start = 0, const Callback& ended = {});
    static void stop();
    static void volume(double volume);  // from 0 to 1
    static int position();              // in milliseconds; 0 if nothing plays

    // Has to be called once a frame: calls `ended` when the music has ended.
    static void poll();
};
