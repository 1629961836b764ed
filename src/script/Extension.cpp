#include "script/Extension.h"

#include "base/lists.h"
#include "base/report.h"
#include "script/DY.h"

namespace {

// An object with its extension.
struct Extended {
    std::weak_ptr<Owner> object;
    std::unique_ptr<Extension> extension = std::make_unique<Extension>();
};
// All extended objects by their addresses. The map is never deleted, because static objects use it in their
// destructors.
auto& all = *new std::unordered_map<const Owner*, Extended>;

// Deletes the extensions of objects that have ended. It checks all of them in each frame.
struct Sweeper : Owner {
    Sweeper() { doFrameLoop(1, &Sweeper::sweep); }
    void sweep();
};
std::shared_ptr<Sweeper> sweeper;

// Deletes an extension. The script must release its references first, because it and its listeners refer to each other
// and would otherwise never be freed.
void release(std::unique_ptr<Extension> extension) {
    if (extension->script) extension->script->release();
}

void Sweeper::sweep() {
    std::vector<std::unique_ptr<Extension>> ended;
    for (auto entry = all.begin(); entry != all.end();) {
        if (entry->second.object.expired()) {
            ended.push_back(std::move(entry->second.extension));
            entry = all.erase(entry);
        } else {
            ++entry;
        }
    }
    for (auto& extension : ended) release(std::move(extension));
    if (all.empty()) sweeper.reset();
}

}  // namespace

Extension& Extension::of(Owner& object) {
    Extended& known = all[&object];
    if (known.object.expired()) {  // the entry is new, or belongs to an ended object that had the same address
        known.object = object.weak_from_this();
        release(std::exchange(known.extension, std::make_unique<Extension>()));
    }
    if (!sweeper) sweeper = make<Sweeper>();
    return *known.extension;
}

void Extension::clear() {
    auto ended = std::exchange(all, {});
    for (auto& [object, extended] : ended) release(std::move(extended.extension));
    sweeper.reset();
}

Extension* Extension::known(const Owner& object) {
    auto known = all.find(&object);
    return known == all.end() || known->second.object.expired() ? nullptr : known->second.extension.get();
}

bool Extension::isByScript(const Owner& object) {
    const Extension* extension = known(object);
    return extension && extension->script;
}

void Extension::goOn(const Owner& object, const std::string& method, const ScriptArgs& args) {
    if (!isByScript(object)) return;
    Extension& extension = *known(object);
    std::shared_ptr<ScriptObject> keptAlive = extension.script;  // the method may end the object and its extension
    auto* script = dynamic_cast<DY*>(keptAlive.get());
    if (!script || !script->defines(method) || has(extension.running, method)) return;
    Running running(extension, method);
    guarded("script", [&] { script->call(method, args); });
}
