#pragma once
#include "base/Hook.h"

#include <exception>
#include <source_location>
#include <string_view>

// Logs an exception that was caught, and passes it to `uploadReport`, which sends error reports to the developers.
// `where` says what was running.
void report(std::string_view where, const std::exception& error,
            std::source_location at = std::source_location::current());
inline Hook<void(std::string_view text)> uploadReport{"uploadReport"};

// Calls `f`. An exception is caught and reported, so that the caller can go on with its other work. Returns whether `f`
// has succeeded.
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
