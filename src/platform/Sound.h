#pragma once
#include "base/callback.h"

#include <memory>
#include <string_view>

struct Mix_Chunk;

// A short sound, decoded once and played as often as one likes, also over itself.
class Sound {
public:
    // The bytes of an MP3, OGG or WAV file or of a recorded voice.
    explicit Sound(std::string_view file);

    // Gives a number for stop() and volume(), 0 when it can't be played. Volumes go from 0 to 1. `ended` runs when it
    // has come to its end, not when it is stopped. It plays to its end also when this object is gone.
    int play(double volume = 1, const Callback& ended = {}, int times = 1);
    static void stop(int playing);
    static void volume(int playing, double volume);

    // Once a frame: tells who waits that a sound has ended.
    static void poll();

private:
    std::shared_ptr<Mix_Chunk> samples_;
};
