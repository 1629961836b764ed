#include "script/session.h"

#include "base/Log.h"
#include "base/report.h"
#include "base/Tell.h"
#include "script/names.h"
#include "script/Script.h"
#include "script/ScriptEvents.h"
#include "script/Starting.h"
#include "script/WithoutSession.h"

#include <algorithm>
#include <stdexcept>

namespace {

Session* current;

// What scripts give in place of compiled classes, for whoever asks by name.
std::map<std::string, std::shared_ptr<Owner>, std::less<>> scripts;

Owner* standIn(std::string_view name) {
    if (auto known = scripts.find(name); known != scripts.end()) return known->second.get();
    std::string script = scriptFor(name);
    if (script.empty() || Script::extendsCompiled(script)) return nullptr;
    Owner* made = scripts.emplace(name, runScript(name)).first->second.get();
    made->start();
    return made;
}

}  // namespace

Session& session() {
    if (!current) throw std::logic_error("no session: the player isn't in the game");
    return *current;
}

bool hasSession() { return current; }

WithoutSession::WithoutSession() : hidden_(std::exchange(current, nullptr)) {}
WithoutSession::~WithoutSession() { current = hidden_; }

Session::Session() { current = this; }

// In the opposite order of their making: whoever came later may hold on to what was there before.
Session::~Session() {
    ending_ = true;
    ScriptEvents::endSession();
    scripts.clear();
    for (; !order_.empty(); order_.pop_back()) {
        kept_[order_.back()].reset();
        buryDead();
    }
    current = nullptr;
}

// Each one is made by itself: one that fails leaves the others alive. After that they only start anew, and ask the
// server for all that they know of it: when a lost link is back, and when another day has begun.
void Session::start() {
    Starting starting;
    bool isAgain = std::exchange(isStarted_, true);
    for (const Class& known : controllers())
        guarded(known.name, [&] {
            Owner& controller = living(known);
            if (isAgain) controller.start();
        });
}

Owner& Session::living(const Class& controller) {
    const Class* named = findClass(controller.name);
    if (!named && !scriptFor(controller.name).empty()) Log::warn("no script stands in for several", controller.name);
    Owner* script = named && named->make == controller.make ? standIn(controller.name) : nullptr;
    return script ? *script : get(controller);
}

size_t Session::placeOf(const Class& wanted) {
    static std::unordered_map<decltype(Class::make), size_t> known;
    return known.try_emplace(wanted.make, known.size()).first->second;
}

Owner& Session::get(const Class& wanted) {
    size_t place = placeOf(wanted);
    if (place >= kept_.size()) kept_.resize(place + 1);
    if (kept_[place]) return *kept_[place];
    if (ending_) throw std::logic_error(std::string(wanted.name) + " is asked for while the session ends");
    if (std::ranges::count(making_, place))
        throw std::logic_error(std::string(wanted.name) + " is asked for by its own constructor: ask in start()");

    making_.push_back(place);
    struct Made {
        std::vector<size_t>& making;
        ~Made() { making.pop_back(); }
    } made{making_};
    Starting starting;
    OnlyLooks::ButMakes asks;
    auto object = makeObject(wanted);
    kept_[place] = object;
    order_.push_back(place);
    object->start();
    return *object;
}

Owner* Session::getInstanceScript(std::string_view name) {
    if (Owner* script = standIn(name)) return script;
    if (const Class* known = findClass(name)) return &get(*known);
    Log::warn("no class is called", name);
    return nullptr;
}

bool Session::hasInstanceScript(std::string_view name) const {
    if (scripts.contains(name)) return true;
    const Class* known = findClass(name);
    size_t place = known ? placeOf(*known) : kept_.size();
    return place < kept_.size() && kept_[place];
}
