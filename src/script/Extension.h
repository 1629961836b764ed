#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "script/ScriptValue.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// The properties, listeners and methods that scripts have added to an object of the game, such as a window. The
// Extension is deleted when that object ends.
struct Extension {
    // The instance of the script's class that extends the object. Null if there is none.
    std::shared_ptr<ScriptObject> script;
    // Properties that scripts have set and that the object itself doesn't have.
    ScriptMap own;
    // Functions of scripts that listen to the object, by the name of the event.
    std::map<std::string, std::shared_ptr<Owner>> listeners;
    // Functions of `script` that the game calls later, such as timers.
    std::set<std::shared_ptr<Owner>> functions;
    // The methods that are running now, in the object or in its script.
    std::vector<std::string> running;

    // Returns the object's extension, and creates an empty one if there is none.
    static Extension& of(Owner& object);
    // Returns null if scripts have added nothing to the object.
    static Extension* known(const Owner& object);
    static void clear();
    // Whether an instance of a script's class extends the object.
    static bool isByScript(const Owner& object);

    // Calls the method or setter `method` of the script that extends the object. The object calls this at the end of
    // its own method of that name, so that the script can add to what the method does. Does nothing if no script
    // extends the object or defines the method.
    static void goOn(const Owner& object, const std::string& method, const ScriptArgs& args = {});

    // Marks a method as running. While a Running exists, the object doesn't call this method of its script, nor the
    // script this method of the object. Otherwise the two would call each other without end.
    class Running {
    public:
        Running(Extension& extension, const std::string& method) : all_(extension.running) { all_.push_back(method); }
        ~Running() { all_.pop_back(); }

    private:
        std::vector<std::string>& all_;
    };
};
