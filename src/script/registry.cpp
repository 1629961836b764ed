#include "script/registry.h"

#include "base/lists.h"
#include "script/names.h"
#include "script/Script.h"
#include "script/session.h"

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

// Between the names that scripts use and the classes'.
std::unordered_map<std::string_view, std::string_view>& classOfName() {
    static std::unordered_map<std::string_view, std::string_view> all;
    return all;
}
std::unordered_multimap<std::string_view, std::string_view>& namesOfClass() {
    static std::unordered_multimap<std::string_view, std::string_view> all;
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
// Of the controllers.
auto& features() {
    static std::map<decltype(Class::make), std::string_view> all;
    return all;
}

}  // namespace

ClassNames::ClassNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all) {
    for (auto [name, ofClass] : all) {
        classOfName().emplace(name, ofClass);
        namesOfClass().emplace(ofClass, name);
    }
}

const std::unordered_map<std::string_view, std::string_view>& ClassNames::all() { return classOfName(); }

const Class* findClass(std::string_view name) {
    auto found = byName().find(name);
    if (found != byName().end()) return &found->second;
    auto isNamed = [&](const Class& known) { return known.name == name; };
    auto controller = std::ranges::find_if(allControllers(), isNamed);
    if (controller != allControllers().end())
        return std::none_of(controller + 1, allControllers().end(), isNamed) ? &*controller : nullptr;
    if (const Class* used = findUsed(name)) return used;
    auto other = classOfName().find(name);
    return other == classOfName().end() ? nullptr : findClass(other->second);
}

std::string scriptFor(std::string_view className) {
    std::string own(className);
    if (Script::hasScript(own)) return own;
    auto [from, to] = namesOfClass().equal_range(className);
    auto other = std::find_if(from, to, [](auto& name) { return Script::hasScript(std::string(name.second)); });
    return other == to ? "" : std::string(other->second);
}

static bool isController(const Class& known) { return features().contains(known.make); }

std::optional<std::string_view> replacedController(const std::string& script) {
    const Class* known = findClass(script);
    bool replaces = known && isController(*known) && !Script::extendsCompiled(script);
    return replaces ? std::optional(features().at(known->make)) : std::nullopt;
}

std::shared_ptr<Owner> makeCompiled(const Class& known) {
    bool isThere = isController(known) && hasSession() && session().hasInstanceScript(known.name);
    return isThere ? session().getInstanceScript(known.name)->shared_from_this() : hold(known.make());
}

std::shared_ptr<Owner> runScript(std::string_view name) {
    if (std::string script = scriptFor(name); !script.empty()) return Script::New(script)->handOver();
    const Class* known = findClass(name);
    return known ? makeCompiled(*known) : nullptr;
}

std::span<const PanelKey> panels() { return allPanels(); }

std::shared_ptr<Owner> makeObject(const Class& wanted) {
    std::string script = scriptFor(wanted.name);
    const Class* known = !script.empty() && Script::extendsCompiled(script) ? findClass(wanted.name) : nullptr;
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

void enterController(const Class& entered, const std::source_location& at) {
    allControllers().push_back(entered);
    features().emplace(entered.make, featureOf(at));
}

std::string_view featureOf(const std::source_location& at) {
    constexpr std::string_view features = "features/";
    std::string_view file = at.file_name();
    size_t from = file.rfind(features);
    return from == file.npos ? "" : file.substr(from + features.size(), file.rfind('/') + 1 - from - features.size());
}
