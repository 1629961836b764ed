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

// All wrappers, by the addresses of their objects. The map is never deleted, because wrappers in static objects are
// deleted when the program ends, and then still use it.
auto& known = *new std::unordered_map<const Owner*, std::weak_ptr<CompiledObject>>;

// Finds a static member "CLASS.NAME" that the game offers to scripts. Scripts can also use it on an object of the
// class, which they get by getInstanceScript("CLASS"). Null when there is none.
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

// Sets a property to a script's value. If the property is a number and the value is a flag, it becomes 1 or 0.
void write(const LayoutProperty& property, Node3D& node, const ScriptValue& value) {
    try {
        property.set(node, value.isNothing() ? "" : value.text());
    } catch (const std::runtime_error&) {
        if (!value.isFlag()) throw;
        property.set(node, value.truthy() ? "1" : "0");
    }
}

// Sets a property that layout documents have, or one that only scripts use. Null removes a picture or a tip, but
// doesn't change a text. NaN changes nothing.
void setProperty(Owner& object, const std::string& name, const ScriptValue& value) {
    auto* node = dynamic_cast<Node3D*>(&object);
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    bool isText = name == "text" || name == "label";
    bool isNaN = value.isNumber() && std::isnan(value.number());
    bool isIgnored = isNaN || (value.isNothing() && isText);
    if (property && !isIgnored) write(*property, *node, value);
    const auto* staticMember = rowOfClass(object, name);
    bool isReadFromGame = (staticMember && staticMember->isValue) || (property && property->get);
    if (!isReadFromGame) Extension::of(object).own.set(name, value);  // scripts read what they have written
}

// Returns a function that calls a method of the object, or a static member of its class if there is one.
ScriptValue functionOf(std::shared_ptr<CompiledObject> wrapper, const std::string& name,
                       const ScriptOffers::Member* method, const ScriptOffers::Static* staticMember) {
    return scriptFunction([wrapper, method, name, staticMember](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto object = wrapper->object.lock();
        if (!object) return {};
        auto& extension = Extension::of(*object);
        // The game's method may be running already: it calls the method with which a script's class overrides it, and
        // that one calls the base method. This call then does nothing.
        bool isRunning = std::ranges::count(extension.running, name) > 0;
        if (isRunning) return {};
        Extension::Running running(extension, name);
        ScriptValue result = staticMember ? staticMember->call(args) : method->call(*object, args);
        auto* node = dynamic_cast<Node3D*>(object.get());
        if (node && node->parent()) wrapper->wasShown = true;
        return result;
    });
}

const ScriptShape<Owner*> objects([](Owner* const& object) { return scripted(*object); });
// An object that a function of the game has created for a script. The script keeps it alive until it is added to a
// parent.
const ScriptShape<std::shared_ptr<Owner>> madeObjects([](const std::shared_ptr<Owner>& made) -> ScriptValue {
    auto wrapped = CompiledObject::of(made);
    if (auto* node = dynamic_cast<Node3D*>(made.get()); !node || !node->parent()) {
        CompiledObject::addedByScripts.insert(made);
        wrapped->held = made;
    }
    return wrapped;
});
// Fields of these types in the game's records are null for scripts.
template <class T> ScriptValue hidden(const T&) { return nullptr; }
const ScriptShape<Callback> actions(hidden);
const ScriptShape<RowKey::value_type> keys(hidden);
// Lets scripts take a component as a parameter of their callbacks, such as the renderHandler of a list.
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
    for (const auto& [object, entry] : known) {
        auto wrapper = entry.lock();
        if (!wrapper || !wrapper->wasShown) continue;
        bool isWrapperUsed = wrapper.use_count() > 2;  // beside this function and the script's instance
        bool isHeldOnlyHere = wrapper->held.use_count() == 1;
        if (isWrapperUsed || !isHeldOnlyHere || !Extension::isByScript(*wrapper->held)) continue;
        const auto& script = Extension::of(*wrapper->held).script;
        if (auto* instance = dynamic_cast<DY*>(script.get()); instance && instance->isUnused())
            unused.push_back(script);
    }
    for (const auto& script : unused) script->release();
}

CompiledObject::~CompiledObject() {
    auto own = known.find(address_);
    bool isReplaced = own != known.end() && !own->second.expired();  // by the wrapper of a new object at this address
    if (own != known.end() && !isReplaced) known.erase(own);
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

// Several things may have the same name. These come first, in this order: parts of the layout, members that scripts can
// read, and layout properties. Then come methods, properties that a script has set, static members of the class, and at
// last children: many windows have a button called "close", which must not hide their method.
ScriptValue CompiledObject::get(const std::string& name) {
    auto wrapped = object.lock();
    if (!wrapped) return {};
    if (UIBase3D* named = part(name)) return scripted(*named);
    if (const auto* member = ScriptOffers::find(*wrapped, name, ScriptOffers::Read)) return member->call(*wrapped, {});
    auto* node = dynamic_cast<Node3D*>(wrapped.get());
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    if (property && property->get) return property->get(*node);

    const auto* method = ScriptOffers::find(*wrapped, name);
    const auto* staticMember = rowOfClass(*wrapped, name);
    // A method of the class itself hides a static member. One that is inherited from a base class doesn't.
    const Owner& itself = *wrapped;
    bool isOwnMethod = method && *method->of == typeid(itself);
    if (isOwnMethod) staticMember = nullptr;
    if (!method) {
        ScriptValue own = Extension::of(*wrapped).own.get(name);
        if (!own.isUndefined()) return own;
        UIBase3D* named = staticMember ? nullptr : child(name);
        if (named) return scripted(*named);
        if (!staticMember) return {};
    }
    if (staticMember && staticMember->isValue) return staticMember->call({});
    return functionOf(std::static_pointer_cast<CompiledObject>(shared_from_this()), name, method, staticMember);
}

void CompiledObject::set(const std::string& name, const ScriptValue& value) {
    auto wrapped = object.lock();
    if (!wrapped) return;
    if (name == "__child") {  // the instance of a script's class that is derived from this object's class
        Extension::of(*wrapped).script = value.shared();
        return;
    }
    if (const auto* member = ScriptOffers::find(*wrapped, name, ScriptOffers::Written)) {
        Extension::Running running(Extension::of(*wrapped), name);
        member->call(*wrapped, {value});
        bool isReadable = ScriptOffers::find(*wrapped, name, ScriptOffers::Read) != nullptr;
        if (!isReadable) Extension::of(*wrapped).own.set(name, value);  // scripts read what they have written
        return;
    }
    if (const auto* staticSetter = rowOfClass(*wrapped, name + "=")) {
        staticSetter->call({value});
        return;
    }
    auto* component = dynamic_cast<UIBase3D*>(wrapped.get());
    bool isTipFunction = name == "toolTip" && component && value.object();
    if (isTipFunction) tipBy(*component, value);
    else setProperty(*wrapped, name, value);
}

bool CompiledObject::has(const std::string& name) {
    auto wrapped = object.lock();
    if (!wrapped) return false;
    auto* node = dynamic_cast<Node3D*>(wrapped.get());
    bool isOffered = ScriptOffers::find(*wrapped, name, ScriptOffers::Read) ||
                     ScriptOffers::find(*wrapped, name, ScriptOffers::Written) || ScriptOffers::find(*wrapped, name);
    bool isProperty = node && findProperty(*node, name);
    return name == "__child" || part(name) || child(name) || isOffered || isProperty ||
           Extension::of(*wrapped).own.has(name);
}

// If a script's class is derived from the object's class, other scripts get the instance of that class.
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
