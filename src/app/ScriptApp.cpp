#include "app/ScriptApp.h"

#include "base/files.h"
#include "base/report.h"
#include "config/AIRUtils.h"
#include "platform/Folders.h"
#include "script/registry.h"
#include "script/Script.h"
#include "velm/Dialog.h"
#include "velm/UILabel.h"
#include "velm/ViewBuilder.h"

namespace {

// What a tap runs; it ends with the script.
struct Tap : Owner {
    explicit Tap(ScriptValue function) : function(std::move(function)) {}
    void run() {
        ScriptArgs none;
        guarded("script", [&] { function.object()->call({}, none); });
    }
    ScriptValue function;
};

// A part of a window: it takes the properties that layout documents know, and what a tap does.
struct PartObject : ScriptObject {
    explicit PartObject(UIBase3D& part) : part(part) {}
    ScriptValue get(const std::string& name) override {
        auto* label = dynamic_cast<UILabel*>(&part);
        if (name == "text" && label) return label->text();
        if (name == "x") return part.x();
        if (name == "y") return part.y();
        if (name == "selected") return part.selected();
        return {};
    }
    void set(const std::string& name, const ScriptValue& value) override {
        if (name == "click" && value.object()) {
            tap = make<Tap>(value);
            part.clickHandler(tap->then(&Tap::run));
        } else if (!part.set(name, value.text())) {
            ScriptObject::set(name, value);
        }
    }
    void release() override { tap.reset(); }
    UIBase3D& part;
    std::shared_ptr<Tap> tap;
};

// Owns the script that extends it, so that both end together.
struct ScriptWindow : Dialog {
    explicit ScriptWindow(const std::string& layout) : Dialog(layout) {}
    ~ScriptWindow() override {
        if (script) script->release();  // what it listens with holds it in turn
    }
    std::shared_ptr<ScriptObject> script;
};

// The base of a script's window. Until it is shown, the script holds it.
struct WindowObject : ScriptObject {
    explicit WindowObject(const std::string& layout) : held(make<ScriptWindow>(layout)), window(held) {}
    ScriptValue get(const std::string& name) override {
        auto shown = window.lock();
        if (!shown) return {};
        if (name == "show")
            return scriptFunction([this](const ScriptValue&, ScriptArgs&) { return show(), ScriptValue(); });
        if (name == "close")
            return scriptFunction([this](const ScriptValue&, ScriptArgs&) { return close(), ScriptValue(); });
        auto& part = parts[name];
        if (UIBase3D* found = shown->getComp(name); found && !part) part = std::make_shared<PartObject>(*found);
        return part ? ScriptValue(part) : ScriptValue();
    }
    bool has(const std::string& name) override {
        auto shown = window.lock();
        return name == "__child" || name == "show" || name == "close" || (shown && shown->getComp(name));
    }
    void set(const std::string& name, const ScriptValue& value) override {
        if (auto shown = window.lock(); shown && name == "__child") shown->script = value.shared();
        else ScriptObject::set(name, value);
    }
    std::shared_ptr<Owner> handOver() override { return std::move(held); }
    void release() override { held.reset(), parts.clear(); }

    void show() {
        if (auto shown = window.lock()) shown->show(), held.reset();
    }
    void close() {
        if (auto shown = window.lock()) shown->close();
    }

    std::shared_ptr<ScriptWindow> held;
    std::weak_ptr<ScriptWindow> window;
    std::map<std::string, std::shared_ptr<ScriptObject>> parts;
};

struct WindowClass : ScriptObject {
    ScriptValue construct(ScriptArgs& args) override {
        if (args.empty()) throw ScriptError("a window is made from its layout: super(\"name\")");
        return std::make_shared<WindowObject>(args[0].text());
    }
};

template <class F> void eachFile(const std::string& folder, std::string_view ending, F take) {
    for (const std::string& name : listFolder(folder))
        if (name.ends_with(ending))
            take(name.substr(0, name.size() - ending.size()), AIRUtils::readString(folder + "/" + name));
}

ScriptValue keysOf(const ScriptValue&, ScriptArgs& args) {
    auto keys = std::make_shared<ScriptList>();
    if (!args.empty() && args[0].object())
        for (const std::string& key : args[0].object()->keys()) keys->items.emplace_back(key);
    return keys;
}

// A new object of another script's class.
ScriptValue newObject(const ScriptValue&, ScriptArgs& args) {
    if (args.empty() || !Script::hasScript(args[0].text())) return nullptr;
    return Script::New(args[0].text(), {args.begin() + 1, args.end()});
}

void addFunctions() {
    Script::addAPI("getObjectKeys", scriptFunction(keysOf));
    Script::addAPI("runScript", scriptFunction(newObject));
    constexpr std::pair<const char*, bool> all[] = {
        {"CONFIG::mobile", true}, {"CONFIG::debug", false}, {"CONFIG::browser", false}, {"CONFIG::tamsel", true}};
    for (auto [name, on] : all) Script::addAPI(name, on);
}

}  // namespace

void ScriptApp::start() {
    Script::init();
    addFunctions();
    Script::define("Dialog", std::make_shared<WindowClass>());
    std::string folder = Folders::package + "/assets/script";
    eachFile(folder, ".as", [](const std::string& name, std::string text) { Script::scripts[name] = std::move(text); });
    eachFile(folder + "/xml", ".xml",
             [](const std::string& name, std::string text) { Layouts::add("test/" + name + ".xml", std::move(text)); });
    guarded("ScriptMain", [] { runScript("ScriptMain"); });
}
