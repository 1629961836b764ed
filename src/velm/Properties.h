#pragma once
#include "base/number.h"
#include "script/shapes.h"
#include "velm/UIBase3D.h"

#include <functional>
#include <stdexcept>

// A layout document's text as the value that a property takes.
template <class T> T fromText(std::string_view text) {
    if constexpr (std::is_same_v<T, bool>) {
        return toFlag(text);
    } else if constexpr (std::is_arithmetic_v<T>) {
        double number = toNumber(text, std::numeric_limits<double>::quiet_NaN());
        if (std::isnan(number)) throw std::runtime_error("\"" + std::string(text) + "\" is no number");
        if constexpr (std::is_unsigned_v<T>) return static_cast<T>(static_cast<int64_t>(number));
        else if constexpr (std::is_integral_v<T>) return static_cast<T>(toInt(number));
        else return static_cast<T>(number);
    } else {
        return T(text);
    }
}

// What a layout document can set: by a method, in a member, or in a way of its own. Scripts set it as well, and read it
// where the row also names the method that tells it: {"size", &UILabel::size, &UILabel::size}.
struct LayoutProperty {
    using Set = std::function<void(Node3D& component, std::string_view text)>;
    using Get = std::function<ScriptValue(const Node3D& component)>;

    template <class C, class T> LayoutProperty(std::string_view name, void (C::*method)(T))
        : name(name), set([method](Node3D& component, std::string_view text) {
              (static_cast<C&>(component).*method)(fromText<std::remove_cvref_t<T>>(text));
          }) {}
    template <class C, class T, class D, class R>
    LayoutProperty(std::string_view name, void (C::*method)(T), R (D::*told)() const) : LayoutProperty(name, method) {
        get = [told](const Node3D& component) {
            return toScript<std::remove_cvref_t<R>>((static_cast<const D&>(component).*told)());
        };
    }
    template <class C, class T>
    requires std::is_object_v<T> LayoutProperty(std::string_view name, T C::*member)
        : name(name),
          set([member](Node3D& component, std::string_view text) {
              static_cast<C&>(component).*member = fromText<T>(text);
          }),
          get([member](const Node3D& component) { return toScript(static_cast<const C&>(component).*member); }) {}
    template <class C> LayoutProperty(std::string_view name, void (*own)(C&, std::string_view))
        : name(name), set([own](Node3D& component, std::string_view text) { own(static_cast<C&>(component), text); }) {}

    std::string_view name;
    Set set;
    Get get;
};

// Nothing when the component has no property of this name.
const LayoutProperty* findProperty(const Node3D& component, std::string_view name);
struct PropertyTable {
    std::string_view of;
    bool (*fits)(const Node3D* component);
    std::vector<LayoutProperty> all;
};
std::vector<PropertyTable>& propertyTables();

// A row in the component's own file. Classes that derive from it have them as well:
//   static const Properties<UILabel> labelProperties{{"text", &UILabel::text}, {"size", &UILabel::size}};
template <class C> struct Properties {
    Properties(std::initializer_list<LayoutProperty> all) {
        auto fits = [](const Node3D* component) { return dynamic_cast<const C*>(component) != nullptr; };
        propertyTables().push_back({className<C>(), fits, all});
    }
};
