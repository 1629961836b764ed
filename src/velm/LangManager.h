#pragma once
#include "base/value.h"

// The framework's own texts, by code.
struct LangManager {
    static inline Value data = Value::object();

    // The code itself when it has no text. {0}, {1} and so on are each replaced once.
    template <class... T> static std::string getLang(std::string_view code, const T&... args) {
        std::string text = data.s(code, code);
        int i = 0;
        (fill(text, i++, Value(args).s()), ...);
        return text;
    }

private:
    static void fill(std::string& text, int i, const std::string& arg) {
        std::string place = "{" + std::to_string(i) + "}";
        if (size_t at = text.find(place); at != text.npos) text.replace(at, place.size(), arg);
    }
};
