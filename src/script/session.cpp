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

Session* current;  // null while the player isn't in the game

// The session's objects of scripts' classes that replace the game's own classes, by the names of these.
std::map<std::string, std::shared_ptr<Owner>, std::less<>> replacements;

// Returns the session's object of the script's class that replaces the game's class `name`, and creates it on first
// use. Returns null if no script's class replaces it. A script's class that extends the game's class doesn't replace
// it.
Owner* replacementOf(std::string_view name) {
    if (auto known = replacements.find(name); known != replacements.end()) return known->second.get();
    std::string script = scriptFor(name);
    if (script.empty() || Script::extendsCompiled(script)) return nullptr;
    Owner* created = replacements.emplace(name, runScript(name)).first->second.get();
    created->start();
    return created;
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

// Deletes the newest objects first, because an object may still use older ones in its destructor.
Session::~Session() {
    ending_ = true;
    ScriptEvents::endSession();
    replacements.clear();
    for (; !order_.empty(); order_.pop_back()) {
        objects_[order_.back()].reset();
        buryDead();
    }
    current = nullptr;
}

// Creates each controller separately, so that an exception in one doesn't affect the others. Called again after a lost
// connection and on a new day. Then the existing controllers start again and request their data from the server.
void Session::start() {
    Starting starting;
    bool isRestart = isStarted_;
    isStarted_ = true;
    for (const Class& known : controllers())
        guarded(known.name, [&] {
            Owner& controller = living(known);
            if (isRestart) controller.start();
        });
}

// If several controllers have the same name, a script's class of this name can't replace any of them.
Owner& Session::living(const Class& controller) {
    const Class* named = findClass(controller.name);
    if (!named && !scriptFor(controller.name).empty()) Log::warn("no script stands in for several", controller.name);
    bool canBeReplaced = named && named->make == controller.make;
    Owner* script = canBeReplaced ? replacementOf(controller.name) : nullptr;
    return script ? *script : get(controller);
}

size_t Session::placeOf(const Class& wanted) {
    static std::unordered_map<decltype(Class::make), size_t> places;
    return places.try_emplace(wanted.make, places.size()).first->second;
}

Owner& Session::get(const Class& wanted) {
    size_t place = placeOf(wanted);
    if (place >= objects_.size()) objects_.resize(place + 1);
    if (objects_[place]) return *objects_[place];
    if (ending_) throw std::logic_error(std::string(wanted.name) + " is asked for while the session ends");
    bool isBeingCreated = std::ranges::count(making_, place) > 0;
    if (isBeingCreated)
        throw std::logic_error(std::string(wanted.name) + " is asked for by its own constructor: ask in start()");
    return create(wanted, place);
}

Owner& Session::create(const Class& wanted, size_t place) {
    making_.push_back(place);
    struct PopAtEnd {  // also after an exception
        std::vector<size_t>& making;
        ~PopAtEnd() { making.pop_back(); }
    } popAtEnd{making_};
    Starting starting;
    OnlyLooks::ButMakes mayAskServer;
    auto object = makeObject(wanted);
    objects_[place] = object;
    order_.push_back(place);
    object->start();
    return *object;
}

Owner* Session::getInstanceScript(std::string_view name) {
    if (Owner* script = replacementOf(name)) return script;
    if (const Class* known = findClass(name)) return &get(*known);
    Log::warn("no class is called", name);
    return nullptr;
}

bool Session::hasInstanceScript(std::string_view name) const {
    if (replacements.contains(name)) return true;
    const Class* known = findClass(name);
    if (!known) return false;
    size_t place = placeOf(*known);
    return place < objects_.size() && objects_[place];
}
