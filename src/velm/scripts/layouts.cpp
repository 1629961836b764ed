#include "velm/scripts/layouts.h"

#include "script/Extension.h"
#include "script/Offer.h"
#include "velm/Button.h"
#include "velm/Dialog.h"
#include "velm/scripts/scripted.h"
#include "velm/ViewBuilder.h"

#include <pugixml.hpp>

namespace {

// Replaces the class for an element or a `runtime` attribute. An empty name would match all elements without a
// `runtime`.
template <auto enter> void registerAs(std::string name, ScriptValue type) {
    if (name.empty() || type.isNothing()) throw ScriptError("expected a name and a class");
    enter(name, type.text());
}
// Builds a layout into the view, unless the view was built already. Scripts override createView() to register classes
// for the layout before they call this one.
View* createView(View& view, const std::string& path) {
    auto document = Layouts::of(layoutAt(path));
    bool isBuilt = view.numChildren() && !view.layout().empty();
    if (!document || isBuilt) return &view;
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
// Makes the parts of a view, which was built from the layout at `path`, members of the script object `owner`.
void setParts(const View& view, const std::string& path, const ScriptValue& owner) {
    auto document = owner.object() ? Layouts::of(layoutAt(path)) : nullptr;
    if (!document) return;
    for (const auto& var : document->select_nodes("//@var")) {
        std::string name = var.attribute().value();
        UIBase3D* part = view.getComp(name);
        if (!part) continue;
        ScriptValue member = scripted(*part);
        bool isMember = owner.get(name).object() == member.object();  // as it is if the owner is the view itself
        if (!isMember) owner.object()->set(name, member);
    }
}
// Builds a layout into `parent` if that is a View, or else into a new view, which is added to `parent`. Without a
// parent it returns the new view.
ScriptValue createComp(std::string path, UIBase3D* parent, ScriptValue owner) {
    if (auto* view = dynamic_cast<View*>(parent)) {
        createView(*view, path);
        setParts(*view, path, owner);
        return scripted(*parent);
    }
    std::shared_ptr<Owner> newView = getXMLView(path);
    auto view = std::static_pointer_cast<View>(newView);
    if (parent) parent->addChild(view);
    setParts(*view, path, owner);
    return parent ? scripted(*parent) : toScript(newView);
}
// An object of which each new field replaces a class: View.viewClassMap["game.ui.test.user_eqUI"] = "User_eq".
template <auto enter> struct ClassMap : ScriptObject {
    void set(const std::string& name, const ScriptValue& type) override { registerAs<enter>(name, type); }
    static ScriptValue make() { return std::make_shared<ClassMap>(); }
};
const OfferAs layoutClasses[] = {
    {"View.registerComponent", registerAs<&ViewBuilder::registerComponent>},
    {"View.registerViewRuntime", registerAs<&ViewBuilder::registerViewRuntime>},
    {"View.uiClassMap", Told{&ClassMap<&ViewBuilder::registerComponent>::make}},
    {"View.viewClassMap", Told{&ClassMap<&ViewBuilder::registerViewRuntime>::make}},
    {"View.getUIXML",  // returns the path, which createView() takes, or null if there is no such document
     [](std::string path) { return Layouts::of(layoutAt(path)) ? std::optional(path) : std::nullopt; }},
    {"View.getXMLView", getXMLView},
    {"View.createComp", createComp, nullptr, nullptr},
};

}  // namespace

std::string layoutAt(std::string_view path) {
    size_t begin = path.find('/') + 1;
    return std::string(path.substr(begin, path.rfind('.') - begin));
}
