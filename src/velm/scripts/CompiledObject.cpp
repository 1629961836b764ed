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
const ScriptOffers::Static* staticMemberOf(const Owner& object, const std::string& name) {
    using Statics = std::map<std::string, ScriptOffers::Static>;
    static std::unordered_map<std::type_index, const Statics*> staticsByClass;  // null for classes that have none
    auto [entry, isNewClass] = staticsByClass.try_emplace(typeid(object));
    const Statics*& statics = entry->second;
    if (isNewClass) {
        auto found = ScriptOffers::statics().find(classNameOf(object));
        if (found != ScriptOffers::statics().end()) statics = &found->second;
    }
    if (!statics) return nullptr;
    auto member = statics->find(name);
    return member == statics->end() ? nullptr : &member->second;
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
    const ScriptOffers::Static* staticMember = staticMemberOf(object, name);
    bool isReadFromGame = (staticMember && staticMember->isValue) || (property && property->get);
    if (!isReadFromGame) Extension::of(object).own.set(name, value);  // scripts read what they have written
}

// Returns a function that calls a method of the object, or a static member of its class if there is one.
ScriptValue functionOf(std::shared_ptr<CompiledObject> wrapper, const std::string& name,
                       const ScriptOffers::Member* method, const ScriptOffers::Static* staticMember) {
    auto call = [wrapper, method, name, staticMember](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto object = wrapper->object.lock();
        if (!object) return {};  // it was deleted
        auto& extension = Extension::of(*object);
        // The game's method may be running already: it calls the method with which a script's class overrides it, and
        // that one calls the base method. This call then does nothing.
        bool isRunning = std::ranges::count(extension.running, name) > 0;
        if (isRunning) return {};
        Extension::Running running(extension, name);
        ScriptValue result = staticMember ? staticMember->call(args) : method->call(*object, args);
        auto* node = dynamic_cast<Node3D*>(object.get());
        bool hasParent = node && node->parent();
        if (hasParent) wrapper->wasShown = true;
        return result;
    };
    return scriptFunction(call);
}

const ScriptShape<Owner*> objects([](Owner* const& object) { return scripted(*object); });
// An object that a function of the game has created for a script. The script keeps it alive until it is added to a
// parent.
const ScriptShape<std::shared_ptr<Owner>> newObjects([](const std::shared_ptr<Owner>& object) -> ScriptValue {
    auto wrapper = CompiledObject::of(object);
    auto* node = dynamic_cast<Node3D*>(object.get());
    bool hasParent = node && node->parent();
    if (!hasParent) {
        CompiledObject::addedByScripts.insert(object);
        wrapper->held = object;
    }
    return wrapper;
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
    std::weak_ptr<CompiledObject>& entry = known[object.get()];
    auto wrapper = entry.lock();
    bool isForDeletedObject = wrapper && wrapper->object.expired();  // which had the same address
    if (!wrapper || isForDeletedObject) {
        wrapper = std::make_shared<CompiledObject>(object);
        entry = wrapper;
    }
    return wrapper;
}

// Returns the script's instance of an object that was shown and that nothing uses any more, or null.
static std::shared_ptr<ScriptObject> unusedInstance(const std::shared_ptr<CompiledObject>& wrapper) {
    constexpr int callerAndInstance = 2;  // both refer to the wrapper
    if (!wrapper || !wrapper->wasShown) return nullptr;
    bool isWrapperUsed = wrapper.use_count() > callerAndInstance;
    bool isHeldOnlyByWrapper = wrapper->held.use_count() == 1;
    if (isWrapperUsed || !isHeldOnlyByWrapper || !Extension::isByScript(*wrapper->held)) return nullptr;
    const auto& script = Extension::of(*wrapper->held).script;
    auto* instance = dynamic_cast<DY*>(script.get());
    return instance && instance->isUnused() ? script : nullptr;
}

void CompiledObject::forgetUnused() {
    std::erase_if(addedByScripts, [](const auto& object) { return object.expired(); });
    std::vector<std::shared_ptr<ScriptObject>> unused;  // released after the loop, because that changes `known`
    for (const auto& [address, entry] : known)
        if (auto instance = unusedInstance(entry.lock())) unused.push_back(instance);
    for (const auto& instance : unused) instance->release();
}

CompiledObject::~CompiledObject() {
    auto own = known.find(address_);
    bool isReplaced = own != known.end() && !own->second.expired();  // by the wrapper of a new object at this address
    if (own != known.end() && !isReplaced) known.erase(own);
}

UIBase3D* CompiledObject::part(const std::string& name) const {
    auto wrapped = object.lock();
    auto* view = dynamic_cast<View*>(wrapped.get());
    return view ? view->getComp(name) : nullptr;
}

UIBase3D* CompiledObject::child(const std::string& name) const {
    auto wrapped = object.lock();
    auto* node = dynamic_cast<Node3D*>(wrapped.get());
    return node ? dynamic_cast<UIBase3D*>(node->getChildByName(name)) : nullptr;
}

// Several things may have the same name. These come first, in this order: parts of the layout, members that scripts can
// read, and layout properties. Then come methods, properties that a script has set, static members of the class, and at
// last children: many windows have a button called "close", which must not hide their method.
ScriptValue CompiledObject::get(const std::string& name) {
    auto wrapped = object.lock();
    if (!wrapped) return {};
    if (UIBase3D* namedPart = part(name)) return scripted(*namedPart);
    if (const auto* member = ScriptOffers::find(*wrapped, name, ScriptOffers::Read)) return member->call(*wrapped, {});
    auto* node = dynamic_cast<Node3D*>(wrapped.get());
    const LayoutProperty* property = node ? findProperty(*node, name) : nullptr;
    if (property && property->get) return property->get(*node);
    return methodOrOwn(*wrapped, name);
}

// Continues get() with the names that aren't parts, readable members or properties.
ScriptValue CompiledObject::methodOrOwn(Owner& wrapped, const std::string& name) {
    const ScriptOffers::Member* method = ScriptOffers::find(wrapped, name);
    const ScriptOffers::Static* staticMember = staticMemberOf(wrapped, name);
    if (!method) {
        ScriptValue setByScript = Extension::of(wrapped).own.get(name);
        if (!setByScript.isUndefined()) return setByScript;
    }
    if (!method && !staticMember) {
        UIBase3D* namedChild = child(name);
        return namedChild ? scripted(*namedChild) : ScriptValue();
    }
    // A method of the class itself hides a static member. One that is inherited from a base class doesn't.
    bool isOwnMethod = method && *method->of == typeid(wrapped);
    if (isOwnMethod) staticMember = nullptr;
    if (staticMember && staticMember->isValue) return staticMember->call({});
    return functionOf(std::static_pointer_cast<CompiledObject>(shared_from_this()), name, method, staticMember);
}

// Calls the setter that the game offers for a member. Meanwhile the game doesn't call a setter of the same name in the
// script.
static void callSetter(const ScriptOffers::Member& setter, Owner& object, const std::string& name,
                       const ScriptValue& value) {
    Extension::Running running(Extension::of(object), name);
    setter.call(object, {value});
    bool isReadable = ScriptOffers::find(object, name, ScriptOffers::Read) != nullptr;
    if (!isReadable) Extension::of(object).own.set(name, value);  // scripts read what they have written
}

// Uses the first of these that exists: a setter that the game offers for the object, a static setter of its class, or a
// layout property. A name that is none of them becomes a property of its own, which only scripts use.
void CompiledObject::set(const std::string& name, const ScriptValue& value) {
    auto wrapped = object.lock();
    if (!wrapped) return;
    if (name == "__child") {  // the instance of a script's class that is derived from this object's class
        Extension::of(*wrapped).script = value.shared();
        return;
    }
    if (const auto* setter = ScriptOffers::find(*wrapped, name, ScriptOffers::Written))
        return callSetter(*setter, *wrapped, name, value);
    if (const auto* staticSetter = staticMemberOf(*wrapped, name + "=")) {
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
    const char* encoded = typeid(object).name();
    std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(encoded, nullptr, nullptr, nullptr), std::free);
    std::string name = readable ? readable.get() : encoded;  // with the namespace, as in "velm::Button"
    return name.substr(name.rfind(':') + 1);
}
