#include "script/ScriptEvents.h"

#include "base/lists.h"
#include "base/Log.h"
#include "base/Rows.h"
#include "base/text.h"
#include "script/arguments.h"
#include "script/DeclaredEvent.h"
#include "script/names.h"
#include "script/Script.h"
#include "script/ScriptDetails.h"
#include "script/session.h"

namespace {

// The game's events by their names. Constants in other files fill this map before main() runs.
auto& events() {
    static std::map<std::string_view, ScriptEvents::Known> all;
    return all;
}

// A script's function that listens to an event.
struct Hearer {
    std::shared_ptr<ScriptListener> listener;
    // The feature of the game's controller that the function's class replaces. Empty if it replaces none.
    std::optional<std::string_view> controller;
};
// The listening functions of scripts by the names of the events. The names are in lower case, because scripts spell the
// name of the same event differently, see EventNames.
std::map<std::string, std::vector<Hearer>, std::less<>> hearers;

std::string nameOf(const ScriptArgs& args) { return args.empty() ? "" : args[0].text(); }
std::string keyOf(const ScriptArgs& args) { return toLower(nameOf(args)); }

// For an event that is declared as a ScriptRecord, converts the script's record into the values of the event. The
// record may be the only item of a list. All other arguments are returned unchanged.
ScriptArgs fieldsOf(const std::string& name, ScriptArgs given) {
    auto fields = ScriptEvents::records().find(name);
    ScriptObject* record = given.size() == 1 ? given[0].object() : nullptr;
    if (auto* list = dynamic_cast<ScriptList*>(record); list && list->items.size() == 1)
        record = list->items[0].object();
    if (fields == ScriptEvents::records().end() || !record || dynamic_cast<ScriptList*>(record)) return given;
    ScriptArgs values;
    for (const std::string& field : fields->second) values.push_back(record->get(field));
    return values;
}

// Raises an event that only scripts know.
void sendToScripts(const std::string& name, ScriptArgs given) {
    auto known = hearers.find(toLower(name));
    if (known == hearers.end()) {
        logUnknown("no script hears the event", name);
        return;
    }
    ScriptList* list = given.size() == 1 ? dynamic_cast<ScriptList*>(given[0].object()) : nullptr;
    if (list) given = ScriptArgs(list->items);
    const std::vector<Hearer> called = known->second;  // a copy, because a function may add or remove others
    for (const Hearer& hearer : called) hearer.listener->run(given);
}

// The script function SendEvent. The values can be given in a list, SendEvent("s_useitem", [3, 1]), or one by one.
ScriptValue sendEvent(const ScriptValue&, ScriptArgs& args) {
    std::string name = nameOf(args);
    ScriptArgs given = args;
    if (!given.empty()) given.erase(given.begin());
    if (given.size() == 1 && given[0].isNothing()) {
        bool isRecordMissing = ScriptEvents::records().contains(name);
        if (isRecordMissing) return {};
        given.clear();
    }
    auto known = ScriptEvents::all().find(name);
    if (known != ScriptEvents::all().end()) known->second.raise(fieldsOf(name, std::move(given)));
    else sendToScripts(name, std::move(given));
    return {};
}

// The script function addEvent. Adding the same function again changes nothing.
ScriptValue addEvent(const ScriptValue&, ScriptArgs& args) {
    ScriptObject* function = args.size() > 1 ? args[1].object() : nullptr;
    if (!function || !function->isFunction()) throw ScriptError("addEvent takes a function");
    auto& ofEvent = hearers[keyOf(args)];
    if (any(ofEvent, [&](const Hearer& known) { return known.listener->function.object() == function; })) return {};
    std::erase_if(ofEvent, [](const Hearer& known) { return known.listener->hasEnded(); });
    ofEvent.push_back({make<ScriptListener>(args[1]), replacedController(DY::place().owner)});
    auto event = ScriptEvents::all().find(nameOf(args));
    if (event != ScriptEvents::all().end()) event->second.listen(*ofEvent.back().listener);
    else logUnknown("only scripts raise the event", nameOf(args));
    return {};
}

// removeName() removes the functions of scripts that listen to one event, and removeAll() those that listen to any
// event. Scripts can't remove the game's own listeners.
ScriptValue removeName(const ScriptValue&, ScriptArgs& args) {
    hearers.erase(keyOf(args));
    return ScriptValue();
}
ScriptValue removeAll(const ScriptValue&, ScriptArgs&) {
    hearers.clear();
    return ScriptValue();
}

// The class EventControl. Its constants are the names of the events in any spelling: EventControl.ENTERLINE is
// "enterline". No two events differ only in upper and lower case. For a name that isn't an event of the game the
// constant is the name itself, because scripts use it for events of their own.
struct EventNames : ScriptMap {
    ScriptValue get(const std::string& name) override {
        if (has(name)) return ScriptMap::get(name);
        static const auto eventsByLowerCase = [] {
            std::map<std::string, std::string_view> all;
            for (const auto& [event, known] : events()) all[toLower(event)] = event;
            return all;
        }();
        auto event = eventsByLowerCase.find(toLower(name));
        if (event != eventsByLowerCase.end()) return std::string(event->second);
        return name == "toString" ? ScriptValue() : name;
    }
};

}  // namespace

void DeclaredEvent::enter(std::string_view name, std::string_view place) {
    static std::map<std::string_view, std::string_view> places;
    auto [first, isNew] = places.try_emplace(name, place);
    if (!isNew) failAsSecond("event", std::string(first->second), std::string(place));
}

const std::map<std::string_view, ScriptEvents::Known>& ScriptEvents::all() { return events(); }

// A controller belongs to the feature of an event if the folder of one lies in the folder of the other.
bool ScriptEvents::isTaken(Event event, std::string_view feature) {
    auto replacesFeature = [&](const Hearer& hearer) {
        if (!hearer.controller) return false;
        return feature.starts_with(*hearer.controller) || hearer.controller->starts_with(feature);
    };
    auto known = hearers.find(toLower(event.name));
    return known != hearers.end() && any(known->second, replacesFeature);
}

// Removes the functions of scripts that replace controllers, because the next session creates these controllers again.
// Other functions keep listening over the end of the session.
void ScriptEvents::endSession() {
    auto isOfController = [](const Hearer& hearer) { return hearer.controller.has_value(); };
    for (auto& [event, ofEvent] : hearers) std::erase_if(ofEvent, isOfController);
    std::erase_if(hearers, [](const auto& entry) { return entry.second.empty(); });
}

// Registers an event, so that scripts can use it by its name. The same event may be registered twice, but two events
// with the same name must carry the same types of values.
void ScriptEvents::enter(std::string_view name, Known known) {
    const std::type_info& carried = *known.carried;
    const Known& first = events().emplace(name, std::move(known)).first->second;
    if (*first.carried != carried) throw std::logic_error("two events are called " + std::string(name));
}

std::map<std::string_view, std::vector<std::string>>& ScriptEvents::records() {
    static std::map<std::string_view, std::vector<std::string>> all;
    return all;
}

std::map<std::string_view, ScriptDetails::Add>& ScriptDetails::all() {
    static std::map<std::string_view, Add> all;
    return all;
}

ScriptArgs ScriptEvents::shown(std::string_view name, ScriptArgs values) {
    if (auto details = ScriptDetails::all().find(name); details != ScriptDetails::all().end()) details->second(values);
    auto fields = records().find(name);
    if (fields == records().end()) return values;
    // If the event carries one struct, its fields get the names of the ScriptRecord as well.
    if (auto* carriedStruct = values.size() == 1 ? values[0].object() : nullptr) {
        ScriptArgs fieldValues;
        for (const std::string& field : carriedStruct->keys()) fieldValues.push_back(carriedStruct->get(field));
        values = std::move(fieldValues);
    }
    auto record = std::make_shared<ScriptMap>();
    for (size_t i = 0; i < std::min(values.size(), fields->second.size()); ++i)
        record->set(fields->second[i], values[i]);
    return {ScriptValue(std::move(record))};
}

void ScriptEvents::define() {
    hearers.clear();
    auto eventControl = std::make_shared<EventNames>();
    eventControl->set("SendEvent", scriptFunction(sendEvent));
    eventControl->set("pushMeagss", scriptFunction(addEvent));
    eventControl->set("removeEvent", scriptFunction(removeName));
    eventControl->set("dispose", scriptFunction(removeAll));
    // The value of these constants is the empty name, which scripts use as an event too.
    for (const char* emptyConstant : {"S_openHcangku", "FengMoReceiveButGray", "SHOW_ACTIVE_EFF_FOR_TEJIESUIPIAN"})
        eventControl->set(emptyConstant, "");
    Script::define("EventControl", eventControl);
    Script::addAPI("SendEvent", eventControl->get("SendEvent"));
    Script::addAPI("addEvent", eventControl->get("pushMeagss"));
    Script::addAPI("removeEvent", eventControl->get("removeEvent"));
}
