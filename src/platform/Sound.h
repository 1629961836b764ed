#pragma once
#include "base/callback.h"

#include <memory>
#include <string_view>

struct Mix_Chunk;

// A short sound. It is decoded once, and can then be played often, also several times at once.
class Sound {
public:
    // `file` is the content of an MP3, OGG or WAV file, or of a voice message from the Microphone.
    explicit Sound(std::string_view file);

    // Plays the sound `times` times, and returns an id for stop() and volume(), or 0 if it can't be played. Volumes go
    // from 0 to 1. `ended` is called when the sound has come to its end, but not when it was stopped. The sound plays
    // on if this object is destroyed.
    int play(double volume = 1, const Callback& ended = {}, int times = 1);
    static void stop(int playing);
    static void volume(int playing, double volume);

    // Has to be called once a frame: calls `ended` for all sounds that have ended.
    static void poll();

private:
    std::shared_ptr<Mix_Chunk> samples_;
};
