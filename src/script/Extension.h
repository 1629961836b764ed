#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "script/ScriptValue.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// What a script adds to an object of the game: its own methods, and what it listens with. It ends with that object.
struct Extension {
    std::shared_ptr<ScriptObject> script;
    ScriptMap own;                                            // properties that it has for scripts only
    std::map<std::string, std::shared_ptr<Owner>> listeners;  // by what they wait for
    std::set<std::shared_ptr<Owner>> functions;               // of its script, that others call back
    std::vector<std::string> running;                         // methods that are under way, on either side

    static Extension& of(Owner& object);
    static Extension* known(const Owner& object);  // nothing when scripts have added nothing to it
    static void clear();
    static bool isByScript(const Owner& object);  // a script goes on from it

    // The object does this now: a method or a setter of this name that the script has goes on from there.
    static void goOn(const Owner& object, const std::string& method, const ScriptArgs& args = {});

    // As long as it lives, this method leads neither from the object into the script nor back.
    class Running {
    public:
        Running(Extension& extension, const std::string& method) : all_(extension.running) { all_.push_back(method); }
        ~Running() { all_.pop_back(); }

    private:
        std::vector<std::string>& all_;
    };
};
