#pragma once
#include "base/name.h"

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <utility>

// An argument of an event or a callback. `value` points to the argument, and is valid only while the call runs.
struct Arg {
    // Each type has one Type object, so the address tells whether two types are the same. `whole` and `real` convert
    // the argument to a number, and are null for types that aren't numbers.
    struct Type {
        std::string_view name;
        int64_t (*whole)(const void*);
        double (*real)(const void*);
    };
    const Type* type;
    const void* value;

    template <class T> static constexpr Type describe() {
        if constexpr (std::is_arithmetic_v<T>) {
            return {className<T>(), [](const void* v) { return static_cast<int64_t>(*static_cast<const T*>(v)); },
                    [](const void* v) { return static_cast<double>(*static_cast<const T*>(v)); }};
        } else {
            return {className<T>(), nullptr, nullptr};
        }
    }
    template <class T> static constexpr Type of = describe<T>();
    template <class T> static Arg to(const T& value) { return {&of<T>, &value}; }
    template <size_t N> static Arg to(const char (&text)[N]) { return {&of<char[]>, text}; }
};
using Args = std::span<const Arg>;

// Throws an error which says that a listener has a parameter of the type `wanted`, but gets the argument `given`.
// `given` is null when the argument is missing.
[[noreturn]] void wrongArgument(const Arg::Type& wanted, const Arg* given);

// Taken<T>::from() returns argument `i` as the type T of the listener's parameter. Numbers are converted, other types
// must match exactly. Only an std::optional may be missing.
template <class T> struct Taken {
    static decltype(auto) from(Args args, size_t i) {
        const Arg* arg = i < args.size() ? &args[i] : nullptr;
        if constexpr (std::is_floating_point_v<T>) {
            if (!arg || !arg->type->real) wrongArgument(Arg::of<T>, arg);
            return static_cast<T>(arg->type->real(arg->value));
        } else if constexpr (std::is_arithmetic_v<T>) {
            if (!arg || !arg->type->whole) wrongArgument(Arg::of<T>, arg);
            return static_cast<T>(arg->type->whole(arg->value));
        } else {
            if (!arg || arg->type != &Arg::of<T>) wrongArgument(Arg::of<T>, arg);
            return *static_cast<const T*>(arg->value);
        }
    }
};
template <> struct Taken<std::string> { static std::string from(Args args, size_t i); };
template <class T> struct Taken<std::optional<T>> {
    static std::optional<T> from(Args args, size_t i) {
        return i < args.size() ? std::optional<T>(Taken<T>::from(args, i)) : std::nullopt;
    }
};
