#pragma once
#include "base/callback.h"
#include "net/Asked.h"
#include "net/Message.h"

// Compares what code sends, takes and returns with the declaration of its message (base/event.h). A message that is
// named by its number has no declaration, so it goes with any body.
namespace bodies {

// A number in a message. Only its width matters there, so an enum is the same as an integer.
template <size_t width, bool isFloat> struct Number {};
template <class T>
concept IsNumber = std::is_arithmetic_v<T> || std::is_enum_v<T>;

template <class T> struct PartOf { using Type = T; };
template <IsNumber T> struct PartOf<T> { using Type = Number<sizeof(T), std::is_floating_point_v<T>>; };
template <class T> struct PartOf<Asked<T>> { using Type = Asked<typename PartOf<T>::Type>; };

// The parts of a body, in their order. Bodies with the same bytes are the same type.
template <class... T> using Body = Types<typename PartOf<std::remove_cvref_t<T>>::Type...>;

// What arrives under the number of a message, and what was asked before. Nothing is asked before a push, so its `void`
// fits no parameter.
template <class... T> Body<T...> said(Push<void(T...)>);
template <class Answer, class... T> Body<Answer> said(Command<Answer(T...)>);
template <class... T> Types<> said(Command<void(T...)>);
Types<Undeclared> said(Incoming);
template <class... T> Types<void> asked(Push<void(T...)>);
template <class Answer, class... T> Body<Asked<T>...> asked(Command<Answer(T...)>);
Types<> asked(Incoming);

// Becomes a field of this type, and no other.
template <class Part> struct Field {
    template <class T>
    requires std::is_same_v<Body<T>, Types<Part>>
    operator T() const;
};
// Whether these are the fields of a struct, one by one.
template <class Struct, class... Taken> consteval bool areFields(Types<Taken...>) {
    if constexpr (!std::is_aggregate_v<Struct>) return false;
    else return countFields<Struct>() == sizeof...(Taken) && requires {
            Struct{Field<Taken>{}...};
        };
}

consteval bool isMadeOf(...) { return false; }
template <class Struct, class... Part> consteval bool isMadeOf(Types<Struct>, Types<Part...> fields) {
    return areFields<Struct>(fields);
}

// Whether `Taken` is the whole body. A struct and its fields may stand for each other, because their bytes are the
// same.
template <class Taken, class... Part> consteval bool isWhole(Types<Part...> body) {
    if constexpr (std::is_same_v<Taken, Types<Part...>> || (std::is_same_v<Part, Undeclared> || ...)) return true;
    else return isMadeOf(body, Taken{}) || isMadeOf(Taken{}, body);
}

// A message under whose number a body of these types arrives.
template <class M, class... T>
concept Carries = isWhole<Body<T...>>(decltype(said(std::declval<M>())){});

// Whether one list of types begins with another one.
consteval bool begins(...) { return false; }
template <class All> consteval bool begins(All, Types<>) { return true; }
template <class T, class... More, class... Rest> consteval bool begins(Types<T, More...>, Types<T, Rest...>) {
    return begins(Types<More...>{}, Types<Rest...>{});
}
template <class... A, class... B> Types<A..., B...> operator+(Types<A...>, Types<B...>);
template <class A> using QuestionPart = std::conditional_t<isAsked<std::remove_cvref_t<A>>, Body<A>, Types<>>;
template <class A> using BodyPart =
    std::conditional_t<isAsked<std::remove_cvref_t<A>> || std::is_same_v<std::remove_cvref_t<A>, Message>, Types<>,
                       Body<A>>;

// Whether a function with these parameters can hear a message: it takes the whole body or nothing, and behind that
// nothing, or all that was asked and perhaps Asides. The message itself may stand before the body.
template <class M, class... A> consteval bool isHeardBy(Types<A...>) {
    using Taken = decltype((Types<>{} + ... + BodyPart<A>{}));
    using Question = decltype((Types<>{} + ... + QuestionPart<A>{}));
    bool isBody = std::is_same_v<Taken, Types<>> || isWhole<Taken>(decltype(said(std::declval<M>())){});
    return isBody && (std::is_same_v<Question, Types<>> || begins(Question{}, decltype(asked(std::declval<M>())){}));
}

}  // namespace bodies

// A command as it goes out. The parts of a declared one are converted to its body, so an `int` may stand for an
// int64_t. Behind them may stand Asides.
class Outgoing {
public:
    template <class Answer, class... Part, class... T>
    explicit Outgoing(Command<Answer(Part...)> command, const T&... parts) : id(command.id) {
        putAs(Types<Part...>{}, parts...);
    }
    Message message() const { return {{id}, body_.bytes}; }
    std::string_view aside() const { return aside_.bytes; }

    const int32_t id;

private:
    template <class T> void put(const T& part) { body_.put(part); }
    template <class T> void put(const Aside<T>& part) { aside_.put(part.value); }
    template <class First, class... Rest, class T, class... More>
    void putAs(Types<First, Rest...>, const T& part, const More&... more) {
        static_assert(std::is_convertible_v<const T&, First>, "the message has another body");
        if constexpr (bodies::IsNumber<T> && bodies::IsNumber<First>)
            static_assert(sizeof(T) <= sizeof(First), "the message has a narrower number here");
        body_.put<First>(part);
        putAs(Types<Rest...>{}, more...);
    }
    template <class... T> void putAs(Types<>, const Aside<T>&... asides) { (put(asides), ...); }
    template <class... Missing, class... T> void putAs(Types<Missing...>, const T&...) {
        static_assert(sizeof...(Missing) == sizeof...(T), "the message has another body");
    }

    Writer body_, aside_;
};

// The message under which the server sends a body of these types: role.send(newMail). A declared message converts to it
// only when that is its body.
template <class... T> struct MessageOf : Incoming {
    template <bodies::Carries<T...> M> constexpr MessageOf(M message) : Incoming(message) {}  // NOLINT
};
template <class... T> using MessageWith = std::type_identity_t<MessageOf<T...>>;
