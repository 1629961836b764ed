/*
 * Keeps one answer per command number; find() also marks the command, so unasked() lists those
 * never looked up.
 */
#include "OnCommand.h"

#include <stdexcept>
#include <unordered_map>

namespace demo {

namespace {

struct Known {
    OnCommand::Answer answer;
    bool isAsked = false;
};

std::unordered_map<int32_t, Known>& answers() {
    // Created on the first call, so globals in other files can already enter answers during their
    // initialization.
    static std::unordered_map<int32_t, Known> all;
    return all;
}

}  // namespace

OnCommand::Answer OnCommand::find(int32_t command) {
    auto found = answers().find(command);
    if (found == answers().end()) return nullptr;
    found->second.isAsked = true;
    return found->second.answer;
}

std::set<int32_t> OnCommand::unasked() {
    std::set<int32_t> all;
    for (const auto& [command, known] : answers())
        if (!known.isAsked) all.insert(command);
    return all;
}

void OnCommand::enter(int32_t command, Answer answer) {
    // For a duplicate, emplace() leaves the first answer in place.
    if (!answers().emplace(command, Known{answer}).second)
        throw std::logic_error("two answers to command " + std::to_string(command));
}

}  // namespace demo
