#pragma once
#include "base/callback.h"

// Work that would hold up a frame: reading, inflating, decoding. It runs beside the game and is finished between
// frames.
struct Task {
    virtual ~Task() = default;
    virtual void run() = 0;     // on another thread: uses only what the task holds, and doesn't log
    virtual void finish() = 0;  // on the game's thread, also when run() threw; that was reported by then

    static void start(std::unique_ptr<Task> task);
    // Once a frame: finishes all that are done.
    static void poll();
    // Until all that were started are done. For tests, in which time goes faster than work.
    static void settle();
    // Before the device goes that they use: what waits is dropped, what runs comes to its end.
    static void stop();
};

// The same for a function that holds all that it needs: `done` takes what it returns.
template <class F> void runBeside(F f, Callback done) {
    struct Job : Task {
        Job(F f, Callback done) : f(std::move(f)), done(std::move(done)) {}
        void run() override { result = f(); }
        void finish() override { done(result); }

        F f;
        Callback done;
        decltype(f()) result{};
    };
    Task::start(std::make_unique<Job>(std::move(f), std::move(done)));
}
