#include "script/Extension.h"

#include "base/lists.h"
#include "base/report.h"
#include "script/DY.h"

namespace {

struct Extended {
    std::weak_ptr<Owner> object;
    std::unique_ptr<Extension> extension = std::make_unique<Extension>();
};
auto& all = *new std::unordered_map<const Owner*, Extended>;  // outlives the statics

// Looks each frame whether an object has ended.
struct Sweeper : Owner {
    Sweeper() { doFrameLoop(1, &Sweeper::sweep); }
    void sweep();
};
std::shared_ptr<Sweeper> sweeper;

// What the script listens with holds it in turn.
void release(std::unique_ptr<Extension> extension) {
    if (extension->script) extension->script->release();
}

void Sweeper::sweep() {
    std::vector<std::unique_ptr<Extension>> ended;
    for (auto entry = all.begin(); entry != all.end();) {
        bool isOver = entry->second.object.expired();
        if (isOver) ended.push_back(std::move(entry->second.extension));
        entry = isOver ? all.erase(entry) : std::next(entry);
    }
    for (auto& extension : ended) release(std::move(extension));
    if (all.empty()) sweeper.reset();
}

}  // namespace

Extension& Extension::of(Owner& object) {
    Extended& known = all[&object];
    if (known.object.expired()) {  // an ended one may have stood at this address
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
    std::shared_ptr<ScriptObject> held = extension.script;
    auto* script = dynamic_cast<DY*>(held.get());
    if (!script || !script->defines(method) || has(extension.running, method)) return;
    Running running(extension, method);
    guarded("script", [&] { script->call(method, args); });
}
