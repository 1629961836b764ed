#pragma once
#include "base/value.h"
#include "script/DY.h"

#include <functional>

struct Class;

// The host of the class-based script language. A script's class stands in for the compiled one of its name. Classes are
// found in two stores, which begin with what the package brings along.
struct Script {
    static inline std::map<std::string, std::string> scripts;  // texts, by the name of the class
    static inline std::map<std::string, Value> ascs;           // classes that were stored already parsed
    static inline std::map<std::string, ScriptValue> globalAPI;

    static inline std::map<std::string, std::shared_ptr<GenTree>> Branch;        // all that were loaded
    static inline std::map<std::string, std::shared_ptr<GenTree>> staticBranch;  // what their instances share
    static inline bool optimize = false;

    // The functions that every script knows, and the instance on which snippets run. Its class may come as a text.
    static void init(const std::string& source = {});
    static void addAPI(const std::string& key, ScriptValue value) { globalAPI[key] = std::move(value); }
    // What scripts find under the name of a class: one that was defined for them, else the game's own.
    static void define(const std::string& name, std::shared_ptr<ScriptObject> compiled);
    static ScriptValue getDef(const std::string& wholeName);
    static inline std::shared_ptr<ScriptObject> (*compiled)(const std::string& name);  // shows them a class of the game
    // A class is asked for its one object in several ways. Nothing when `key` is none of them.
    static ScriptValue askedForOne(const std::string& key, std::function<ScriptValue()> one);

    // Whether there is a script's class of this name. It is loaded when somebody asks for the first time.
    static bool hasScript(const std::string& name);
    // Whether it is there and has the compiled class of the same name as its base.
    static bool extendsCompiled(const std::string& name);
    static std::shared_ptr<DY> New(const std::string& name, ScriptArgs args = {});
    static std::shared_ptr<DY> NewWithBase(const std::string& name, std::shared_ptr<ScriptObject> base,
                                           ScriptArgs args = {});

    static std::shared_ptr<GenTree> LoadFromString(const std::string& text);
    static std::shared_ptr<GenTree> LoadFromObj(const Value& stored);
    // A file of the package. What was downloaded is never run.
    static std::shared_ptr<GenTree> LoadFromFile(const std::string& path);

    // Snippets. What they declare stays; `args` is the list of what else is given.
    static ScriptValue eval(const std::string& expression, ScriptArgs args = {});
    static ScriptValue execute(const std::string& statements, ScriptArgs args = {});
    // Adds to a script's class, and runs the statements among what it adds. Nothing happens when there is none.
    static ScriptValue declare(const std::string& text, const std::string& className);
    static ScriptValue getFunc(const std::string& method);
    static ScriptValue getStaticFunc(const std::string& className, const std::string& member);

    // Values as the text of a script that gives them.
    static std::string encode(const ScriptValue& value);
    static ScriptValue decode(const std::string& text);

    static void dispose();
};
