#pragma once
#include "base/text.h"
#include "base/value.h"

// The framework's own texts, by code. The game has `language`.
struct LangManager {
    static inline Value data = Value::object();

    // The code itself when it has no text. The arguments go into the places of "{0}", "{1}" and so on.
    template <class... T> static std::string getLang(std::string_view code, const T&... args) {
        return fillIn(data.s(code, code), {Value(args).s()...});
    }
};
