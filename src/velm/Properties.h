#pragma once
#include "base/number.h"

#include <array>
#include <bit>
#include <concepts>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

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

// The properties of a component class that layout documents can set: {"text", &Label::text}.
template <class C> class Properties {
public:
    class Property {
    public:
        template <class B, class T>
        requires std::derived_from<C, B> Property(std::string_view name, void (B::*write)(T))
            : name(name),
              write_(std::bit_cast<Write>(static_cast<void (C::*)(T)>(write))),
              apply_([](C& component, Write write, std::string_view text) {
                  (component.*std::bit_cast<void (C::*)(T)>(write))(fromText<std::remove_cvref_t<T>>(text));
              }) {}
        void set(C& component, std::string_view text) const { apply_(component, write_, text); }

        std::string_view name;

    private:
        using Write = std::array<uintptr_t, 2>;  // the setter, whatever it takes
        Write write_;
        void (*apply_)(C&, Write, std::string_view);
    };

    Properties(std::initializer_list<Property> all) : all_(all) {}

    // False when there is none of this name.
    bool set(C& component, std::string_view name, std::string_view text) const {
        for (const Property& property : all_)
            if (property.name == name) return property.set(component, text), true;
        return false;
    }

private:
    std::vector<Property> all_;
};
