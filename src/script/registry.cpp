#include "script/registry.h"

#include "script/Script.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>
#include <vector>

namespace {

// They are filled before main() runs, by files in any order.
std::unordered_map<std::string_view, Class>& byName() {
    static std::unordered_map<std::string_view, Class> all;
    return all;
}

std::vector<PanelKey>& allPanels() {
    static std::vector<PanelKey> all;
    return all;
}

std::vector<Class>& allControllers() {
    static std::vector<Class> all;
    return all;
}

}  // namespace

const Class* findClass(std::string_view name) {
    auto found = byName().find(name);
    if (found != byName().end()) return &found->second;
    auto controller = std::ranges::find(allControllers(), name, &Class::name);
    return controller == allControllers().end() ? findUsed(name) : &*controller;
}

std::shared_ptr<Owner> runScript(std::string_view name) {
    if (Script::hasScript(std::string(name))) return Script::New(std::string(name))->handOver();
    const Class* known = findClass(name);
    return known ? hold(known->make()) : nullptr;
}

std::span<const PanelKey> panels() { return allPanels(); }

std::shared_ptr<Owner> makeObject(const Class& wanted) {
    const Class* known = Script::extendsCompiled(std::string(wanted.name)) ? findClass(wanted.name) : nullptr;
    return known && known->make == wanted.make ? runScript(wanted.name) : hold(wanted.make());
}

const PanelKey* findPanel(std::string_view key) {
    auto found = std::ranges::find(allPanels(), key, &PanelKey::key);
    return found == allPanels().end() ? nullptr : &*found;
}

std::span<const Class> controllers() { return allControllers(); }

void enterClass(const Class& entered) {
    if (byName().try_emplace(entered.name, entered).first->second.make != entered.make)
        throw std::logic_error("two classes are called " + std::string(entered.name));
}

void enterPanel(const PanelKey& entered) {
    if (findPanel(entered.key)) throw std::logic_error("two panels open under " + std::string(entered.key));
    allPanels().push_back(entered);
}

void enterController(const Class& entered) { allControllers().push_back(entered); }
