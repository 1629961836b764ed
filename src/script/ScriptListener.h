#pragma once
#include "base/owner.h"
#include "script/ScriptValue.h"

#include <map>

// A callback whose parameter is of the type Args gets all remaining arguments without conversion.
template <> struct Taken<Args> {
    static Args from(Args args, size_t i) { return args.subspan(std::min(i, args.size())); }
};

// Lets the game call a script's function later: for a tap, an event, a timer or the answer to a question. If the
// function is a method of a script that extends an object of the game, it is no longer called when that object has
// ended.
struct ScriptListener : Owner {
    explicit ScriptListener(ScriptValue function);
    ~ScriptListener() override;

    void run(ScriptArgs args);
    bool hasEnded() const { return isOfObject_ && object_.expired(); }
    // Runs the function with the arguments of a callback.
    void called(Args args);

    // Runs the function when its timer has elapsed. A function has at most one timer, see base/timers.h.
    void runTimer() { run(timerArguments); }
    ScriptArgs timerArguments;

    // Runs the function once before the next frame is drawn, if it still has arguments for that.
    void runBeforeFrame() {
        if (auto args = std::exchange(frameArguments, {})) run(*args);
    }
    std::optional<ScriptArgs> frameArguments;

    // Returns the one listener of a function. It is deleted as soon as nobody holds it any more.
    static std::shared_ptr<ScriptListener> of(const ScriptValue& function);
    // Returns the same listener and keeps it alive: until the end of the object that the function belongs to, or, if
    // the function belongs to no object, until the scripts are unloaded.
    static std::shared_ptr<ScriptListener> kept(const ScriptValue& function);
    // Equal functions give equal callbacks, so that a callback can be removed again with the function.
    static Callback callback(const ScriptValue& function) { return kept(function)->then(&ScriptListener::called); }
    static void clear();

    // Converts arguments of callbacks that are neither numbers nor texts, by their types.
    static inline std::map<const Arg::Type*, ScriptValue (*)(const void* value)> shapes;

    const ScriptValue function;

private:
    const std::weak_ptr<Owner> object_;  // the object of the game that the function belongs to, if there is one
    const bool isOfObject_ = !object_.expired();
};
