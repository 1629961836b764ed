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
    std::string text;
    Layouts::Document parsed;
};
std::unordered_map<std::string, Source> sources;

const Class components[] = {
    classOf<Box>,       classOf<Button>,      classOf<CheckBox>,    classOf<Clip>,       classOf<ComboBox>,
    classOf<Container>, classOf<FontClip>,    classOf<FrameClip>,   classOf<HBox>,       classOf<HScrollBar>,
    classOf<HSlider>,   classOf<Image>,       classOf<Label>,       classOf<LinkButton>, classOf<List>,
    classOf<Panel>,     classOf<ProgressBar>, classOf<RadioButton>, classOf<RadioGroup>, classOf<ScrollBar>,
    classOf<Slider>,    classOf<Tab>,         classOf<TextArea>,    classOf<TextInput>,  classOf<Tree>,
    classOf<UILoader>,  classOf<VBox>,        classOf<View>,        classOf<ViewStack>,  classOf<VScrollBar>,
    classOf<VSlider>,
};

const bool areKnown = [] {  // to scripts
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

std::map<std::string, std::string, std::less<>> ownElements, ownRuntimes;

std::string_view lastName(std::string_view runtime) { return runtime.substr(runtime.rfind('.') + 1); }

// A patched document could place itself within itself.
// Of layouts, or of the elements of one: a damaged file mustn't end the game.
template <int deepest> struct Depth {
    static inline int now = 0;
    Depth() {
        if (++now > deepest) {
            --now;
            throw std::runtime_error("layouts stand within one another without end");
        }
    }
    ~Depth() { --now; }
};

}  // namespace

void Layouts::xmlMap(std::map<std::string, std::string> documents) {
    sources.clear();
    for (auto& [path, text] : documents) add(path, std::move(text));
}

void Layouts::add(const std::string& path, std::string text) { sources[path] = {std::move(text), nullptr}; }

Layouts::Document Layouts::of(const std::string& layout) {
    auto document = getUIXML("test/" + layout + ".xml");
    auto* other = document ? nullptr : LayoutInstead::find(layout);
    return other ? getUIXML("test/" + *other + ".xml") : document;
}

Layouts::Document Layouts::getUIXML(const std::string& path) {
    auto at = sources.find(path);
    if (at == sources.end()) return nullptr;
    Source& source = at->second;
    if (source.parsed) return source.parsed;
    struct Parsed {
        std::string text;  // the document's names and values stay where they stand in it
        pugi::xml_document document;
    };
    auto made = std::make_shared<Parsed>(std::move(source.text));
    auto result = made->document.load_buffer_inplace(made->text.data(), made->text.size());
    if (!result) {
        Log::warn(path + ": byte", result.offset, result.description());
        sources.erase(at);
        return nullptr;
    }
    return source.parsed = {made, &made->document};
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
    for (const pugi::xml_attribute& attribute : root.attributes())
        if (!view.set(attribute.name(), attribute.value()))
            view.rest_.emplace_back(attribute.name(), attribute.value());
    if (root.name() == className<View>()) view.applyRest();
}

void ViewBuilder::addChildren(const Element& element, UIBase3D& into, View* view) const {
    auto* render = dynamic_cast<IRender*>(&into);
    for (const Element& child : element.children()) {
        if (child.type() != pugi::node_element) continue;
        guarded("layout " + layout_, [&] {
            if (render && child.attribute("name").value() == std::string_view("render"))
                render->itemRender(cellMaker(child));
            else into.addChild(create(child, view));
        });
    }
}

std::shared_ptr<UIBase3D> ViewBuilder::create(const Element& element, View* view) const {
    Depth<200> depth;
    std::shared_ptr<UIBase3D> component = instance(element);
    addChildren(element, *component, view);
    apply(element, *component);
    if (auto var = element.attribute("var"); var && view) view->parts_.emplace_back(var.value(), component);
    component->initItems();
    return component;
}

// The names in a cell are those of the cell.
MakeCell ViewBuilder::cellMaker(const Element& element) const {
    return [builder = *this, element] {
        std::shared_ptr<UIBase3D> cell = builder.instance(element);
        builder.addChildren(element, *cell, dynamic_cast<View*>(cell.get()));
        builder.apply(element, *cell);
        cell->initItems();
        return cell;
    };
}

std::shared_ptr<UIBase3D> ViewBuilder::instance(const Element& element) const {
    std::string_view runtime = lastName(element.attribute("runtime").value());
    auto view = ownRuntimes.find(runtime);
    if (view != ownRuntimes.end()) return runtimeInstance(view->second);
    if (!runtime.empty()) return runtimeInstance(runtime);
    auto replaced = ownElements.find(std::string_view(element.name()));
    if (replaced != ownElements.end()) return runtimeInstance(replaced->second);
    if (element.name() == className<Label>() && element.attribute("textType").value() == std::string_view("input"))
        return make<TextInput>();
    if (const Class* known = find(components, element.name())) return own(hold(known->make()));
    Log::warn("layout " + layout_ + ": no component " + element.name());
    return make<View>();
}

// A document that came with a patch may name a layout for which this build has no class.
std::shared_ptr<UIBase3D> ViewBuilder::runtimeInstance(std::string_view name) const {
    if (const Class* known = find(own_, name)) return own(makeObject(*known));
    if (auto made = runScript(name)) return own(made);
    std::string layout(name.substr(name.starts_with('$'), name.size() - (name.ends_with("UI") ? 2 : 0)));
    if (Layouts::of(layout)) return make<View>(layout);
    Log::warn("layout " + layout_ + ": no class " + std::string(name));
    return make<View>();
}

// A size comes last, when the pictures that have one of their own are there, and then the distance from an edge.
void ViewBuilder::apply(const Element& element, UIBase3D& to) const {
    constexpr std::string_view ours[] = {"var", "runtime", "rotation"}, sizes[] = {"width", "height"},
                               edges[] = {"right", "bottom"};
    auto isOneOf = [](const auto& names, std::string_view name) { return std::ranges::count(names, name) > 0; };
    for (const pugi::xml_attribute& attribute : element.attributes()) {
        std::string_view name = attribute.name();
        if (!isOneOf(ours, name) && !isOneOf(sizes, name) && !isOneOf(edges, name))
            set(element, to, name, attribute.value());
    }
    for (std::string_view name : sizes)
        if (int size = toInt(toNumber(element.attribute(name.data()).value())))
            set(element, to, name, std::to_string(size));
    for (std::string_view name : edges)
        if (auto distance = element.attribute(name.data())) set(element, to, name, distance.value());
}

void ViewBuilder::set(const Element& element, UIBase3D& to, std::string_view name, std::string_view value) const {
    auto warn = [&](const std::string& what) { Log::warn("layout " + layout_ + ": " + element.name() + " " + what); };
    try {
        if (!to.set(name, value)) warn("has no " + std::string(name));
    } catch (const std::exception& error) { warn(std::string(name) + ": " + error.what()); }
}
