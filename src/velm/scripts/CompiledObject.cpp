#include "velm/scripts/CompiledObject.h"

#include "base/lists.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/ScriptListener.h"
#include "velm/Properties.h"
#include "velm/RowKey.h"
#include "velm/scripts/listeners.h"
#include "velm/scripts/scripted.h"
#include "velm/View.h"

#include <cxxabi.h>
#include <typeindex>

namespace {

auto& known = *new std::unordered_map<const Owner*, std::weak_ptr<CompiledObject>>;  // outlives the statics

// The rows "CLASS.NAME" are there for the session's one object as well, which scripts get by
// getInstanceScript("CLASS").
const ScriptOffers::Static* rowOfClass(const Owner& object, const std::string& name) {
    using Statics = std::map<std::string, ScriptOffers::Static>;
    static std::unordered_map<std::type_index, const Statics*> known;
    auto [ofClass, isNew] = known.try_emplace(typeid(object));
    if (isNew) {
        auto found = ScriptOffers::statics().find(classNameOf(object));
        if (found != ScriptOffers::statics().end()) ofClass->second = &found->second;
    }
    if (!ofClass->second) return nullptr;
    auto offered = ofClass->second->find(name);
    return offered == ofClass->second->end() ? nullptr : &offered->second;
}

// Where a number is needed a flag is 1 or 0, as functions take it.
void write(const LayoutProperty& property, Node3D& node, const ScriptValue& value) {
    try {
        property.set(node, value.isNothing() ? "" : value.text());
    } catch (const std::runtime_error&) {
        if (!value.isFlag()) throw;
        property.set(node, value.truthy() ? "1" : "0");
    }
}

const ScriptShape<Owner*> objects([](Owner* const& object) { return scripted(*object); });
// Made for scripts: it lives as long as they hold it, until it is shown.
const ScriptShape<std::shared_ptr<Owner>> madeObjects([](const std::shared_ptr<Owner>& made) -> ScriptValue {
    auto wrapped = CompiledObject::of(made);
    if (auto* node = dynamic_cast<Node3D*>(made.get()); !node || !node->parent()) {
        CompiledObject::addedByScripts.insert(made);
        wrapped->held = made;
    }
    return wrapped;
});
// In records of the game, for itself alone.
template <class T> ScriptValue hidden(const T&) { return nullptr; }
const ScriptShape<Callback> actions(hidden);
const ScriptShape<RowKey::value_type> keys(hidden);
const bool rowsAreShown = [] {
    ScriptListener::shapes[&Arg::of<UIBase3D*>] = [](const void* row) {
        return scripted(**static_cast<UIBase3D* const*>(row));
    };
    return true;
}();

}  // namespace

std::shared_ptr<CompiledObject> CompiledObject::of(const std::shared_ptr<Owner>& object) {
    auto& there = known[object.get()];
    auto wrapped = there.lock();
    if (!wrapped || wrapped->object.expired()) there = wrapped = std::make_shared<CompiledObject>(object);
    return wrapped;
}

void CompiledObject::forgetUnused() {
    std::erase_if(addedByScripts, [](const auto& object) { return object.expired(); });
    std::vector<std::shared_ptr<ScriptObject>> unused;
    for (const auto& [object, there] : known) {
        auto wrapped = there.lock();
        if (!wrapped || !wrapped->wasShown || wrapped.use_count() > 2 || wrapped->held.use_count() != 1 ||
            !Extension::isByScript(*wrapped->held))
            continue;
        const auto& script = Extension::of(*wrapped->held).script;
        if (auto* instance = dynamic_cast<DY*>(script.get()); instance && instance->isUnused())
            unused.push_back(script);
    }
    for (const auto& script : unused) script->release();
}

CompiledObject::~CompiledObject() {
    auto own = known.find(address_);
    if (own != known.end() && own->second.expired()) known.erase(own);  // else another one lies there by now
}

UIBase3D* CompiledObject::part(const std::string& name) const {
    auto there = object.lock();
    auto* view = dynamic_cast<View*>(there.get());
    return view ? view->getComp(name) : nullptr;
}

UIBase3D* CompiledObject::child(const std::string& name) const {
    auto there = object.lock();
    auto* node = dynamic_cast<Node3D*>(there.get());
    return node ? dynamic_cast<UIBase3D*>(node->getChildByName(name)) : nullptr;
}

ScriptValue CompiledObject::get(const std::string& name) {
    auto there = object.lock();
    if (!there) return {};
    if (UIBase3D* named = part(name)) return scripted(*named);
    if (const auto* member = ScriptOffers::find(*there, name, ScriptOffers::Read)) return member->call(*there, {});
    auto* node = dynamic_cast<Node3D*>(there.get());
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    if (property && property->get) return property->get(*node);
    const auto* method = ScriptOffers::find(*there, name);
    const auto* row = rowOfClass(*there, name);
    if (const Owner& itself = *there; method && *method->of == typeid(itself))
        row = nullptr;  // what a base has is farther than the class's row
    if (!method) {
        ScriptValue own = Extension::of(*there).own.get(name);
        if (!own.isUndefined()) return own;
        if (UIBase3D* named = row ? nullptr : child(name)) return scripted(*named);
        if (!row) return {};
    }
    if (row && row->isValue) return row->call({});
    return scriptFunction([self = std::static_pointer_cast<CompiledObject>(shared_from_this()), method, name, row](
                              const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto there = self->object.lock();
        if (!there) return {};
        auto& extension = Extension::of(*there);
        if (std::ranges::count(extension.running, name)) return {};  // the script goes on from it just now
        Extension::Running running(extension, name);
        ScriptValue result = row ? row->call(args) : method->call(*there, args);
        auto* node = dynamic_cast<Node3D*>(there.get());
        if (node && node->parent()) self->wasShown = true;
        return result;
    });
}

// What a component doesn't know is a property of the script's own, and stays with it. Nothing takes a picture or a tip
// away, but a text stands until there is another one, and so does what 0 / 0 would change.
void CompiledObject::set(const std::string& name, const ScriptValue& value) {
    auto there = object.lock();
    if (!there) return;
    auto* part = dynamic_cast<UIBase3D*>(there.get());
    auto* node = dynamic_cast<Node3D*>(there.get());
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    if (name == "__child") Extension::of(*there).script = value.shared();
    else if (const auto* member = ScriptOffers::find(*there, name, ScriptOffers::Written)) {
        Extension::Running running(Extension::of(*there), name);
        member->call(*there, {value});
        if (!ScriptOffers::find(*there, name, ScriptOffers::Read)) Extension::of(*there).own.set(name, value);
    } else if (const auto* taken = rowOfClass(*there, name + "=")) taken->call({value});
    else if (name == "toolTip" && part && value.object()) tipBy(*part, value);
    else {
        bool isLost = value.isNumber() && std::isnan(value.number());
        bool keeps = isLost || (value.isNothing() && (name == "text" || name == "label"));
        if (property && !keeps) write(*property, *node, value);
        const auto* told = rowOfClass(*there, name);
        bool isGames = told && told->isValue;  // and stays so
        if (!isGames && (!property || !property->get)) Extension::of(*there).own.set(name, value);
    }
}

bool CompiledObject::has(const std::string& name) {
    auto there = object.lock();
    if (!there) return false;
    auto* node = dynamic_cast<Node3D*>(there.get());
    return name == "__child" || part(name) || child(name) || ScriptOffers::find(*there, name, ScriptOffers::Read) ||
           ScriptOffers::find(*there, name, ScriptOffers::Written) || ScriptOffers::find(*there, name) ||
           (node && findProperty(*node, name)) || Extension::of(*there).own.has(name);
}

// Who goes on from an object by a script is that script to others.
ScriptValue scripted(Owner& object) {
    if (Extension::isByScript(object)) return Extension::of(object).script;
    if (auto* lone = dynamic_cast<ScriptOwner*>(&object)) return lone->script;
    return CompiledObject::of(object.shared_from_this());
}

std::string classNameOf(const Owner& object) {
    std::unique_ptr<char, void (*)(void*)> whole(abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr),
                                                 std::free);
    std::string name = whole ? whole.get() : typeid(object).name();
    return name.substr(name.rfind(':') + 1);
}
