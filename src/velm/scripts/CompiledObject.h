#pragma once
#include "script/ScriptValue.h"

#include <set>

class UIBase3D;

// Wraps an object of the game, such as a component, so that scripts can use it.
struct CompiledObject : ScriptObject {
    // Returns the wrapper of an object. It is always the same one, so that scripts can compare objects.
    static std::shared_ptr<CompiledObject> of(const std::shared_ptr<Owner>& object);

    explicit CompiledObject(const std::shared_ptr<Owner>& object) : object(object), address_(object.get()) {
        constexpr size_t componentSize = 2000;  // bytes, roughly; the memory of scripts is limited
        addMemory(componentSize);
    }
    ~CompiledObject() override;
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::shared_ptr<Owner> handOver() override {
        auto given = object.lock();
        held.reset();
        return given;
    }
    std::shared_ptr<Owner> behind() override { return object.lock(); }
    void release() override { held.reset(); }

    // Frees objects that scripts have created and no longer use. A window that a script has shown is kept after it was
    // closed, because the script may show it again. The window and the script's instance hold each other, so they are
    // never freed by themselves: this function does it when nothing else refers to either of them.
    static void forgetUnused();
    // The components that scripts have added to others.
    static inline std::set<std::weak_ptr<Owner>, std::owner_less<>> addedByScripts;

    std::weak_ptr<Owner> object;
    std::string_view made;        // the name of the object's class, if a script has created the object
    std::shared_ptr<Owner> held;  // keeps an object alive that a script has created
    bool wasShown = false;        // the object was added to a parent

private:
    UIBase3D* part(const std::string& name) const;   // the part of a view with this `var` name in its layout, or null
    UIBase3D* child(const std::string& name) const;  // the child with this `name`, or null
    ScriptValue methodOrOwn(Owner& wrapped, const std::string& name);

    const Owner* const address_;  // identifies the object in the list of wrappers when it has been deleted
};
