#include "script/Offer.h"

#include "script/names.h"
#include "script/Script.h"

namespace {

// Constants in other files fill this map before main() runs. As a local static it exists before the first of them.
auto& staticsByClass() {
    static std::map<std::string, std::map<std::string, ScriptOffers::Static>> all;
    return all;
}

// A class as scripts see it: its offered functions and properties, and the game's compiled class of the same name. Some
// names have only functions and no compiled class. Then this object also serves as the one instance of the class.
struct OfferedClass : ScriptObject {
    using Statics = std::map<std::string, ScriptOffers::Static>;
    // `compiled` is the compiled class, or undefined.
    OfferedClass(std::string name, const Statics& statics, ScriptValue compiled)
        : name(std::move(name)), statics(statics), compiled(std::move(compiled)) {
        for (const auto& [key, offered] : statics) {
            if (offered.isValue) continue;
            auto call = [&offered](const ScriptValue&, ScriptArgs& args) { return offered.call(args); };
            functions.set(key, scriptFunction(call));
        }
    }
    ScriptValue get(const std::string& key) override {
        auto property = statics.find(key);
        if (property != statics.end() && property->second.isValue) return property->second.call({});
        if (functions.has(key)) return functions.get(key);
        if (compiled.object()) return compiled.object()->get(key);
        return Script::askedForOne(key, [self = shared_from_this()] { return ScriptValue(self); });
    }
    // Calls the offered setter "KEY=" if there is one. Otherwise the value is stored here, unless `key` is an offered
    // function or property, which scripts can't replace.
    void set(const std::string& key, const ScriptValue& value) override {
        auto setter = statics.find(key + "=");
        if (setter != statics.end()) {
            setter->second.call({value});
            return;
        }
        if (statics.contains(key)) throw ScriptError(name + "." + key + " is the game's own");
        functions.set(key, value);
    }
    bool has(const std::string& key) override { return statics.contains(key); }
    std::vector<std::string> keys() override { return functions.keys(); }
    ScriptValue construct(ScriptArgs& args) override {
        auto constructor = statics.find("new");
        if (constructor != statics.end()) return constructor->second.call(args);
        return compiled.object() ? compiled.object()->construct(args) : shared_from_this();
    }
    bool isInstance(const ScriptValue& value) override {
        return compiled.object() && compiled.object()->isInstance(value);
    }
    std::string text() override { return name; }

    const std::string name;
    const Statics& statics;
    const ScriptValue compiled;
    ScriptMap functions;  // the offered functions, and the values that scripts have set
};

// A name from PartNames. It stands for the class `whole`, which has the members of the former class.
struct OfferedPart : ScriptObject {
    explicit OfferedPart(std::string_view whole) : whole(whole) {}
    ScriptValue wholeClass() const { return Script::getDef(whole); }
    ScriptValue get(const std::string& key) override { return wholeClass().get(key); }
    // Returns the session's one object of the class, or creates the layout if `whole` is only a layout. The arguments
    // aren't used: scripts pass the window to which the part belongs, and here that is `whole` itself.
    ScriptValue construct(ScriptArgs&) override {
        ScriptArgs none;
        return findClass(whole) ? wholeClass().get("Instance") : wholeClass().object()->construct(none);
    }
    bool isInstance(const ScriptValue& value) override { return wholeClass().object()->isInstance(value); }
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
    size_t firstWithDefault = count - defaults.size();
    for (size_t i = 0; i < defaults.size(); ++i) {
        ScriptValue& arg = args[firstWithDefault + i];
        if (arg.isUndefined()) arg = defaults[i];
    }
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
    const Member* ofBaseClass = nullptr;
    auto [begin, end] = members(use).equal_range(name);
    for (auto entry = begin; entry != end; ++entry) {
        const Member& member = entry->second;
        if (*member.of == typeid(object)) return &member;
        if (!ofBaseClass && member.fits(object)) ofBaseClass = &member;
    }
    return ofBaseClass;
}

const std::map<std::string, std::map<std::string, ScriptOffers::Static>>& ScriptOffers::statics() {
    return staticsByClass();
}

std::unordered_multimap<std::string_view, ScriptOffers::Member>& ScriptOffers::members(Use use) {
    static std::array<std::unordered_multimap<std::string_view, Member>, 3> all;
    return all[use];
}
