#include "velm/ViewBuilder.h"

#include "base/Log.h"
#include "base/number.h"
#include "base/report.h"
#include "velm/CheckBox.h"
#include "velm/Clip.h"
#include "velm/ComboBox.h"
#include "velm/Container.h"
#include "velm/FontClip.h"
#include "velm/FrameClip.h"
#include "velm/HBox.h"
#include "velm/HScrollBar.h"
#include "velm/HSlider.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/LinkButton.h"
#include "velm/List.h"
#include "velm/Panel.h"
#include "velm/ProgressBar.h"
#include "velm/RadioButton.h"
#include "velm/RadioGroup.h"
#include "velm/Tab.h"
#include "velm/TextArea.h"
#include "velm/Tree.h"
#include "velm/UILoader.h"
#include "velm/VBox.h"
#include "velm/ViewStack.h"
#include "velm/VScrollBar.h"
#include "velm/VSlider.h"

#include <pugixml.hpp>

namespace {

struct Source {
    std::string text;          // empty once the document is parsed
    Layouts::Document parsed;  // null until the document is used
};
std::unordered_map<std::string, Source> sources;

// The classes that elements of layout documents can name.
const Class components[] = {
    classOf<Box>,       classOf<Button>,      classOf<CheckBox>,    classOf<Clip>,       classOf<ComboBox>,
    classOf<Container>, classOf<FontClip>,    classOf<FrameClip>,   classOf<HBox>,       classOf<HScrollBar>,
    classOf<HSlider>,   classOf<Image>,       classOf<Label>,       classOf<LinkButton>, classOf<List>,
    classOf<Panel>,     classOf<ProgressBar>, classOf<RadioButton>, classOf<RadioGroup>, classOf<ScrollBar>,
    classOf<Slider>,    classOf<Tab>,         classOf<TextArea>,    classOf<TextInput>,  classOf<Tree>,
    classOf<UILoader>,  classOf<VBox>,        classOf<View>,        classOf<ViewStack>,  classOf<VScrollBar>,
    classOf<VSlider>,
};

// Makes the components known to scripts by their class names, when the game starts.
const bool areKnown = [] {
    std::ranges::for_each(components, enterClass);
    return true;
}();

std::shared_ptr<UIBase3D> own(const std::shared_ptr<Owner>& made) {
    auto component = std::dynamic_pointer_cast<UIBase3D>(made);
    return component ? component : throw std::runtime_error("the class is no component");
}

const Class* find(std::span<const Class> classes, std::string_view name) {
    auto at = std::ranges::find(classes, name, &Class::name);
    return at == classes.end() ? nullptr : &*at;
}

// The classes that scripts have set with registerComponent() and registerViewRuntime().
std::map<std::string, std::string, std::less<>> ownElements, ownRuntimes;

// "game.ui.test.user_eqUI" becomes "user_eqUI".
std::string_view lastName(std::string_view runtime) { return runtime.substr(runtime.rfind('.') + 1); }

// The layout that a class name stands for: "youjianUI" and "$youjian" both mean "youjian".
std::string layoutNamed(std::string_view className) {
    if (className.starts_with('$')) return std::string(className.substr(1));
    if (className.ends_with("UI")) className.remove_suffix(2);
    return std::string(className);
}

// Returns null when the text isn't valid XML.
Layouts::Document parse(const std::string& path, std::string text) {
    struct Parsed {
        std::string text;  // the document points into it, so both have to live equally long
        pugi::xml_document document;
    };
    auto parsed = std::make_shared<Parsed>(std::move(text));
    auto result = parsed->document.load_buffer_inplace(parsed->text.data(), parsed->text.size());
    if (result) return {parsed, &parsed->document};
    Log::warn(path + ": byte", result.offset, result.description());
    return nullptr;
}

// Limits how deep layouts or elements are nested: an instance lives while one is built, and one too many throws. A
// damaged document that contains itself would otherwise fill the stack and crash the game.
template <int deepest> struct Depth {
    static inline int current = 0;
    Depth() {
        if (current == deepest) throw std::runtime_error("layouts stand within one another without end");
        ++current;
    }
    ~Depth() { --current; }
};

}  // namespace

void Layouts::xmlMap(std::map<std::string, std::string> documents) {
    sources.clear();
    for (auto& [path, text] : documents) add(path, std::move(text));
}

void Layouts::add(const std::string& path, std::string text) { sources[path] = {std::move(text), nullptr}; }

Layouts::Document Layouts::of(const std::string& layout) {
    if (auto document = getUIXML("test/" + layout + ".xml")) return document;
    const std::string* replacement = LayoutInstead::find(layout);
    return replacement ? getUIXML("test/" + *replacement + ".xml") : nullptr;
}

Layouts::Document Layouts::getUIXML(const std::string& path) {
    auto entry = sources.find(path);
    if (entry == sources.end()) return nullptr;
    Source& source = entry->second;
    if (!source.parsed) source.parsed = parse(path, std::move(source.text));
    Document document = source.parsed;
    if (!document) sources.erase(entry);  // an invalid one is reported only once
    return document;
}

ViewBuilder::ViewBuilder(Layouts::Document document, std::string layout, std::vector<Class> own)
    : document_(std::move(document)), layout_(std::move(layout)), own_(std::move(own)) {}

void ViewBuilder::registerComponent(const std::string& element, const std::string& component) {
    ownElements.insert_or_assign(element, component);
}

void ViewBuilder::registerViewRuntime(const std::string& runtime, const std::string& view) {
    ownRuntimes.insert_or_assign(std::string(lastName(runtime)), view);
}

void ViewBuilder::build(View& view) {
    Depth<30> depth;
    if (view.layout_.empty()) view.layout_ = layout_;
    Element root = document_->document_element();
    addChildren(root, view, &view);
    for (const pugi::xml_attribute& attribute : root.attributes()) {
        bool isSet = view.set(attribute.name(), attribute.value());
        if (!isSet) view.rest_.emplace_back(attribute.name(), attribute.value());
    }
    // The root is a plain view, so no derived class will apply the remaining attributes.
    if (root.name() == className<View>()) view.applyRest();
}

// In a list the child element named "render" describes its rows, and isn't added as a child. An element that fails is
// reported and left out.
void ViewBuilder::addChildren(const Element& element, UIBase3D& parent, View* view) const {
    auto* list = dynamic_cast<IRender*>(&parent);
    for (const Element& child : element.children()) {
        if (child.type() != pugi::node_element) continue;
        bool isRow = list && child.attribute("name").value() == std::string_view("render");
        guarded("layout " + layout_, [&] {
            if (isRow) list->itemRender(cellMaker(child));
            else parent.addChild(create(child, view));
        });
    }
}

std::shared_ptr<UIBase3D> ViewBuilder::create(const Element& element, View* view) const {
    Depth<200> depth;
    std::shared_ptr<UIBase3D> component = instance(element);
    addChildren(element, *component, view);
    apply(element, *component);
    auto var = element.attribute("var");
    if (var && view) view->parts_.emplace_back(var.value(), component);
    component->initItems();
    return component;
}

// The returned function creates a row of a list. Parts with a `var` become parts of the row, and not of the view that
// contains the list.
MakeCell ViewBuilder::cellMaker(const Element& element) const {
    return [builder = *this, element] {
        std::shared_ptr<UIBase3D> cell = builder.instance(element);
        builder.addChildren(element, *cell, dynamic_cast<View*>(cell.get()));
        builder.apply(element, *cell);
        cell->initItems();
        return cell;
    };
}

// Creates the component for an element, without its children and properties. In this order count: the class that a
// script has set for the `runtime` attribute, the attribute itself, the class that a script has set for the element's
// name, and the name itself.
std::shared_ptr<UIBase3D> ViewBuilder::instance(const Element& element) const {
    std::string_view runtime = lastName(element.attribute("runtime").value());
    auto runtimeByScript = ownRuntimes.find(runtime);
    if (runtimeByScript != ownRuntimes.end()) return runtimeInstance(runtimeByScript->second);
    if (!runtime.empty()) return runtimeInstance(runtime);

    std::string_view name = element.name(), textType = element.attribute("textType").value();
    auto elementByScript = ownElements.find(name);
    if (elementByScript != ownElements.end()) return runtimeInstance(elementByScript->second);
    bool isInputField = name == className<Label>() && textType == "input";
    if (isInputField) return make<TextInput>();
    if (const Class* known = find(components, name)) return own(hold(known->make()));
    Log::warn("layout " + layout_ + ": no component " + element.name());
    return make<View>();
}

// Looks for a class of the game, then for a class of a script, then for a layout. A document that came with a patch may
// name a layout for which this build has no class: that one becomes a plain View.
std::shared_ptr<UIBase3D> ViewBuilder::runtimeInstance(std::string_view name) const {
    if (const Class* known = find(own_, name)) return own(makeObject(*known));
    if (auto object = runScript(name)) return own(object);
    std::string layout = layoutNamed(name);
    if (Layouts::of(layout)) return make<View>(layout);
    Log::warn("layout " + layout_ + ": no class " + std::string(name));
    return make<View>();
}

// Sets the element's attributes as properties of the component. The size comes after the skin: some components are
// scaled to it, for which the size of their picture must be known. The distance from the right and lower edge comes
// last, because it depends on the size.
void ViewBuilder::apply(const Element& element, UIBase3D& component) const {
    constexpr std::string_view sizes[] = {"width", "height"}, edges[] = {"right", "bottom"};
    constexpr std::string_view notProperties[] = {"var", "runtime", "rotation"};
    auto isOneOf = [](const auto& names, std::string_view name) { return std::ranges::count(names, name) > 0; };
    for (const pugi::xml_attribute& attribute : element.attributes()) {
        std::string_view name = attribute.name();
        bool comesLater = isOneOf(sizes, name) || isOneOf(edges, name), isProperty = !isOneOf(notProperties, name);
        if (isProperty && !comesLater) set(element, component, name, attribute.value());
    }
    for (std::string_view name : sizes) {
        int size = toInt(toNumber(element.attribute(name.data()).value()));
        if (size != 0) set(element, component, name, std::to_string(size));
    }
    for (std::string_view name : edges) {
        auto distance = element.attribute(name.data());
        if (distance) set(element, component, name, distance.value());
    }
}

// Sets one property. An unknown name or an invalid value is only logged, so that the rest of the window still appears.
void ViewBuilder::set(const Element& element, UIBase3D& component, std::string_view name,
                      std::string_view value) const {
    auto warn = [&](const std::string& what) { Log::warn("layout " + layout_ + ": " + element.name() + " " + what); };
    try {
        if (!component.set(name, value)) warn("has no " + std::string(name));
    } catch (const std::exception& error) { warn(std::string(name) + ": " + error.what()); }
}
