#include "base/Class.h"

#include <unordered_map>

namespace {

// It is filled before main() runs, by files in any order.
std::unordered_map<std::string_view, Class>& used() {
    static std::unordered_map<std::string_view, Class> all;
    return all;
}

}  // namespace

void useClass(const Class& made) {
    Class& known = used().try_emplace(made.name, made).first->second;
    if (known.make != made.make) known.make = nullptr;
}

const Class* findUsed(std::string_view name) {
    auto known = used().find(name);
    return known != used().end() && known->second.make ? &known->second : nullptr;
}
