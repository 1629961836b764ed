#pragma once
#include <memory>

// Work that would hold up a frame: reading, inflating, decoding. It runs beside the game and is finished between
// frames.
struct Task {
    virtual ~Task() = default;
    virtual void run() = 0;     // on another thread: uses only what the task holds, and doesn't log
    virtual void finish() = 0;  // on the game's thread, also when run() threw; that was reported by then

    static void start(std::unique_ptr<Task> task);
    // Once a frame: finishes all that are done.
    static void poll();
};
