// Lets scripts create objects of the game's component classes with "new", and derive classes from them.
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

// The properties that the arguments of a constructor set: new Label("text"). Classes that aren't listed take a "skin",
// if they have that property.
const std::map<std::string_view, std::vector<const char*>> constructorProperties = {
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
const std::vector<const char*>& propertiesFor(const Class& known, const Owner& made) {
    static const std::vector<const char*> skin{"skin"}, nothing;
    auto entry = constructorProperties.find(known.name);
    if (entry != constructorProperties.end()) return entry->second;
    auto* part = dynamic_cast<const UIBase3D*>(&made);
    bool hasSkin = part && findProperty(*part, "skin");
    return hasSkin ? skin : nothing;
}

// Whether the object is an instance of the class T that has this name.
template <class... T> bool isInstanceOf(const Owner& object, std::string_view name) {
    return ((name == className<T>() && dynamic_cast<const T*>(&object)) || ...);
}

// A class of the game as scripts use it: "new Button(...)", "value instanceof Button", and "class Shop extends View".
// The constructors of View and Dialog take the name of a layout. Each layout NAME is also a class of its own, NAMEUI.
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
    // Creates an object: new Label("text"). The script owns it until it is added to a parent.
    ScriptValue construct(ScriptArgs& args) override {
        CompiledObject::forgetUnused();
        bool isView = known.make == classOf<View>.make || known.make == classOf<Dialog>.make;
        std::shared_ptr<Owner> object = isView ? hold(makeView(args)) : makeCompiled(known);
        auto wrapper = CompiledObject::of(object);
        wrapper->held = object;
        wrapper->made = known.name;
        if (!isView) setProperties(*wrapper, propertiesFor(known, *object), args);
        return wrapper;
    }
    // Sets the arguments of a constructor as the properties with these names.
    void setProperties(CompiledObject& object, const std::vector<const char*>& names, const ScriptArgs& args) const {
        if (args.size() > names.size()) throw ScriptError(std::string(known.name) + " takes less than that");
        for (size_t i = 0; i < args.size(); ++i) object.set(names[i], args[i]);
    }
    // Creates a View or a Dialog from the layout of this class, or else from the one that the first argument names.
    Owner* makeView(const ScriptArgs& args) const {
        std::string name = layout;
        if (name.empty() && !args.empty()) name = args[0].text();
        if (known.make == classOf<View>.make) return name.empty() ? new View : new View(name);
        return name.empty() ? new Dialog : new Dialog(name);
    }
    // Whether the value is an object of this class, or of a class that is derived from it.
    bool isInstance(const ScriptValue& value) override {
        auto* object = value.object();
        while (auto* byScript = dynamic_cast<DY*>(object)) object = byScript->base().get();  // up to the game's class
        auto* compiled = dynamic_cast<CompiledObject*>(object);
        auto component = compiled ? compiled->object.lock() : nullptr;
        if (!component) return false;
        if (compiled->made == known.name) return true;
        return isInstanceOf<UIBase3D, View, Dialog, Box, HBox, VBox, Image, UILabel, Label, UIButton, Button, CheckBox,
                            RadioButton, UIClip, Clip, List, Panel, Group, Tab, RadioGroup, ComboBox, TextInput,
                            ProgressBar, ViewStack>(*component, known.name);
    }
    std::string text() override { return layout.empty() ? std::string(known.name) : layout + "UI"; }
    const Class known;
    const std::string layout;
};

// Makes classes known to scripts that aren't elements of layout documents. ViewBuilder does it for the others.
const bool isKnown = [] {
    enterClass(classOf<Dialog>);
    enterClass(classOf<Group>);
    enterClass(classOf<UIBase3D>);
    enterClass(classOf<TextField>);
    return true;
}();
// Tells the script engine how it finds a class of the game.
const bool isShown = [] {
    Script::compiled = CompiledClass::find;
    return true;
}();

}  // namespace
