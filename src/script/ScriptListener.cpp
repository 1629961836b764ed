/*
 * Passes callbacks of the game on to script functions, with at most one registered listener per
 * function object. Lookup goes through a table of raw pointers that keeps nothing alive; ownership
 * lies with the callers or, for kept listeners, with the function's game object or a global set.
 */
#include "script/ScriptListener.h"

#include "base/report.h"
#include "script/Extension.h"

namespace {

// The functions of scripts that listen to the game. The two containers are never deleted, because static objects use
// them in their destructors.
auto& listeners = *new std::unordered_map<const ScriptObject*, ScriptListener*>;  // by their functions
auto& withoutObject = *new std::set<std::shared_ptr<Owner>>;  // the kept listeners that belong to no object of the game

// Exact types are tested before `real`, so a bool stays a boolean. An unknown type gives
// undefined.
ScriptValue valueOf(const Arg& arg) {
    if (arg.type == &Arg::of<bool>) return *static_cast<const bool*>(arg.value);
    if (arg.type == &Arg::of<ScriptValue>) return *static_cast<const ScriptValue*>(arg.value);
    if (arg.type == &Arg::of<std::string>) return *static_cast<const std::string*>(arg.value);
    if (arg.type->real) return arg.type->real(arg.value);
    auto known = ScriptListener::shapes.find(arg.type);
    return known == ScriptListener::shapes.end() ? ScriptValue() : known->second(arg.value);
}

}  // namespace

// The parameter is already moved from when object_ is initialised, so the member is asked. It must
// hold an object, which of() checks beforehand.
ScriptListener::ScriptListener(ScriptValue function)
    : function(std::move(function)), object_(this->function.object()->behind()) {}

ScriptListener::~ScriptListener() {
    // While this listener was expiring, of() may have registered a successor for the same
    // function, whose entry must stay.
    if (auto known = listeners.find(function.object()); known != listeners.end() && known->second == this)
        listeners.erase(known);
}

void ScriptListener::run(ScriptArgs args) {
    if (!hasEnded()) guarded("script", [&] { function.object()->call({}, args); });
}

void ScriptListener::called(Args args) {
    ScriptArgs all;
    for (const Arg& arg : args) all.push_back(valueOf(arg));
    run(std::move(all));
}

std::shared_ptr<ScriptListener> ScriptListener::of(const ScriptValue& function) {
    if (!function.object() || !function.object()->isFunction()) throw ScriptError("a function is needed here");
    ScriptListener*& known = listeners[function.object()];
    if (known)
        if (auto living = known->weak_from_this().lock()) return std::static_pointer_cast<ScriptListener>(living);
    auto made = make<ScriptListener>(function);
    listeners[function.object()] = made.get();
    return made;
}

std::shared_ptr<ScriptListener> ScriptListener::kept(const ScriptValue& function) {
    auto listener = of(function);
    auto keeper = function.object()->behind();
    (keeper ? Extension::of(*keeper).functions : withoutObject).insert(listener);
    return listener;
}

// The set is emptied before its listeners are freed, so their destructors never meet a
// half-cleared set.
void ScriptListener::clear() { std::exchange(withoutObject, {}); }
