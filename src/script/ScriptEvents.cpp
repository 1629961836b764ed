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

// They are filled before main() runs, by files in any order.
auto& events() {
    static std::map<std::string_view, ScriptEvents::Known> all;
    return all;
}

// What scripts listen with, by the names of the events in small letters: constants of what only scripts raise are
// written otherwise than the events.
struct Hearer {
    std::shared_ptr<ScriptListener> listener;
    std::optional<std::string_view> controller;  // the feature of the game's own one, whose place it takes
};
std::map<std::string, std::vector<Hearer>, std::less<>> heard;

std::string nameOf(const ScriptArgs& args) { return args.empty() ? "" : args[0].text(); }
std::string keyOf(const ScriptArgs& args) { return toLower(nameOf(args)); }

// The values that the game takes, where a script gives them as one record, or as a list with that.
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

// SendEvent("s_useitem", [3, 1]), or SendEvent("s_useitem", 3, 1).
ScriptValue sendEvent(const ScriptValue&, ScriptArgs& args) {
    std::string name = nameOf(args);
    ScriptArgs given(args.begin() + !args.empty(), args.end());
    if (given.size() == 1 && given[0].isNothing()) {
        if (ScriptEvents::records().contains(name)) return {};  // there is nothing to tell of
        given.clear();
    }
    if (auto known = ScriptEvents::all().find(name); known != ScriptEvents::all().end()) {
        known->second.raise(fieldsOf(name, std::move(given)));
        return ScriptValue();
    }
    auto own = heard.find(keyOf(args));
    if (own == heard.end()) {
        tellMissed("no script hears the event", name);
        return ScriptValue();
    }
    ScriptList* list = given.size() == 1 ? dynamic_cast<ScriptList*>(given[0].object()) : nullptr;
    if (list) given = ScriptArgs(list->items);
    for (const Hearer& one : std::vector(own->second)) one.listener->run(given);
    return {};
}

// A function is called once, however often it is added.
ScriptValue addEvent(const ScriptValue&, ScriptArgs& args) {
    ScriptObject* function = args.size() > 1 ? args[1].object() : nullptr;
    if (!function || !function->isFunction()) throw ScriptError("addEvent takes a function");
    auto& all = heard[keyOf(args)];
    if (any(all, [&](const Hearer& one) { return one.listener->function.object() == function; })) return {};
    std::erase_if(all, [](const Hearer& one) { return one.listener->hasEnded(); });
    all.push_back({make<ScriptListener>(args[1]), replacedController(DY::place().owner)});
    auto known = ScriptEvents::all().find(nameOf(args));
    if (known != ScriptEvents::all().end()) known->second.listen(*all.back().listener);
    else tellMissed("only scripts raise the event", nameOf(args));
    return {};
}

// The game's own listeners stay.
ScriptValue removeName(const ScriptValue&, ScriptArgs& args) {
    heard.erase(keyOf(args));
    return ScriptValue();
}
ScriptValue removeAll(const ScriptValue&, ScriptArgs&) {
    heard.clear();
    return ScriptValue();
}

// EventControl.ENTERLINE is "enterline": constants are written otherwise, but no two events differ by that alone. What
// only scripts raise and hear is called as they write it.
struct Bus : ScriptMap {
    ScriptValue get(const std::string& name) override {
        if (has(name)) return ScriptMap::get(name);
        static const auto constants = [] {
            std::map<std::string, std::string_view> all;
            for (const auto& [event, known] : events()) all[toLower(event)] = event;
            return all;
        }();
        auto known = constants.find(toLower(name));
        if (known != constants.end()) return std::string(known->second);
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

bool ScriptEvents::isTaken(Event event, std::string_view feature) {
    auto known = heard.find(toLower(event.name));
    return known != heard.end() && any(known->second, [&](const Hearer& one) {
               return one.controller && (feature.starts_with(*one.controller) || one.controller->starts_with(feature));
           });
}

// The next session makes controllers anew. All others go on hearing as long as they live.
void ScriptEvents::endSession() {
    for (auto& [event, all] : heard) std::erase_if(all, [](const Hearer& one) { return one.controller.has_value(); });
    std::erase_if(heard, [](const auto& known) { return known.second.empty(); });
}

void ScriptEvents::enter(std::string_view name, Known known) {
    const std::type_info& carried = *known.carried;
    if (*events().emplace(name, std::move(known)).first->second.carried != carried)
        throw std::logic_error("two events are called " + std::string(name));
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
    if (auto* one = values.size() == 1 ? values[0].object() : nullptr) {  // a struct, whose fields are called otherwise
        ScriptArgs all;
        for (const std::string& field : one->keys()) all.push_back(one->get(field));
        values = std::move(all);
    }
    auto record = std::make_shared<ScriptMap>();
    for (size_t i = 0; i < std::min(values.size(), fields->second.size()); ++i)
        record->set(fields->second[i], values[i]);
    return {ScriptValue(std::move(record))};
}

void ScriptEvents::define() {
    heard.clear();
    auto bus = std::make_shared<Bus>();
    bus->set("SendEvent", scriptFunction(sendEvent));
    bus->set("pushMeagss", scriptFunction(addEvent));
    bus->set("removeEvent", scriptFunction(removeName));
    bus->set("dispose", scriptFunction(removeAll));
    for (const char* nameless : {"S_openHcangku", "FengMoReceiveButGray", "SHOW_ACTIVE_EFF_FOR_TEJIESUIPIAN"})
        bus->set(nameless, "");
    Script::define("EventControl", bus);
    Script::addAPI("SendEvent", bus->get("SendEvent"));
    Script::addAPI("addEvent", bus->get("pushMeagss"));
    Script::addAPI("removeEvent", bus->get("removeEvent"));
}
