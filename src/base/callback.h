#pragma once
#include "base/args.h"

#include <cstring>
#include <limits>
#include <memory>
#include <type_traits>

// What a function takes, as declared.
template <class... A> struct Types {};
template <class F> struct Signature : Signature<decltype(&F::operator())> {};
template <class F, class R, class... A> struct Signature<R (F::*)(A...) const> { using Taken = Types<A...>; };

// A method of one object as a function.
template <class C, class... A> struct Method {
    C* self;
    void (C::*method)(A...);
    void operator()(A... a) const { (self->*method)(static_cast<A&&>(a)...); }
};

// True for code that can be told from other code: padding between captures would make equal ones differ.
template <class F> constexpr bool comparable = std::is_empty_v<F> || std::has_unique_object_representations_v<F>;

// A lambda that captures `this` and a few plain values, or a method. It can't hold a text or an owner, so it never
// keeps anything alive. Little is made for each lambda, because there are thousands: `take` is made once a signature.
struct Code {
    using Call = void (*)();  // none: the owner doesn't hear now
    using Take = void (*)(Call call, const void* captured, const void* input);

    template <class F> Code(const F& f, Take take)
        : take(take),
          call(callOf<F>(typename Signature<F>::Taken{})),
          captured(&f),
          size(std::is_empty_v<F> ? 0 : sizeof f) {
        static_assert(std::is_trivially_copyable_v<F> && sizeof f <= 32,
                      "capture `this` and plain values; texts and lists belong into members");
        static_assert(comparable<F>, "capture by value or pointer, and nothing that leaves padding");
    }
    // Calls with these arguments what `call` stands for.
    template <class... A> static void run(Call call, const void* captured, A... a) {
        reinterpret_cast<void (*)(const void*, A...)>(call)(captured, static_cast<A&&>(a)...);
    }

    Take take;
    Call call;
    const void* captured;
    size_t size;

private:
    template <class F, class... A> static Call callOf(Types<A...>) {
        return reinterpret_cast<Call>(
            +[](const void* f, A... a) { (*static_cast<const F*>(f))(static_cast<A&&>(a)...); });
    }
};

// Code that runs later for its owner, and falls silent when the owner ends.
class Callback {
public:
    // What answers nothing is heard only by who hears everything.
    static constexpr double unasked = std::numeric_limits<double>::infinity();

    Callback() = default;
    // `life` ends with the owner, and says until when something must have been asked so that he hears the answer.
    Callback(std::weak_ptr<const double> life, const Code& code);

    bool alive() const { return !life_.expired(); }
    // The code takes as many of the values as it has parameters for.
    template <class... T> void operator()(const T&... values) const {
        const Arg args[] = {Arg::to(values)..., {}};
        Args given(args, sizeof...(T));
        run(&given);
    }
    // `input` is what the code's `take` reads its arguments from; `asked` is when, if it is an answer.
    void run(const void* input, double asked = unasked) const;

    // The same code of the same owner.
    bool operator==(const Callback& other) const;

private:
    struct Run {
        Code::Take take = nullptr;
        Code::Call call = nullptr;
        alignas(8) unsigned char captured[32] = {};
    };
    std::weak_ptr<const double> life_;
    Run run_;
};
