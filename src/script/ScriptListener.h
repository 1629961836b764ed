#pragma once
#include "base/owner.h"
#include "script/ScriptValue.h"

#include <map>

// Takes all that a callback gives from there on, as it came.
template <> struct Taken<Args> {
    static Args from(Args args, size_t i) { return args.subspan(std::min(i, args.size())); }
};

// A script's function that waits for something: a tap, an event, a timer, an answer to a question. When the object of
// the game that it belongs to has ended, it does nothing any more.
struct ScriptListener : Owner {
    explicit ScriptListener(ScriptValue function);
    ~ScriptListener() override;

    void run(ScriptArgs args);
    bool hasEnded() const { return isOfObject_ && object_.expired(); }
    void called(Args args);
    void due() { run(given); }  // a timer: each function has one at most, see timers.h
    ScriptArgs given;           // what that calls it with
    void drawing() {            // before the next picture
        if (auto args = std::exchange(later, {})) run(*args);
    }
    std::optional<ScriptArgs> later;  // what that calls it with

    // One for each function, as long as somebody keeps it.
    static std::shared_ptr<ScriptListener> of(const ScriptValue& function);
    // It is kept by the object that the function belongs to, or as long as there are scripts.
    static std::shared_ptr<ScriptListener> kept(const ScriptValue& function);
    // The same one each time, so that whoever has it finds it again.
    static Callback callback(const ScriptValue& function) { return kept(function)->then(&ScriptListener::called); }
    static void clear();

    // What callbacks give besides numbers and texts, by its type.
    static inline std::map<const Arg::Type*, ScriptValue (*)(const void* value)> shapes;

    const ScriptValue function;

private:
    const std::weak_ptr<Owner> object_;
    const bool isOfObject_ = !object_.expired();
};
