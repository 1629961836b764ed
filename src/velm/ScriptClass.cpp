#include "velm/ScriptClass.h"

#include "base/report.h"
#include "script/Extension.h"
#include "script/Script.h"
#include "velm/Dialog.h"
#include "velm/List.h"
#include "velm/UILabel.h"
#include "velm/ViewStack.h"

namespace {

// What a script does when something happens to a component.
struct Listener : Owner {
    explicit Listener(ScriptValue function) : function(std::move(function)) {}
    void run(ScriptArgs args) {
        guarded("script", [&] { function.object()->call({}, args); });
    }
    void tapped() { run({}); }
    void selected(int index) { run({index}); }
    void closed(const std::string& type) { run({type}); }
    void rendered(UIBase3D* row, int index) { run({scripted(*row), index}); }
    ScriptValue function;
};

struct CompiledObject : ScriptObject {
    explicit CompiledObject(std::shared_ptr<Owner> object) : object(object) {}
    ~CompiledObject() override;
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
    bool has(const std::string& name) override;
    std::shared_ptr<Owner> handOver() override {
        auto given = object.lock();
        held.reset();
        return given;
    }
    void release() override { held.reset(); }
    UIBase3D* part(const std::string& name) const;

    std::weak_ptr<Owner> object;
    std::string_view made;        // the name of its class, when a script has made it
    std::shared_ptr<Owner> held;  // what a script has made. The base of a script holds that in turn: until it is shown
};

auto& known = *new std::unordered_map<const Owner*, std::weak_ptr<CompiledObject>>;  // outlives the statics

std::shared_ptr<CompiledObject> wrap(const std::shared_ptr<Owner>& object) {
    auto& there = known[object.get()];
    auto wrapped = there.lock();
    if (!wrapped || wrapped->object.expired()) there = wrapped = std::make_shared<CompiledObject>(object);
    return wrapped;
}

template <class C, class... A>
Callback hear(Owner& part, const ScriptArgs& args, const char* event, void (C::*f)(A...)) {
    if (!args[0].object()) return {};
    auto listener = make<Listener>(args[0]);
    Extension::of(part).listeners[event] = listener;
    return listener->then(f);
}

// A member of all objects of one class.
struct Member {
    std::string_view name;
    bool (*fits)(const Owner& object);
    ScriptValue (*run)(Owner& object, const ScriptArgs& args);
};
template <class C, class F> Member of(std::string_view name, F) {
    return {name, [](const Owner& object) { return dynamic_cast<const C*>(&object) != nullptr; },
            [](Owner& object, const ScriptArgs& args) -> ScriptValue {
                if constexpr (std::is_void_v<std::invoke_result_t<F, C&, const ScriptArgs&>>)
                    return F{}(dynamic_cast<C&>(object), args), ScriptValue();
                else return F{}(dynamic_cast<C&>(object), args);
            }};
}

const Member readable[] = {
    of<UIBase3D>("x", [](UIBase3D& part, auto&) { return part.x(); }),
    of<UIBase3D>("y", [](UIBase3D& part, auto&) { return part.y(); }),
    of<UIBase3D>("width", [](UIBase3D& part, auto&) { return part.width(); }),
    of<UIBase3D>("height", [](UIBase3D& part, auto&) { return part.height(); }),
    of<UIBase3D>("alpha", [](UIBase3D& part, auto&) { return part.alpha(); }),
    of<UIBase3D>("visible", [](UIBase3D& part, auto&) { return part.visible(); }),
    of<UIBase3D>("selected", [](UIBase3D& part, auto&) { return part.selected(); }),
    of<UIBase3D>("disabled", [](UIBase3D& part, auto&) { return part.disabled(); }),
    of<UIBase3D>("name", [](UIBase3D& part, auto&) { return part.name; }),
    of<UIBase3D>("dataSource", [](UIBase3D& part, auto&) { return fromValue(part.dataSource()); }),
    of<UILabel>("text", [](UILabel& label, auto&) { return label.text(); }),
    of<List>("selectedIndex", [](List& list, auto&) { return list.selectedIndex(); }),
    of<List>("length", [](List& list, auto&) { return list.length(); }),
    of<ViewStack>("selectedIndex", [](ViewStack& pages, auto&) { return pages.selectedIndex(); }),
    of<Dialog>("index", [](Dialog& window, auto&) { return window.index; }),
    of<Dialog>("isPopup", [](Dialog& window, auto&) { return window.isPopup(); }),
};

const Member writable[] = {
    of<UIBase3D>("click",
                 [](UIBase3D& part, auto& args) { part.clickHandler(hear(part, args, "click", &Listener::tapped)); }),
    of<Dialog>("closeHandler",
               [](Dialog& window, auto& args) { window.closeHandler(hear(window, args, "close", &Listener::closed)); }),
    of<List>("selectHandler",
             [](List& list, auto& args) { list.selectHandler(hear(list, args, "select", &Listener::selected)); }),
    of<List>("renderHandler",
             [](List& list, auto& args) { list.renderHandler(hear(list, args, "render", &Listener::rendered)); }),
    of<List>("array",
             [](List& list, auto& args) {
                 Value records = toValue(args[0]);
                 list.array(std::vector<Value>(records.items().begin(), records.items().end()));
             }),
};

const Member methods[] = {
    of<Node3D>("addChild",
               [](Node3D& node, auto& args) {
                   auto* child = args.empty() ? nullptr : args[0].object();
                   auto added = std::dynamic_pointer_cast<Node3D>(child ? child->handOver() : nullptr);
                   if (!added) throw ScriptError("only what can be seen is a child");
                   node.addChild(added);
               }),
    of<Node3D>("removeSelf", [](Node3D& node, auto&) { node.removeSelf(); }),
    of<Dialog>("show", [](Dialog& window, auto&) { window.show(); }),
    of<Dialog>("popup", [](Dialog& window, auto&) { window.popup(); }),
    of<Dialog>("close", [](Dialog& window, auto& args) { window.close(args.empty() ? "" : args[0].text()); }),
    of<List>("refresh", [](List& list, auto&) { list.refresh(); }),
};

template <size_t n> const Member* find(const Member (&members)[n], const Owner& object, std::string_view name) {
    auto at = std::ranges::find_if(members, [&](const Member& m) { return m.name == name && m.fits(object); });
    return at == std::end(members) ? nullptr : at;
}

CompiledObject::~CompiledObject() {
    std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
}

UIBase3D* CompiledObject::part(const std::string& name) const {
    auto there = object.lock();
    auto* view = dynamic_cast<View*>(there.get());
    if (UIBase3D* named = view ? view->getComp(name) : nullptr) return named;
    auto* node = dynamic_cast<Node3D*>(there.get());
    return node ? dynamic_cast<UIBase3D*>(node->getChildByName(name)) : nullptr;
}

ScriptValue CompiledObject::get(const std::string& name) {
    auto there = object.lock();
    if (!there) return {};
    if (UIBase3D* named = part(name)) return scripted(*named);
    if (const Member* member = find(readable, *there, name)) return member->run(*there, {});
    const Member* method = find(methods, *there, name);
    if (!method) return {};
    return scriptFunction([self = std::static_pointer_cast<CompiledObject>(shared_from_this()), method](
                              const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto there = self->object.lock();
        if (!there) return {};
        auto& extension = Extension::of(*there);
        std::string name(method->name);
        if (std::ranges::count(extension.running, name)) return {};  // the script goes on from it just now
        Extension::Running running(extension, name);
        ScriptValue result = method->run(*there, args);
        auto* node = dynamic_cast<Node3D*>(there.get());
        if (extension.script && node && node->parent()) self->held.reset();
        return result;
    });
}

void CompiledObject::set(const std::string& name, const ScriptValue& value) {
    auto there = object.lock();
    if (!there) return;
    auto* part = dynamic_cast<UIBase3D*>(there.get());
    if (name == "__child") Extension::of(*there).script = value.shared();
    else if (const Member* member = find(writable, *there, name)) member->run(*there, {value});
    else if (!part || !part->set(name, value.text())) ScriptObject::set(name, value);
}

bool CompiledObject::has(const std::string& name) {
    auto there = object.lock();
    if (!there) return false;
    return name == "__child" || part(name) || find(readable, *there, name) || find(writable, *there, name) ||
           find(methods, *there, name);
}

// Behind "new", and as the base of a script's class. Only a View and a Dialog take something: the name of their layout.
struct CompiledClass : ScriptObject {
    explicit CompiledClass(const Class& known) : known(known) {}
    ScriptValue construct(ScriptArgs& args) override {
        bool isView = known.make == classOf<View>.make || known.make == classOf<Dialog>.make;
        auto made = hold(isView || !args.empty() ? ofLayout(args.empty() ? "" : args[0].text()) : known.make());
        auto wrapped = wrap(made);
        wrapped->held = made, wrapped->made = known.name;
        return wrapped;
    }
    Owner* ofLayout(const std::string& layout) const {
        if (known.make == classOf<View>.make) return layout.empty() ? new View : new View(layout);
        if (known.make == classOf<Dialog>.make) return layout.empty() ? new Dialog : new Dialog(layout);
        throw ScriptError(std::string(known.name) + " is made without arguments");
    }
    bool isInstance(const ScriptValue& value) override {
        auto* object = value.object();
        while (auto* script = dynamic_cast<DY*>(object)) object = script->base().get();
        auto* compiled = dynamic_cast<CompiledObject*>(object);
        auto there = compiled ? compiled->object.lock() : nullptr;
        if (known.make == classOf<View>.make) return dynamic_cast<View*>(there.get());
        if (known.make == classOf<Dialog>.make) return dynamic_cast<Dialog*>(there.get());
        return there && compiled->made == known.name;
    }
    std::string text() override { return std::string(known.name); }
    const Class known;
};

const bool isKnown = (enterClass(classOf<Dialog>), true);  // no layout names it
const bool isShown = (
    Script::compiled = [](const Class& known) -> std::shared_ptr<ScriptObject> {
        return std::make_shared<CompiledClass>(known);
    },
    true);

}  // namespace

ScriptValue scripted(Owner& object) { return wrap(object.shared_from_this()); }
