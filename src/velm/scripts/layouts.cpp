#include "velm/scripts/layouts.h"

#include "script/Extension.h"
#include "script/Offer.h"
#include "velm/Button.h"
#include "velm/Dialog.h"
#include "velm/scripts/scripted.h"
#include "velm/ViewBuilder.h"

#include <pugixml.hpp>

namespace {

// Under no name it would stand in for every part.
template <auto enter> void registerAs(std::string name, ScriptValue type) {
    if (name.empty() || type.isNothing()) throw ScriptError("expected a name and a class");
    enter(name, type.text());
}
// Once for each view. A script that overrides createView() says before what the classes in the layout stand for.
View* createView(View& view, const std::string& path) {
    auto document = Layouts::of(layoutAt(path));
    if (!document || (view.numChildren() && !view.layout().empty())) return &view;
    ViewBuilder(document, layoutAt(path), {}).build(view);
    auto* window = dynamic_cast<Dialog*>(&view);
    auto* button = window ? dynamic_cast<Button*>(view.getChildByName("close")) : nullptr;
    if (button) button->clickHandler(window->then([window] { window->close("close"); }));
    return &view;
}
const OfferMember buildView("createView", createView);
const OfferMember loadUI("loadUI", [](View& view, std::string path) {
    Extension::goOn(view, "createView", {path});
    createView(view, path);
});
std::shared_ptr<Owner> getXMLView(std::string path) {
    std::string name = layoutAt(path);
    return Layouts::of(name) ? make<View>(name) : make<View>();
}
// Into a component, or into a new view. The parts become members of `owner` as well.
ScriptValue createComp(std::string path, UIBase3D* into, ScriptValue owner) {
    std::shared_ptr<Owner> made;
    auto* view = dynamic_cast<View*>(into);
    if (view) createView(*view, path);
    else {
        made = getXMLView(path);
        view = static_cast<View*>(made.get());
    }
    if (into && made) into->addChild(std::static_pointer_cast<View>(made));
    auto document = owner.object() ? Layouts::of(layoutAt(path)) : nullptr;
    for (const auto& var : document ? document->select_nodes("//@var") : pugi::xpath_node_set()) {
        std::string name = var.attribute().value();
        UIBase3D* part = view->getComp(name);
        ScriptValue member = part ? scripted(*part) : ScriptValue();
        bool isKnown = owner.get(name).object() == member.object();  // a view has its own parts
        if (part && !isKnown) owner.object()->set(name, member);
    }
    return into ? scripted(*into) : toScript(made);
}
// View.viewClassMap["game.ui.test.user_eqUI"] = "User_eq";
template <auto enter> struct ClassMap : ScriptObject {
    void set(const std::string& name, const ScriptValue& type) override { registerAs<enter>(name, type); }
    static ScriptValue make() { return std::make_shared<ClassMap>(); }
};
const OfferAs layoutClasses[] = {
    {"View.registerComponent", registerAs<&ViewBuilder::registerComponent>},
    {"View.registerViewRuntime", registerAs<&ViewBuilder::registerViewRuntime>},
    {"View.uiClassMap", Told{&ClassMap<&ViewBuilder::registerComponent>::make}},
    {"View.viewClassMap", Told{&ClassMap<&ViewBuilder::registerViewRuntime>::make}},
    {"View.getUIXML",  // for createView()
     [](std::string path) { return Layouts::of(layoutAt(path)) ? std::optional(path) : std::nullopt; }},
    {"View.getXMLView", getXMLView},
    {"View.createComp", createComp, nullptr, nullptr},
};

}  // namespace

std::string layoutAt(std::string_view path) {
    size_t begin = path.find('/') + 1;
    return std::string(path.substr(begin, path.rfind('.') - begin));
}
