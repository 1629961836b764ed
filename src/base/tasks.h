#pragma once
#include "base/callback.h"

// Work that takes too long for a single frame, such as reading, decompressing or decoding a file. It runs on another
// thread.
struct Task {
    virtual ~Task() = default;
    // Does the work, on another thread. It may only use the members of the task, and mustn't log.
    virtual void run() = 0;
    // Uses the result, on the game's own thread. It is also called after run() has thrown an exception, which was
    // reported before.
    virtual void finish() = 0;

    static void start(std::unique_ptr<Task> task);
    // Called once a frame: calls finish() of the tasks whose run() has ended.
    static void poll();
    // Waits until run() of all started tasks has ended. For tests, in which the frames pass too quickly for the tasks.
    static void settle();
    // Drops the tasks that haven't begun, and waits for the running ones. Called before the graphics device is
    // destroyed, which tasks may use.
    static void stop();
};

// Calls `f` on another thread, and then `done` with its result on the game's thread. `f` must own all data that it
// uses.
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
