#pragma once
#include "base/Pattern.h"
#include "script/ScriptValue.h"

// A regular expression of a script. Texts take one in replace(), search() and match().
struct RegExp : ScriptObject {
    RegExp(const std::string& source, std::string_view flags);
    ScriptValue get(const std::string& name) override;
    std::string text() override { return "/" + source + "/"; }

    std::string source;
    bool global;  // finds all, not only the first
    Pattern pattern;
};
