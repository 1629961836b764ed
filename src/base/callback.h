#pragma once
#include "base/args.h"

#include <cstring>
#include <limits>
#include <memory>
#include <type_traits>

// Signature<F>::Taken lists the parameter types of the lambda or method object F.
template <class... A> struct Types {};
template <class F> struct Signature : Signature<decltype(&F::operator())> {};
template <class F, class R, class... A> struct Signature<R (F::*)(A...) const> { using Taken = Types<A...>; };

// A function object that calls a method of one object.
template <class C, class... A> struct Method {
    C* self;
    void (C::*method)(A...);
    void operator()(A... a) const { (self->*method)(static_cast<A&&>(a)...); }
};

// True if two objects of the type F can be compared byte by byte. Padding between captured values would make equal
// objects differ.
template <class F> constexpr bool comparable = std::is_empty_v<F> || std::has_unique_object_representations_v<F>;

// A lambda that captures `this` and a few plain values, or a method of an object. It can't capture strings or shared
// pointers, so it never keeps an object alive.
// It is called in two steps: `take` reads the arguments from the input and passes them to `call`, which runs the
// lambda. All lambdas with the same parameters share one `take`, which keeps the program small: there are thousands of
// lambdas.
struct Code {
    using Call = void (*)();  // the real type depends on the parameters; run() casts it back
    // `call` is null while the owner doesn't listen. Then the arguments are only read, and the lambda doesn't run.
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
    // Runs the lambda with the arguments `a`. `call` is the function that runs it, and `captured` points to its
    // captured values. The Code stores `call` as a function without parameters, so it is cast back to its real type
    // here.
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

// Code that runs later on behalf of an object, its owner. It does nothing any more as soon as the owner has ended.
class Callback {
public:
    // Stands for the time `asked` in run() when the input isn't the answer to a command, but an event, for example.
    static constexpr double unasked = std::numeric_limits<double>::infinity();

    Callback() = default;
    // `life` expires when the owner ends, and then the code doesn't run any more. The number to which `life` points is
    // a time in milliseconds: the owner gets only the answers to commands that were sent until then. With `unasked` it
    // gets all answers and events.
    Callback(std::weak_ptr<const double> life, const Code& code);

    bool alive() const { return !life_.expired(); }
    // Runs the code. If it has fewer parameters than there are values, it gets only the first ones.
    template <class... T> void operator()(const T&... values) const {
        const Arg args[] = {Arg::to(values)..., {}};
        Args given(args, sizeof...(T));
        run(&given);
    }
    // Runs the code with the arguments that its `take` reads from `input`. For the answer to a command `asked` is the
    // time at which the command was sent.
    void run(const void* input, double asked = unasked) const;

    // True for the same code, with the same captured values, of the same owner.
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
