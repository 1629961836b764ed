#pragma once
#include "base/Rows.h"
#include "velm/IRender.h"
#include "velm/View.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

// All layout documents by their paths, "test/NAME.xml". A document is parsed when it is used for the first time.
struct Layouts {
    using Document = std::shared_ptr<const pugi::xml_document>;

    // Replaces all documents by these, which are given as text.
    static void xmlMap(std::map<std::string, std::string> documents);
    static void add(const std::string& path, std::string text);
    // Null when there is no document with this path, or when it isn't valid XML.
    static Document getUIXML(const std::string& path);
    // The document "test/LAYOUT.xml", or else its replacement (see LayoutInstead). Null when there is neither.
    static Document of(const std::string& layout);
};

// Names a replacement for a layout that only some packages of the game contain. Without the layout "chibang" the
// document "peiyang" is used:
//   const LayoutInstead wings("chibang", "peiyang");
struct LayoutInstead : Rows<LayoutInstead, std::string, std::string> {
    using Rows::Rows;
};

// Creates the components that a layout document describes.
class ViewBuilder {
public:
    // `own` are the classes that the document refers to by its `runtime` attributes.
    ViewBuilder(Layouts::Document document, std::string layout, std::vector<Class> own);

    // Adds the components of the document to `view`, and sets the properties of its root element.
    void build(View& view);
    // Creates a component by the name of its class or of its layout (NAMEUI).
    std::shared_ptr<UIBase3D> runtimeInstance(std::string_view name) const;

    // Scripts replace classes with these: `component` is created for all elements of a name, and `view` wherever a
    // `runtime` attribute names `runtime`.
    static void registerComponent(const std::string& element, const std::string& component);
    static void registerViewRuntime(const std::string& runtime, const std::string& view);

private:
    using Element = pugi::xml_node;

    std::shared_ptr<UIBase3D> create(const Element& element, View* view) const;
    std::shared_ptr<UIBase3D> instance(const Element& element) const;
    void addChildren(const Element& element, UIBase3D& parent, View* view) const;
    void apply(const Element& element, UIBase3D& component) const;
    void set(const Element& element, UIBase3D& component, std::string_view name, std::string_view value) const;
    MakeCell cellMaker(const Element& element) const;

    Layouts::Document document_;
    std::string layout_;
    std::vector<Class> own_;
};
