/*
 * Gives scripts a compiled Pattern with its source, its global flag and test().
 */
#include "script/RegExp.h"

RegExp::RegExp(const std::string& source, std::string_view flags)
    : source(source), global(flags.find('g') != flags.npos), pattern(source, flags.find('i') != flags.npos) {
    constexpr size_t compiledBytesPerLetter = 20;
    addMemory(source.size() * compiledBytesPerLetter);
}

ScriptValue RegExp::get(const std::string& name) {
    if (name == "source") return source;
    if (name == "global") return global;
    if (name != "test") return {};
    // `self` keeps the object alive while a script holds the function, since `pattern` is reached
    // through `this`.
    return scriptFunction([self = shared_from_this(), this](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        return !args.empty() && pattern.isIn(args[0].text());
    });
}
