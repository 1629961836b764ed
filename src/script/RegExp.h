#pragma once
#include "base/Pattern.h"
#include "script/ScriptValue.h"

// A regular expression in a script. The text methods replace(), search() and match() take one.
struct RegExp : ScriptObject {
    RegExp(const std::string& source, std::string_view flags);
    ScriptValue get(const std::string& name) override;
    std::string text() override { return "/" + source + "/"; }

    std::string source;
    bool global;  // whether all matches are used, or only the first
    Pattern pattern;
};
