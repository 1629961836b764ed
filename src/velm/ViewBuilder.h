#pragma once
#include "base/Rows.h"
#include "velm/IRender.h"
#include "velm/View.h"

namespace pugi {
class xml_document;
class xml_node;
}  // namespace pugi

// The layout documents by path, "test/NAME.xml". Each is parsed when the first screen needs it.
struct Layouts {
    using Document = std::shared_ptr<const pugi::xml_document>;

    // Replaces them all.
    static void xmlMap(std::map<std::string, std::string> documents);
    static void add(const std::string& path, std::string text);
    // Nothing when there is none, or when it can't be read.
    static Document getUIXML(const std::string& path);
    // That of a view, or what stands for it.
    static Document of(const std::string& layout);
};

// A document that a package may bring. Until then another one stands for it:
//   const LayoutInstead wings("chibang", "peiyang");
struct LayoutInstead : Rows<LayoutInstead, std::string, std::string> {
    using Rows::Rows;
};

// Makes components from the elements of one document.
class ViewBuilder {
public:
    ViewBuilder(Layouts::Document document, std::string layout, std::vector<Class> own);

    void build(View& view);
    // By the name of its class, or of its layout: NAMEUI.
    std::shared_ptr<UIBase3D> runtimeInstance(std::string_view name) const;

    // For scripts: which class elements of this name become from now on, and which one this `runtime` stands for.
    static void registerComponent(const std::string& element, const std::string& component);
    static void registerViewRuntime(const std::string& runtime, const std::string& view);

private:
    using Element = pugi::xml_node;

    std::shared_ptr<UIBase3D> create(const Element& element, View* view) const;
    std::shared_ptr<UIBase3D> instance(const Element& element) const;
    void addChildren(const Element& element, UIBase3D& into, View* view) const;
    void apply(const Element& element, UIBase3D& to) const;
    void set(const Element& element, UIBase3D& to, std::string_view name, std::string_view value) const;
    MakeCell cellMaker(const Element& element) const;

    Layouts::Document document_;
    std::string layout_;
    std::vector<Class> own_;
};
