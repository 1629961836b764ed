#pragma once
#include "base/owner.h"
#include "net/Asked.h"
#include "net/Message.h"

// The result of a command that the client has sent. A message that the server sends without a command counts as
// Granted.
struct Outcome {
    enum Kind : uint8_t {
        Granted = 1,
        Refused = 2,
        Unknown = 4  // the connection was lost before the answer: the server may have carried out the command or not
    };
};

// The data that a listener gets when a message has arrived, or when a command won't be answered any more.
struct Arrival {
    const Message& message;
    std::string_view body;    // the bytes of the listener's parameters. For a refusal they begin with the error code
    const Message* question;  // the answered command, or null if the server has sent the message without one
    Outcome::Kind outcome;
};

// A function that handles the messages with one number, and the code that reads its parameters from a message. The
// parameters are the fields of the message, and behind them the values of the answered command if the function needs
// them (see Asked). A parameter of the type `Message` gets the whole message.
class MessageListener {
public:
    // Creates a listener for all messages except refusals.
    template <class F> static MessageListener to(Owner& owner, F f) { return on<Outcome::Granted>(owner, f); }
    template <class C, class... A> static MessageListener to(C& owner, void (C::*method)(A...)) {
        return to(owner, Method<C, A...>{&owner, method});
    }
    // Creates a listener that is only called for commands with one of the given outcomes. When a command was refused,
    // the first parameter is the error code.
    template <int outcomes, class F> static MessageListener on(Owner& owner, F f) {
        return {owner, Code(f, taker<outcomes>(typename Signature<F>::Taken{}))};
    }

    Callback callback;

private:
    // Reads the parameters of the listener from left to right.
    struct Parameters {
        explicit Parameters(const Arrival& arrival)
            : arrival(arrival),
              body(arrival.body),
              question(arrival.question ? arrival.question->body : std::string_view()) {}

        // Returns the next parameter, whose type is T.
        template <class T> T next() {
            if constexpr (std::is_same_v<T, Message>) return arrival.message;
            else if constexpr (isAsked<T>) return {question.get<decltype(T::value)>()};
            else return body.get<T>();
        }
        // Logs a warning if the message or the command is longer or shorter than the parameters. T are their types.
        template <class... T> void checkLengths() const {
            constexpr bool readsBody = ((!isAsked<T> && !std::is_same_v<T, Message>) || ...);
            if constexpr ((isAsked<T> || ...)) checkRead(*arrival.question, question);
            if (readsBody && arrival.outcome == Outcome::Granted) checkRead(arrival.message, body);
        }
        // False if the message is too short, and one of its types doesn't allow that.
        template <class... T> bool areUsable() const { return !(isStrict<T> || ...) || !body.ranOut(); }

        const Arrival& arrival;
        Reader body, question;
    };
    // Whether T is a struct with a constant `strict`: then a message that is too short is ignored, instead of setting
    // the missing fields to 0.
    template <class T> static constexpr bool isStrict = requires { T::strict; };

    MessageListener(Owner& owner, const Code& code) : callback(owner.hearing(), code) {}

    // Returns the function that reads parameters of the types A from an Arrival, and then runs the listener's code.
    // For `call` and `captured` see Code.
    template <int outcomes, class... A> static Code::Take taker(Types<A...>) {
        return [](Code::Call call, const void* captured, const void* input) {
            const Arrival& arrival = *static_cast<const Arrival*>(input);
            constexpr bool needsCommand = (isAsked<std::remove_cvref_t<A>> || ...);
            bool isMeant = arrival.outcome & outcomes;
            if (!call || !isMeant || (needsCommand && !arrival.question)) return;
            // This is a struct and no function, because C++ evaluates the arguments between braces from left to right.
            struct Run {
                Run(const Parameters& parameters, Code::Call call, const void* captured,
                    std::remove_cvref_t<A>&&... value) {
                    parameters.checkLengths<std::remove_cvref_t<A>...>();
                    if (parameters.areUsable<std::remove_cvref_t<A>...>())
                        Code::run<A...>(call, captured, static_cast<A&&>(value)...);
                }
            };
            Parameters parameters(arrival);
            Run{parameters, call, captured, parameters.next<std::remove_cvref_t<A>>()...};
        };
    }
};
