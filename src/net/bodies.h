#pragma once
#include "base/callback.h"
#include "net/Asked.h"
#include "net/Message.h"

// Lets the compiler check whether the values that code sends or receives fit the declaration of the message
// (base/event.h). A message without a declaration, which is named by its number, fits all values.
namespace bodies {

// Stands for a numeric type in the comparison. Only the size of a number matters in a message, so an enum is equal to
// an integer of the same size.
template <size_t width, bool isFloat> struct Number {};
template <class T>
concept IsNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template <class T> struct PartOf { using Type = T; };
template <IsNumber T> struct PartOf<T> { using Type = Number<sizeof(T), std::is_floating_point_v<T>>; };
template <class T> struct PartOf<Asked<T>> { using Type = Asked<typename PartOf<T>::Type>; };

// The types of the values in a body, in their order. Two bodies whose values are transmitted in the same way have the
// same type Body.
template <class... T> using Body = Types<typename PartOf<std::remove_cvref_t<T>>::Type...>;

// bodyOf() returns the types of the values that the client receives under the number of a message: those of the push,
// or those of the answer to the command. These functions are only used in decltype() and have no definition.
template <class... T> Body<T...> bodyOf(Push<void(T...)>);
template <class Answer, class... T> Body<Answer> bodyOf(Command<Answer(T...)>);
template <class... T> Types<> bodyOf(Command<void(T...)>);
Types<Undeclared> bodyOf(Incoming);
// commandOf() returns the types of the values that were sent with the command. There is no command before a push, so it
// returns `void`, which no parameter can have.
template <class... T> Types<void> commandOf(Push<void(T...)>);
template <class Answer, class... T> Body<Asked<T>...> commandOf(Command<Answer(T...)>);
Types<> commandOf(Incoming);

// Converts to any type whose Part is this one, and to no other type. areFields() uses it to find out whether a struct
// could be filled with such values.
template <class Part> struct Field {
    template <class T>
    requires std::is_same_v<Body<T>, Types<Part>>
    operator T() const;
};
// Whether these are the types of all fields of the struct, in their order.
template <class Struct, class... Part> consteval bool areFields(Types<Part...>) {
    if constexpr (!std::is_aggregate_v<Struct>) return false;
    else return countFields<Struct>() == sizeof...(Part) && requires {
            Struct{Field<Part>{}...};
        };
}

// Whether the first list of types is a single struct whose fields have the types of the second list.
consteval bool isMadeOf(...) { return false; }
template <class Struct, class... Part> consteval bool isMadeOf(Types<Struct>, Types<Part...> fields) {
    return areFields<Struct>(fields);
}

// Whether the type list `Taken` fits the whole body. One side can be a struct and the other one the fields of this
// struct, because the transmitted bytes are the same.
template <class Taken, class... Part> consteval bool isWhole(Types<Part...> body) {
    constexpr bool isUndeclared = (std::is_same_v<Part, Undeclared> || ...);
    if constexpr (isUndeclared || std::is_same_v<Taken, Types<Part...>>) return true;
    else return isMadeOf(body, Taken{}) || isMadeOf(Taken{}, body);
}

// True for a message if the client receives values of the types T under its number.
template <class M, class... T>
concept Carries = isWhole<Body<T...>>(decltype(bodyOf(std::declval<M>())){});

// Whether the first list of types begins with the types of the second one.
consteval bool beginsWith(...) { return false; }
template <class All> consteval bool beginsWith(All, Types<>) { return true; }
template <class T, class... More, class... Rest> consteval bool beginsWith(Types<T, More...>, Types<T, Rest...>) {
    return beginsWith(Types<More...>{}, Types<Rest...>{});
}
// Joins two lists of types.
template <class... A, class... B> Types<A..., B...> operator+(Types<A...>, Types<B...>);
// A list with the parameter's type if it is an Asked, and otherwise an empty list.
template <class A> using AskedPart = std::conditional_t<isAsked<std::remove_cvref_t<A>>, Body<A>, Types<>>;
// A list with the parameter's type if it belongs to the body of the message, and otherwise an empty list.
template <class A> using BodyPart =
    std::conditional_t<isAsked<std::remove_cvref_t<A>> || std::is_same_v<std::remove_cvref_t<A>, Message>, Types<>,
                       Body<A>>;

// Whether a function with the parameters A can handle the message M. It must take the whole body or nothing of it.
// Behind that it can take the values of the command, but only all of them, and then also the Asides. A parameter of the
// type Message is always allowed.
template <class M, class... A> consteval bool isHeardBy(Types<A...>) {
    using TakenBody = decltype((Types<>{} + ... + BodyPart<A>{}));
    using TakenCommand = decltype((Types<>{} + ... + AskedPart<A>{}));
    bool fitsBody = std::is_same_v<TakenBody, Types<>> || isWhole<TakenBody>(decltype(bodyOf(std::declval<M>())){});
    bool fitsCommand =
        std::is_same_v<TakenCommand, Types<>> || beginsWith(TakenCommand{}, decltype(commandOf(std::declval<M>())){});
    return fitsBody && fitsCommand;
}

}  // namespace bodies

// A command with its values, ready to be sent. The values are converted to the types of the declaration, so an `int`
// can be given for an int64_t. Asides can follow them.
class Outgoing {
public:
    template <class Answer, class... Part, class... T>
    explicit Outgoing(Command<Answer(Part...)> command, const T&... values) : id(command.id) {
        putAs(Types<Part...>{}, values...);
    }
    Message message() const { return {{id}, body_.bytes}; }
    // The bytes of the Asides. They aren't transmitted.
    std::string_view aside() const { return aside_.bytes; }

    const int32_t id;

private:
    // Writes each value as the declared type at the same place, and then the Asides.
    template <class First, class... Rest, class T, class... More>
    void putAs(Types<First, Rest...>, const T& value, const More&... more) {
        static_assert(std::is_convertible_v<const T&, First>, "the message has another body");
        if constexpr (bodies::IsNumber<T> && bodies::IsNumber<First>)
            static_assert(sizeof(T) <= sizeof(First), "the message has a narrower number here");
        body_.put<First>(value);
        putAs(Types<Rest...>{}, more...);
    }
    template <class... T> void putAs(Types<>, const Aside<T>&... asides) { (aside_.put(asides.value), ...); }
    // The compiler chooses this one if there are too few or too many values.
    template <class... Missing, class... T> void putAs(Types<Missing...>, const T&...) {
        static_assert(sizeof...(Missing) == sizeof...(T), "the message has another body");
    }

    Writer body_, aside_;
};

// The number of a message with which the server can send values of the types T: role.send(newMail). Only declarations
// of messages with these values convert to it, so the compiler finds a wrong message.
template <class... T> struct MessageOf : Incoming {
    template <bodies::Carries<T...> M> constexpr MessageOf(M message) : Incoming(message) {}  // NOLINT
};
template <class... T> using MessageWith = std::type_identity_t<MessageOf<T...>>;
