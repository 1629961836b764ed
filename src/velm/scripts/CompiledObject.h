#pragma once
#include "script/ScriptValue.h"

#include <set>

class UIBase3D;

// An object of the game as scripts have it.
struct CompiledObject : ScriptObject {
    // The same one each time.
    static std::shared_ptr<CompiledObject> of(const std::shared_ptr<Owner>& object);

    explicit CompiledObject(const std::shared_ptr<Owner>& object) : object(object), address_(object.get()) {
        constexpr size_t component = 2000;
        addMemory(component);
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

    // What a script has made and shown it may show again. The script and its object hold each other: both go when
    // nobody else has either of them.
    static void forgetUnused();
    static inline std::set<std::weak_ptr<Owner>, std::owner_less<>> addedByScripts;  // to what is shown

    std::weak_ptr<Owner> object;
    std::string_view made;        // the name of its class, when a script has made it
    std::shared_ptr<Owner> held;  // what a script has made
    bool wasShown = false;

private:
    UIBase3D* part(const std::string& name) const;   // that a layout gives this variable
    UIBase3D* child(const std::string& name) const;  // behind all members: many a window has a button called "close"

    const Owner* const address_;  // also when it is gone
};
