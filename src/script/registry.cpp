/*
 * Keeps the tables of the game's classes, windows and controllers and creates objects from them.
 * The enter functions fill the tables while constants of other files are constructed. Later the
 * find functions read them, and runScript() and makeObject() decide between a script's class and
 * the game's own. Controllers are told apart by their `make` function, because their names can
 * repeat. The keys are string_views, so their letters must live as long as the tables.
 */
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

// Constants in other files fill all these containers before main() runs. As local statics they exist before the first
// of these constants.

std::unordered_map<std::string_view, Class>& registeredClasses() {
    static std::unordered_map<std::string_view, Class> all;
    return all;
}

// The ClassNames in both directions.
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

// findClass() and controllers() hand out pointers into this vector, which a later push_back() may
// leave dangling. So all controllers must be entered before anyone keeps such a pointer.
std::vector<Class>& allControllers() {
    static std::vector<Class> all;
    return all;
}
// The feature of each controller, by the function that creates the controller.
auto& features() {
    static std::map<decltype(Class::make), std::string_view> all;
    return all;
}

}  // namespace

ClassNames::ClassNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all) {
    for (auto [name, ofClass] : all) {
        // A name entered twice keeps its first class.
        classOfName().emplace(name, ofClass);
        namesOfClass().emplace(ofClass, name);
    }
}

const std::unordered_map<std::string_view, std::string_view>& ClassNames::all() { return classOfName(); }

// Looks for registered classes first, then for controllers, for other classes that the game creates, and at last for
// other names of a class. Controllers in different files can have the same name. Such a name finds none of them.
const Class* findClass(std::string_view name) {
    auto registered = registeredClasses().find(name);
    if (registered != registeredClasses().end()) return &registered->second;
    auto isNamed = [&](const Class& known) { return known.name == name; };
    auto controller = std::ranges::find_if(allControllers(), isNamed);
    if (controller != allControllers().end()) {
        bool isOnlyOne = std::none_of(controller + 1, allControllers().end(), isNamed);
        return isOnlyOne ? &*controller : nullptr;
    }
    if (const Class* used = findUsed(name)) return used;
    auto otherName = classOfName().find(name);
    // The other name goes through the whole search again, so the pairs must never lead round in a
    // circle.
    return otherName == classOfName().end() ? nullptr : findClass(otherName->second);
}

std::string scriptFor(std::string_view className) {
    std::string ownName(className);
    if (Script::hasScript(ownName)) return ownName;
    // `end` closes the range of this class, not the whole container, so a failed search has to be
    // compared with it.
    auto [begin, end] = namesOfClass().equal_range(className);
    auto otherName = std::find_if(begin, end, [](auto& entry) { return Script::hasScript(std::string(entry.second)); });
    return otherName == end ? "" : std::string(otherName->second);
}

static bool isController(const Class& known) { return features().contains(known.make); }

std::optional<std::string_view> replacedController(const std::string& script) {
    const Class* known = findClass(script);
    bool replaces = known && isController(*known) && !Script::extendsCompiled(script);
    // at() finds its entry, because `replaces` already includes isController().
    return replaces ? std::optional(features().at(known->make)) : std::nullopt;
}

std::shared_ptr<Owner> makeCompiled(const Class& known) {
    // session() throws without a session, so hasSession() comes first. hasInstanceScript() creates
    // nothing and is false while the session is still making this controller, so that case goes on
    // to make().
    bool sessionHasIt = isController(known) && hasSession() && session().hasInstanceScript(known.name);
    return sessionHasIt ? session().getInstanceScript(known.name)->shared_from_this() : hold(known.make());
}

std::shared_ptr<Owner> runScript(std::string_view name) {
    if (std::string script = scriptFor(name); !script.empty()) return Script::New(script)->handOver();
    const Class* known = findClass(name);
    return known ? makeCompiled(*known) : nullptr;
}

std::span<const PanelKey> panels() { return allPanels(); }

std::shared_ptr<Owner> makeObject(const Class& wanted) {
    std::string script = scriptFor(wanted.name);
    bool isExtended = !script.empty() && Script::extendsCompiled(script);
    // Another class may have the same name. The script extends the one that findClass() returns.
    const Class* extended = isExtended ? findClass(wanted.name) : nullptr;
    bool isWanted = extended && extended->make == wanted.make;
    // hold(wanted.make()) leaves out makeCompiled(), so it gives a new object even if the session
    // already has this controller.
    return isWanted ? runScript(wanted.name) : hold(wanted.make());
}

const PanelKey* findPanel(std::string_view key) {
    auto found = std::ranges::find(allPanels(), key, &PanelKey::key);
    return found == allPanels().end() ? nullptr : &*found;
}

std::span<const Class> controllers() { return allControllers(); }

void enterClass(const Class& entered) {
    // try_emplace() keeps the first entry, so entering the same class again changes nothing, while
    // a different one throws. Thrown before main(), the exception ends the program at its start.
    const Class& first = registeredClasses().try_emplace(entered.name, entered).first->second;
    if (first.make != entered.make) throw std::logic_error("two classes are called " + std::string(entered.name));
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
    // Takes the folders between the last "features/" and the file name. For
    // "src/features/social/mail/a.cpp" `from` is 4 and the last slash is at 24, so 25 - 4 - 9 = 12
    // letters remain: "social/mail/".
    return from == file.npos ? "" : file.substr(from + features.size(), file.rfind('/') + 1 - from - features.size());
}
