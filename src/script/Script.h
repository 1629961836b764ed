#pragma once
#include "base/value.h"
#include "script/DY.h"

#include <functional>

struct Class;

// Loads and runs the classes that packages bring as scripts. A script's class replaces the game's compiled class of the
// same name, or extends it.
struct Script {
    // The source texts of the package's classes, by the name of the class.
    static inline std::map<std::string, std::string> scripts;
    // The package's classes that are delivered already parsed, see ASC.h.
    static inline std::map<std::string, Value> ascs;
    // Functions and values that every script can use by their names.
    static inline std::map<std::string, ScriptValue> globalAPI;

    // The classes that have been loaded so far, without their static members.
    static inline std::map<std::string, std::shared_ptr<GenTree>> Branch;
    // The static members of the loaded classes.
    static inline std::map<std::string, std::shared_ptr<GenTree>> staticBranch;
    // Whether classes are simplified after parsing, see Optimize.h.
    static inline bool optimize = false;

    // Adds the standard functions, and creates the object on which eval() and execute() run. `source` is the text of
    // this object's class. If it is empty, the class is empty too.
    static void init(const std::string& source = {});
    static void addAPI(const std::string& key, ScriptValue value) { globalAPI[key] = std::move(value); }
    // Makes a compiled class available to scripts under a name. It goes before the game's own class of that name.
    static void define(const std::string& name, std::shared_ptr<ScriptObject> compiled);
    // Returns the compiled class that scripts use under this name. Undefined if there is none.
    static ScriptValue getDef(const std::string& wholeName);
    // Returns the game's own class of this name as scripts use it, or null if there is none. Set by src/velm/scripts.
    static inline std::shared_ptr<ScriptObject> (*compiled)(const std::string& name);
    // Scripts get the one object of a class by several names, such as `Bag.instance` or `Bag.getInstance()`. If `key`
    // is one of these names, returns the object that `one` returns, or a function for it. Otherwise returns undefined.
    static ScriptValue askedForOne(const std::string& key, std::function<ScriptValue()> one);

    // Whether a package has a script's class of this name. The first call loads the class.
    static bool hasScript(const std::string& name);
    // Whether a script's class of this name exists and extends the compiled class of the same name.
    static bool extendsCompiled(const std::string& name);
    // Creates an instance of a script's class, and throws a ScriptError if there is no such class.
    static std::shared_ptr<DY> New(const std::string& name, ScriptArgs args = {});
    // Does the same with `base` as the base object, if it is an object of the base class.
    static std::shared_ptr<DY> NewWithBase(const std::string& name, std::shared_ptr<ScriptObject> base,
                                           ScriptArgs args = {});

    static std::shared_ptr<GenTree> LoadFromString(const std::string& text);
    static std::shared_ptr<GenTree> LoadFromObj(const Value& stored);
    // Loads a file of the installed package. For safety it never loads files that were downloaded later.
    static std::shared_ptr<GenTree> LoadFromFile(const std::string& path);

    // Runs an expression and returns its value. The script finds `args` as the list `args`. Variables and functions
    // that it declares stay available to later calls of eval() and execute().
    static ScriptValue eval(const std::string& expression, ScriptArgs args = {});
    // Does the same for statements, and returns the value of the `return` among them.
    static ScriptValue execute(const std::string& statements, ScriptArgs args = {});
    // Adds the functions and variables in `text` to a script's class, and runs the other statements in `text`. Does
    // nothing if there is no script's class of this name.
    static ScriptValue declare(const std::string& text, const std::string& className);
    // Returns a function that eval(), execute() or the source text of init() has declared.
    static ScriptValue getFunc(const std::string& method);
    // Returns a static member of a script's class, or null if the class isn't loaded.
    static ScriptValue getStaticFunc(const std::string& className, const std::string& member);

    // Converts a value into the source text of an expression with this value, and back.
    static std::string encode(const ScriptValue& value);
    static ScriptValue decode(const std::string& text);

    static void dispose();
};
