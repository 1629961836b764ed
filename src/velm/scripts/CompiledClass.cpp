// What scripts make of the game's classes, and go on from.
#include "engine/text/TextField.h"
#include "script/names.h"
#include "script/Script.h"
#include "script/session.h"
#include "velm/CheckBox.h"
#include "velm/Clip.h"
#include "velm/ComboBox.h"
#include "velm/Dialog.h"
#include "velm/HBox.h"
#include "velm/Label.h"
#include "velm/List.h"
#include "velm/Panel.h"
#include "velm/ProgressBar.h"
#include "velm/Properties.h"
#include "velm/RadioButton.h"
#include "velm/RadioGroup.h"
#include "velm/scripts/CompiledObject.h"
#include "velm/Tab.h"
#include "velm/TextInput.h"
#include "velm/VBox.h"
#include "velm/ViewBuilder.h"
#include "velm/ViewStack.h"

#include <pugixml.hpp>

namespace {

// What components take behind "new". Others take their skin, if they have one.
const std::map<std::string_view, std::vector<const char*>> taken = {
    {"Clip", {"skin", "clipX", "clipY"}},
    {"Label", {"text"}},
    {"TextField", {"text", "font", "fontSize", "color"}},
    {"TextLine", {"text"}},
    {"TextInput", {"text"}},
    {"TextArea", {"text"}},
    {"LinkButton", {"label"}},
    {"Button", {"skin", "label"}},
    {"CheckBox", {"skin", "label"}},
    {"RadioButton", {"skin", "label"}},
    {"Group", {"labels", "skin"}},
    {"Tab", {"labels", "skin"}},
    {"RadioGroup", {"labels", "skin"}},
    {"ComboBox", {"skin", "labels"}},
};
const std::vector<const char*>& takenBy(const Class& known, const Owner& made) {
    static const std::vector<const char*> skin{"skin"}, nothing;
    auto names = taken.find(known.name);
    if (names != taken.end()) return names->second;
    auto* part = dynamic_cast<const UIBase3D*>(&made);
    return part && findProperty(*part, "skin") ? skin : nothing;
}

// Also of parts that a layout has made.
template <class... T> bool isOne(const Owner& object, std::string_view name) {
    return ((name == className<T>() && dynamic_cast<const T*>(&object)) || ...);
}

// Behind "new", and as the base of a script's class. A View and a Dialog take the name of their layout; a class of its
// own has each layout as well, NAMEUI.
struct CompiledClass : ScriptObject {
    explicit CompiledClass(const Class& known, std::string layout = {}) : known(known), layout(std::move(layout)) {}
    static std::shared_ptr<ScriptObject> find(const std::string& name) {
        if (const Class* known = findClass(name)) return std::make_shared<CompiledClass>(*known);
        std::string layout = name.ends_with("UI") ? name.substr(0, name.size() - 2) : "";
        auto document = Layouts::of(layout);
        if (!document) return nullptr;
        bool isWindow = document->document_element().name() == className<Dialog>();
        return std::make_shared<CompiledClass>(isWindow ? classOf<Dialog> : classOf<View>, layout);
    }
    ScriptValue get(const std::string& key) override {
        return Script::askedForOne(key, [name = known.name] { return toScript(session().getInstanceScript(name)); });
    }
    ScriptValue construct(ScriptArgs& args) override {
        CompiledObject::forgetUnused();
        bool isView = known.make == classOf<View>.make || known.make == classOf<Dialog>.make;
        auto made =
            isView ? hold(ofLayout(layout.empty() && !args.empty() ? args[0].text() : layout)) : makeCompiled(known);
        auto wrapped = CompiledObject::of(made);
        wrapped->held = made;
        wrapped->made = known.name;
        if (isView) return wrapped;
        const auto& names = takenBy(known, *made);
        if (args.size() > names.size()) throw ScriptError(std::string(known.name) + " takes less than that");
        for (size_t i = 0; i < args.size(); ++i) wrapped->set(names[i], args[i]);
        return wrapped;
    }
    Owner* ofLayout(const std::string& layout) const {
        if (known.make == classOf<View>.make) return layout.empty() ? new View : new View(layout);
        return layout.empty() ? new Dialog : new Dialog(layout);
    }
    bool isInstance(const ScriptValue& value) override {
        auto* object = value.object();
        while (auto* script = dynamic_cast<DY*>(object)) object = script->base().get();
        auto* compiled = dynamic_cast<CompiledObject*>(object);
        auto there = compiled ? compiled->object.lock() : nullptr;
        return there && (compiled->made == known.name ||
                         isOne<UIBase3D, View, Dialog, Box, HBox, VBox, Image, UILabel, Label, UIButton, Button,
                               CheckBox, RadioButton, UIClip, Clip, List, Panel, Group, Tab, RadioGroup, ComboBox,
                               TextInput, ProgressBar, ViewStack>(*there, known.name));
    }
    std::string text() override { return layout.empty() ? std::string(known.name) : layout + "UI"; }
    const Class known;
    const std::string layout;
};

const bool isKnown = [] {  // no layout names them
    enterClass(classOf<Dialog>);
    enterClass(classOf<Group>);
    enterClass(classOf<UIBase3D>);
    enterClass(classOf<TextField>);
    return true;
}();
const bool isShown = [] {
    Script::compiled = CompiledClass::find;
    return true;
}();

}  // namespace
