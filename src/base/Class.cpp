#include "base/Class.h"

#include <unordered_map>

namespace {

// The registered classes by their names. `make` is null when several classes have the name. The map is created on first
// use, because static initializers of other files fill it before main() runs, in any order.
std::unordered_map<std::string_view, Class>& usedClasses() {
    static std::unordered_map<std::string_view, Class> classes;
    return classes;
}

}  // namespace

void useClass(const Class& made) {
    Class& known = usedClasses().try_emplace(made.name, made).first->second;
    if (known.make != made.make) known.make = nullptr;
}

const Class* findUsed(std::string_view name) {
    auto known = usedClasses().find(name);
    bool isUnique = known != usedClasses().end() && known->second.make;
    return isUnique ? &known->second : nullptr;
}
