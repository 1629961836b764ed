#pragma once
#include "base/constantFields.h"
#include "base/fields.h"
#include "base/owner.h"
#include "base/value.h"
#include "script/ScriptListener.h"

#include <array>
#include <cmath>

// What scripts give the game and get from it. Numbers, flags, texts, tables and lists are the same on both sides, and a
// plain struct is a record with the names of its fields. What a script gives is never guessed at: a value that is
// missing, or isn't what is needed, is an error, because a 0 in its place could cost the player something.

// Each type that a script may see and that needs a row below: without one it would see nothing.
struct NeededShape {
    std::string_view type;
    bool (*isThere)();
};
inline std::vector<NeededShape>& shapesNeeded() {
    static std::vector<NeededShape> all;
    return all;
}

// What else has a shape for scripts, such as an item. A row of whoever knows the type, with how it goes out and in:
//   const ScriptShape<OwnSlot> slots([](const OwnSlot& slot) -> ScriptValue { ... }, slotOf);
template <class T> struct ScriptShape {
    using Out = ScriptValue (*)(const T& value);
    using In = T (*)(const ScriptValue& value);
    explicit ScriptShape(Out shown, In made = nullptr) {
        out = shown;
        in = made;
    }

    static inline Out out = nullptr;
    static inline In in = nullptr;
    static inline const bool isNeeded = [] {
        shapesNeeded().push_back({className<T>(), [] { return out != nullptr; }});
        return true;
    }();
};

// The name of what a pointer points to: a function, a member. "&Mail::title" is "title", of "Mail".
template <auto thing> constexpr std::string_view wholeNameOf() {
    std::string_view text = __PRETTY_FUNCTION__;  // "... [with auto thing = &Mail::title; ..."
    text.remove_prefix(text.find("thing = ") + 8);
    return text.substr(0, text.find_first_of(";)]"));
}
template <auto thing> constexpr std::string_view nameOf() {
    constexpr std::string_view whole = wholeNameOf<thing>();
    return whole.substr(whole.find_last_of(":& ") + 1);
}

namespace shapes {

template <class T> inline constexpr bool isKnown = requires { sizeof(T); };
template <class T> inline constexpr bool isVector = false;
template <class T> inline constexpr bool isVector<std::vector<T>> = true;
template <class T> inline constexpr bool isArray = std::is_bounded_array_v<T>;
template <class T, size_t count> inline constexpr bool isArray<std::array<T, count>> = true;
// What stands for an object, such as an item in a message, is shown as that.
template <class T>
concept Stands = requires(const T& t) {
    t.make();
};
template <class T>
concept Record = std::is_aggregate_v<T> && !std::is_array_v<T> && !Stands<T>;

template <class T> struct Sample { T value; };
template <class T> extern const Sample<T> sample;  // only its fields' names are asked for
template <class T> constexpr auto fieldsOf() {
    return constantFields(sample<T>.value, [](auto&... field) { return std::tuple(&field...); });
}
// Clang takes the place of a field only within an object.
template <class T> struct Place { T field; };
template <class T> Place(T) -> Place<T>;
template <Place place> constexpr auto fieldName() {
    std::string_view text = __PRETTY_FUNCTION__;  // "... {(& sample<Mail>.value.Mail::id)}]"
    text = text.substr(0, text.find_last_not_of(")}]") + 1);
    return text.substr(text.find_last_of(":.& ") + 1);
}
template <class T> const auto& fieldNames() {
    static const auto all = []<size_t... I>(std::index_sequence<I...>) {
        return std::array{std::string(fieldName<Place{std::get<I>(fieldsOf<T>())}>())...};
    }
    (std::make_index_sequence<std::tuple_size_v<decltype(fieldsOf<T>())>>());
    return all;
}

inline ScriptList* listOf(const ScriptValue& value) { return dynamic_cast<ScriptList*>(value.object()); }
[[noreturn]] inline void wrong(const ScriptValue& value, std::string_view needed) {
    throw ScriptError(std::string(needed) + " is needed, and not " + (value.isUndefined() ? "nothing" : value.text()));
}
template <class T> T numberOf(const ScriptValue& value) {
    bool isNone = value.isNothing() || value.object() || (value.isText() && value.text().empty());
    double number = isNone ? NAN : value.number();
    if constexpr (std::is_integral_v<T>) {
        constexpr int bits = std::min(static_cast<int>(sizeof(T)) * 8, 53);  // no number of a script is longer
        // Colours are given as numbers above 0, whatever they are here.
        if (number < -std::ldexp(1, bits - 1) || number >= std::ldexp(1, bits)) number = NAN;
    }
    if (!std::isfinite(number)) wrong(value, "a number");
    if constexpr (std::is_integral_v<T>) return static_cast<T>(static_cast<int64_t>(number));
    else return static_cast<T>(number);
}

}  // namespace shapes

template <class T> ScriptValue toScript(const T& value) {
    if constexpr (std::is_pointer_v<T>) static_assert(sizeof(std::remove_pointer_t<T>), "its header is missing");
    if constexpr (!shapes::isKnown<T> || std::is_null_pointer_v<T>) return nullptr;
    else if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>) return value;
    else if constexpr (std::is_convertible_v<T, std::string_view>) return std::string(value);
    else if constexpr (std::is_enum_v<T>) return toScript(static_cast<std::underlying_type_t<T>>(value));
    else if constexpr (std::is_arithmetic_v<T>) return static_cast<double>(value);
    else if constexpr (std::is_same_v<T, Value>) return fromValue(value);
    else if constexpr (std::is_same_v<T, ScriptValue>) return value;
    else if constexpr (shapes::Stands<T>) return toScript(value.make());
    else if constexpr (std::is_convertible_v<T, const Owner*>)
        return value ? ScriptShape<Owner*>::out(const_cast<Owner*>(static_cast<const Owner*>(value))) : nullptr;
    else if constexpr (std::is_convertible_v<T, std::shared_ptr<Owner>>)
        return value ? ScriptShape<std::shared_ptr<Owner>>::out(value) : nullptr;
    else if constexpr (isOptional<T>) return value ? toScript(*value) : ScriptValue();
    else if constexpr (shapes::isVector<T> || shapes::isArray<T>) {
        auto list = std::make_shared<ScriptList>();
        for (const auto& item : value) list->items.push_back(toScript(item));
        return ScriptValue(std::move(list));
    } else if constexpr (shapes::Record<T>) {
        auto record = std::make_shared<ScriptMap>();
        eachField(value, [&, name = shapes::fieldNames<T>().begin()](const auto&... field) mutable {
            (record->set(*name++, toScript(field)), ...);
        });
        return ScriptValue(std::move(record));
    } else {
        static_cast<void>(ScriptShape<T>::isNeeded);
        return ScriptShape<T>::out ? ScriptShape<T>::out(value) : nullptr;
    }
}

template <class T> T fromScript(const ScriptValue& value);
namespace shapes {
// By its name, or by its place in a list.
template <class T> void takeField(const ScriptValue& record, size_t place, const std::string& name, T& field) {
    ScriptValue given = record.get(listOf(record) ? std::to_string(place) : name);
    if (given.isUndefined() && !isOptional<T>) throw ScriptError("a record without \"" + name + "\"");
    field = fromScript<T>(given);
}
}  // namespace shapes
template <class T> T fromScript(const ScriptValue& value) {
    if constexpr (isOptional<T>) return value.isNothing() ? T() : T(fromScript<typename T::value_type>(value));
    else if constexpr (std::is_same_v<T, Value>) return toValue(value);
    else if constexpr (std::is_same_v<T, ScriptValue>) return value;
    else if constexpr (std::is_same_v<T, Callback>)
        return value.isNothing() ? Callback() : ScriptListener::callback(value);
    else if constexpr (std::is_pointer_v<T> && std::is_convertible_v<T, const Owner*>) {
        auto there = value.object() ? value.object()->behind() : nullptr;
        auto* object = dynamic_cast<T>(there.get());
        if (!object && !value.isNothing()) shapes::wrong(value, className<std::remove_pointer_t<T>>());
        return object;
    } else if constexpr (std::is_convertible_v<T, std::shared_ptr<Owner>>) {  // who takes it owns it from now on
        auto object =
            std::dynamic_pointer_cast<typename T::element_type>(value.object() ? value.object()->handOver() : nullptr);
        if (!object) shapes::wrong(value, className<typename T::element_type>());
        return object;
    } else if constexpr (std::is_same_v<T, bool>) {
        if (value.isUndefined()) shapes::wrong(value, "true or false");
        return value.truthy();
    } else if constexpr (std::is_same_v<T, std::string>) {
        if (value.isUndefined() || value.object()) shapes::wrong(value, "a text");
        return value.isNothing() ? "" : value.text();
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(fromScript<std::underlying_type_t<T>>(value));
    } else if constexpr (std::is_arithmetic_v<T>) {
        return shapes::numberOf<T>(value);
    } else if constexpr (shapes::isVector<T>) {
        T all;
        if (!shapes::listOf(value)) shapes::wrong(value, "a list");
        for (const ScriptValue& item : shapes::listOf(value)->items)
            all.push_back(fromScript<typename T::value_type>(item));
        return all;
    } else if constexpr (shapes::Record<T>) {
        if (!value.object() || value.object()->isFunction()) shapes::wrong(value, "a record");
        T record{};
        size_t place = 0;
        auto take = [&](auto& field) {
            shapes::takeField(value, place, shapes::fieldNames<T>()[place], field);
            ++place;
        };
        eachField(record, [&](auto&... field) { (take(field), ...); });
        return record;
    } else {
        if (!ScriptShape<T>::in) shapes::wrong(value, "what no script can make");
        return ScriptShape<T>::in(value);
    }
}

// What a function takes, out of what a script gives. Several plain values fill the one record that it takes. What is
// missing is an error, or begins at zero; but nobody gets a thing that isn't there.
template <bool mayMiss, class... T> std::tuple<T...> takenFrom(const ScriptArgs& args) {
    if constexpr (sizeof...(T) == 1 && (shapes::Record<T> && ...))
        if (args.size() > 1 || (args.size() == 1 && !args[0].object()))
            return {fromScript<T>(ScriptValue(std::make_shared<ScriptList>(args)))...};
    size_t i = 0;
    [[maybe_unused]] auto next = [&]<class Each>(Each*) {
        ScriptValue given = i < args.size() ? args[i] : ScriptValue();
        ++i;
        constexpr bool hasNone = mayMiss && !std::is_constructible_v<std::weak_ptr<const void>, Each>;
        return hasNone && given.isUndefined() ? Each() : fromScript<Each>(given);
    };
    return std::tuple<T...>{next(static_cast<T*>(nullptr))...};  // braces take them from left to right
}
