#pragma once
#include "base/constantFields.h"
#include "base/fields.h"
#include "base/owner.h"
#include "base/value.h"
#include "script/ScriptListener.h"

#include <array>
#include <cmath>

// Converts values between C++ and scripts, with toScript() and fromScript(). Numbers, booleans, texts, tables and lists
// are converted directly, and a plain struct becomes a record with the names of its fields. A value from a script that
// is missing or of the wrong type is an error. It isn't replaced by 0, because a wrong 0 could cost the player
// something.

// A type that scripts can get and that needs a ScriptShape. One test checks that each of them has one, because scripts
// would otherwise get null.
struct NeededShape {
    std::string_view type;
    bool (*isThere)();
};
inline std::vector<NeededShape>& shapesNeeded() {
    static std::vector<NeededShape> all;
    return all;
}

// Says how a type is converted that isn't a plain struct, such as an item. `shown` converts it for scripts, and `made`
// converts a script's value back. Without `made` scripts can't pass such a value to the game. The constant is declared
// in a file that knows the type:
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

// The name of the function or member to which a pointer points, as the source code has it. For &Mail::title
// wholeNameOf() is "&Mail::title" and nameOf() is "title".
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

// Whether the definition of T is included, and not only its declaration.
template <class T> inline constexpr bool isKnown = requires { sizeof(T); };
template <class T> inline constexpr bool isVector = false;
template <class T> inline constexpr bool isVector<std::vector<T>> = true;
template <class T> inline constexpr bool isArray = std::is_bounded_array_v<T>;
template <class T, size_t count> inline constexpr bool isArray<std::array<T, count>> = true;
// A type whose function make() creates the object that it describes, such as the data of an item in a message. Scripts
// get that object.
template <class T>
concept Stands = requires(const T& t) {
    t.make();
};
template <class T>
concept Record = std::is_aggregate_v<T> && !std::is_array_v<T> && !Stands<T>;

// The names of a struct's fields are read from the names of pointers to them. `sample` is the object to which these
// pointers point. It is never defined, because nobody reads its values.
template <class T> struct Sample { T value; };
template <class T> extern const Sample<T> sample;
template <class T> constexpr auto fieldsOf() {
    return constantFields(sample<T>.value, [](auto&... field) { return std::tuple(&field...); });
}
// Clang accepts a pointer to a field as a template argument only if it is wrapped in a struct.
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
        constexpr int bits = std::min(static_cast<int>(sizeof(T)) * 8, 53);  // scripts have no longer integers
        // A signed type takes the numbers of the unsigned type as well, because scripts pass colours such as
        // 0xFFFF0000.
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
// Reads the field `name` of a record. If the script gives a list instead of a record, `place` is the field's index
// there.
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
    } else if constexpr (std::is_convertible_v<T, std::shared_ptr<Owner>>) {  // the game becomes the owner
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

// Converts the arguments of a script into the parameters T of a function. If the only parameter is a struct, the script
// can pass the values of its fields one by one. With `mayMiss` missing arguments are 0, "" or empty. Otherwise they are
// errors, and a missing object always is.
template <bool mayMiss, class... T> std::tuple<T...> takenFrom(const ScriptArgs& args) {
    if constexpr (sizeof...(T) == 1 && (shapes::Record<T> && ...)) {
        bool hasFieldsOneByOne = args.size() > 1 || (args.size() == 1 && !args[0].object());
        if (hasFieldsOneByOne) return {fromScript<T>(ScriptValue(std::make_shared<ScriptList>(args)))...};
    }
    size_t i = 0;
    [[maybe_unused]] auto next = [&]<class Parameter>(Parameter*) {
        ScriptValue argument = i < args.size() ? args[i] : ScriptValue();
        ++i;
        constexpr bool isObject = std::is_constructible_v<std::weak_ptr<const void>, Parameter>;
        constexpr bool hasDefault = mayMiss && !isObject;
        return hasDefault && argument.isUndefined() ? Parameter() : fromScript<Parameter>(argument);
    };
    return std::tuple<T...>{next(static_cast<T*>(nullptr))...};  // braces guarantee the order from left to right
}
