#pragma once
#include "base/Hook.h"

#include <exception>
#include <source_location>
#include <string_view>

// A failure that was stopped at a border: into the log, and to whoever collects error reports.
void report(std::string_view where, const std::exception& error,
            std::source_location at = std::source_location::current());
inline Hook<void(std::string_view text)> uploadReport{"uploadReport"};

// A border where a failure stops: it is reported, and the rest goes on.
template <class F>
bool guarded(std::string_view where, F f, std::source_location at = std::source_location::current()) {
    try {
        f();
        return true;
    } catch (const std::exception& error) {
        report(where, error, at);
        return false;
    }
}
