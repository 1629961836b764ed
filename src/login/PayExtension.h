#pragma once
#include "base/value.h"

#include <string_view>
#include <vector>

// What the game says to the channel's module. Its answers come as statuses, which PayAne hears.
struct PayExtension {
    // Some actions have no params at all: null leaves them out.
    static void tell(std::string_view action, const Value& params = Value::object());

    static void init();
    // Each is "name:value"; others say nothing to the module.
    static void setInvokeArguments(const std::vector<std::string>& arguments);
    static void login();
};
