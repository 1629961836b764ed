#pragma once
#include "base/owner.h"
#include "net/Asked.h"
#include "net/Message.h"

// What has become of a command. When the link was lost before its answer, nobody knows whether it was carried out.
struct Outcome {
    enum Kind : uint8_t { Granted = 1, Refused = 2, Unknown = 4 };
};

// A message that has come, or an answer that never will.
struct Arrival {
    const Message& message;
    std::string_view body;    // for who reads its parts: that of a refusal begins with the error code
    const Message* question;  // the command that it answers; none when the server says it by itself
    Outcome::Kind outcome;
};

// Code for the messages of one number. What it takes is the body in its order, and behind it what was asked; or the
// message itself.
class MessageListener {
public:
    template <class F> static MessageListener to(Owner& owner, F f) { return on<Outcome::Granted>(owner, f); }
    template <class C, class... A> static MessageListener to(C& owner, void (C::*method)(A...)) {
        return to(owner, Method<C, A...>{&owner, method});
    }
    // Code that hears only of these outcomes. That of a refusal takes the error code first.
    template <int outcomes, class F> static MessageListener on(Owner& owner, F f) {
        return {owner, Code(f, taker<outcomes>(typename Signature<F>::Taken{}))};
    }

    Callback callback;

private:
    // The parts of a message and of its question, from left to right.
    struct Parts {
        explicit Parts(const Arrival& arrival)
            : arrival(arrival),
              body(arrival.body),
              question(arrival.question ? arrival.question->body : std::string_view()) {}

        template <class T> T next() {
            if constexpr (std::is_same_v<T, Message>) return arrival.message;
            else if constexpr (isAsked<T>) return {question.get<decltype(T::value)>()};
            else return body.get<T>();
        }
        template <class... T> bool wereRead() const {
            if constexpr ((isAsked<T> || ...)) checkRead(*arrival.question, question);
            if (((!isAsked<T> && !std::is_same_v<T, Message>) || ...) && arrival.outcome == Outcome::Granted)
                checkRead(arrival.message, body);
            return !(isStrict<T> || ...) || !body.ranOut();
        }

        const Arrival& arrival;
        Reader body, question;
    };
    template <class T> static constexpr bool isStrict = requires { T::strict; };

    MessageListener(Owner& owner, const Code& code) : callback(owner.hearing(), code) {}

    template <int outcomes, class... A> static Code::Take taker(Types<A...>) {
        return [](Code::Call call, const void* captured, const void* input) {
            const Arrival& arrival = *static_cast<const Arrival*>(input);
            constexpr bool asks = (isAsked<std::remove_cvref_t<A>> || ...);
            if (!call || !(arrival.outcome & outcomes) || (asks && !arrival.question)) return;
            struct Run {  // braces read the parts from left to right
                Run(const Parts& parts, Code::Call call, const void* captured, std::remove_cvref_t<A>&&... part) {
                    if (parts.wereRead<std::remove_cvref_t<A>...>())
                        Code::run<A...>(call, captured, static_cast<A&&>(part)...);
                }
            };
            Parts parts(arrival);
            Run{parts, call, captured, parts.next<std::remove_cvref_t<A>>()...};
        };
    }
};
