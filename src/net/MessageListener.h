#pragma once
#include "base/Hook.h"
#include "base/owner.h"
#include "net/Message.h"

// What becomes of an answer when the server refused the command.
enum Refusal : uint8_t {
    Toast,   // the text of its error code passes by
    Silent,  // nothing
    ByCode,  // as Toast, but only the error code tells of a refusal
    Always   // it is read all the same
};

// Code for the messages of one id. What it takes is the body in its order; one that takes a `const Message&` gets every
// message whole and decides by itself.
class MessageListener {
public:
    template <Refusal refusal = Toast, class F> static MessageListener to(Owner& owner, F f) {
        return {owner, Code(f, taker<refusal>(typename Signature<F>::Taken{}))};
    }
    template <Refusal refusal = Toast, class C, class... A>
    static MessageListener to(C& owner, void (C::*method)(A...)) {
        return to<refusal>(owner, Method<C, A...>{&owner, method});
    }
    // Code that hears of refusals only, with the error code.
    template <Refusal refusal = Toast, class F> static MessageListener toRefused(Owner& owner, F f) {
        return {owner, Code(f, [](Code::Call call, const void* captured, const void* input) {
                    const Message& message = *static_cast<const Message*>(input);
                    if (call && isRefused(message, refusal)) Code::run<int32_t>(call, captured, message.ErrorCode());
                })};
    }

    // Shows the text of an error code.
    static inline Hook<void(int32_t code)> toast{"toast"};

    Callback callback;

private:
    MessageListener(Owner& owner, const Code& code) : callback(owner.hearing(), code) {}

    template <Refusal refusal, class... A> static Code::Take taker(Types<A...>) {
        if constexpr (std::is_same_v<Types<A...>, Types<const Message&>>) {
            return [](Code::Call call, const void* captured, const void* input) {
                if (call) Code::run<const Message&>(call, captured, *static_cast<const Message*>(input));
            };
        } else {
            return [](Code::Call call, const void* captured, const void* input) {
                const Message& message = *static_cast<const Message*>(input);
                if (isRefused(message, refusal)) return tell(message, refusal);  // also when its window is closed
                if (!call) return;
                struct Run {  // braces read the parts from left to right
                    Run(const Message& message, const Reader& reader, Code::Call call, const void* captured,
                        std::remove_cvref_t<A>&&... part) {
                        constexpr bool strict = (isStrict<std::remove_cvref_t<A>> || ...);
                        if (!sizeof...(A) || wasRead(message, reader, !strict) || !strict)
                            Code::run<A...>(call, captured, static_cast<A&&>(part)...);
                    }
                };
                Reader reader(message.body);
                Run{message, reader, call, captured, reader.get<std::remove_cvref_t<A>>()...};
            };
        }
    }
    template <class T> static constexpr bool isStrict = requires { T::strict; };
    static bool isRefused(const Message& message, Refusal refusal);
    static void tell(const Message& message, Refusal refusal);
};
