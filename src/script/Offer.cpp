#include "script/Offer.h"

#include "script/names.h"
#include "script/Script.h"

namespace {

// They are filled before main() runs, by files in any order.
auto& staticsByClass() {
    static std::map<std::string, std::map<std::string, ScriptOffers::Static>> all;
    return all;
}

// A class of the game with what it offers besides its objects.
struct OfferedClass : ScriptObject {
    using Statics = std::map<std::string, ScriptOffers::Static>;
    OfferedClass(std::string name, const Statics& statics, ScriptValue known)
        : name(std::move(name)), statics(statics), known(std::move(known)) {
        for (const auto& [key, one] : statics)
            if (!one.isValue)
                functions.set(key,
                              scriptFunction([&one](const ScriptValue&, ScriptArgs& args) { return one.call(args); }));
    }
    // The session's one object of a class; a set of functions is one itself.
    ScriptValue get(const std::string& key) override {
        if (auto found = statics.find(key); found != statics.end() && found->second.isValue)
            return found->second.call({});
        if (functions.has(key)) return functions.get(key);
        return known.object() ? known.object()->get(key)
                              : Script::askedForOne(key, [self = shared_from_this()] { return ScriptValue(self); });
    }
    // What a script puts there is kept for it, or taken by the row "NAME=".
    void set(const std::string& key, const ScriptValue& value) override {
        if (auto taken = statics.find(key + "="); taken != statics.end()) return void(taken->second.call({value}));
        if (statics.contains(key)) throw ScriptError(name + "." + key + " is the game's own");
        functions.set(key, value);
    }
    bool has(const std::string& key) override { return statics.contains(key); }
    std::vector<std::string> keys() override { return functions.keys(); }
    ScriptValue construct(ScriptArgs& args) override {
        if (auto record = statics.find("new"); record != statics.end()) return record->second.call(args);
        return known.object() ? known.object()->construct(args) : shared_from_this();  // a set of functions is one
    }
    bool isInstance(const ScriptValue& value) override { return known.object() && known.object()->isInstance(value); }
    std::string text() override { return name; }

    const std::string name;
    const Statics& statics;
    const ScriptValue known;  // behind "new"
    ScriptMap functions;
};

struct OfferedPart : ScriptObject {
    explicit OfferedPart(std::string_view whole) : whole(whole) {}
    ScriptValue known() const { return Script::getDef(whole); }
    ScriptValue get(const std::string& key) override { return known().get(key); }
    ScriptValue construct(ScriptArgs&) override {  // it was given its window, which has it already
        ScriptArgs none;
        return findClass(whole) ? known().get("Instance") : known().object()->construct(none);
    }
    bool isInstance(const ScriptValue& value) override { return known().object()->isInstance(value); }
    std::string text() override { return whole; }

    const std::string whole;
};

std::unordered_map<std::string_view, std::string_view>& wholeOfPart() {
    static std::unordered_map<std::string_view, std::string_view> all;
    return all;
}

}  // namespace

PartNames::PartNames(std::initializer_list<std::pair<std::string_view, std::string_view>> all) {
    wholeOfPart().insert(all.begin(), all.end());
}
const std::unordered_map<std::string_view, std::string_view>& PartNames::all() { return wholeOfPart(); }

void ScriptOffers::enter(std::string_view className, std::string_view name, Static entered) {
    if (!staticsByClass()[std::string(className)].try_emplace(std::string(name), std::move(entered)).second)
        throw std::logic_error("scripts are offered two of " + std::string(className) + "." + std::string(name));
}

void ScriptOffers::enter(std::string_view name, Member entered, Use use) {
    members(use).emplace(name, std::move(entered));
}

ScriptArgs ScriptOffers::fillUp(ScriptArgs args, size_t count, const ScriptArgs& defaults) {
    args.resize(std::max(args.size(), count));
    for (size_t i = 0; i < defaults.size(); ++i)
        if (ScriptValue& arg = args[count - defaults.size() + i]; arg.isUndefined()) arg = defaults[i];
    return args;
}

void ScriptOffers::define() {
    for (const auto& [name, statics] : staticsByClass())
        Script::define(name, std::make_shared<OfferedClass>(name, statics, Script::getDef(name)));
    for (auto [name, ofClass] : ClassNames::all())
        if (staticsByClass().contains(std::string(ofClass)))
            Script::define(std::string(name), Script::getDef(std::string(ofClass)).shared());
    for (auto [name, whole] : PartNames::all()) Script::define(std::string(name), std::make_shared<OfferedPart>(whole));
}

const ScriptOffers::Member* ScriptOffers::find(const Owner& object, std::string_view name, Use use) {
    auto [from, to] = members(use).equal_range(name);
    const Member* found = nullptr;
    for (; from != to; ++from)
        if (const Member& member = from->second; *member.of == typeid(object)) return &member;
        else if (!found && member.fits(object)) found = &member;
    return found;
}

const std::map<std::string, std::map<std::string, ScriptOffers::Static>>& ScriptOffers::statics() {
    return staticsByClass();
}

std::unordered_multimap<std::string_view, ScriptOffers::Member>& ScriptOffers::members(Use use) {
    static std::array<std::unordered_multimap<std::string_view, Member>, 3> all;
    return all[use];
}
