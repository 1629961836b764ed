#include "OnCommand.h"

#include <stdexcept>
#include <unordered_map>

namespace demo {

namespace {

std::unordered_map<int32_t, OnCommand::Answer>& answers() {
    static std::unordered_map<int32_t, OnCommand::Answer> all;
    return all;
}

}  // namespace

OnCommand::Answer OnCommand::find(int32_t command) {
    auto found = answers().find(command);
    return found == answers().end() ? nullptr : found->second;
}

void OnCommand::enter(int32_t command, Answer answer) {
    if (!answers().emplace(command, answer).second)
        throw std::logic_error("two answers to command " + std::to_string(command));
}

}  // namespace demo
