#pragma once
#include "base/number.h"
#include "script/shapes.h"
#include "velm/UIBase3D.h"

#include <functional>
#include <stdexcept>

// Converts an attribute's text to the type of a property. Throws when a number is expected and the text is none.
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

// A property that layout documents and scripts can set. It is given by its name and by a setter, a data member or a
// function. Scripts can also read it if it is a data member or has a getter behind the setter:
//   {"size", &UILabel::size, &UILabel::size}
struct LayoutProperty {
    using Set = std::function<void(Node3D& component, std::string_view text)>;
    using Get = std::function<ScriptValue(const Node3D& component)>;

    template <class C, class T> LayoutProperty(std::string_view name, void (C::*setter)(T))
        : name(name), set([setter](Node3D& component, std::string_view text) {
              (static_cast<C&>(component).*setter)(fromText<std::remove_cvref_t<T>>(text));
          }) {}
    template <class C, class T, class D, class R>
    LayoutProperty(std::string_view name, void (C::*setter)(T), R (D::*getter)() const) : LayoutProperty(name, setter) {
        get = [getter](const Node3D& component) {
            return toScript<std::remove_cvref_t<R>>((static_cast<const D&>(component).*getter)());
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

// Null when the component has no property with this name.
const LayoutProperty* findProperty(const Node3D& component, std::string_view name);
struct PropertyTable {
    std::string_view of;                    // the name of the class that has the properties
    bool (*fits)(const Node3D* component);  // whether a component is of this class or derives from it
    std::vector<LayoutProperty> all;
};
std::vector<PropertyTable>& propertyTables();

// Declares the properties of a component class, in the file of that class. Derived classes inherit them:
//   static const Properties<UILabel> labelProperties{{"text", &UILabel::text}, {"size", &UILabel::size}};
template <class C> struct Properties {
    Properties(std::initializer_list<LayoutProperty> all) {
        auto fits = [](const Node3D* component) { return dynamic_cast<const C*>(component) != nullptr; };
        propertyTables().push_back({className<C>(), fits, all});
    }
};
