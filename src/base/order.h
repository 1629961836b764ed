#pragma once
#include "base/owner.h"

#include <functional>

// A function together with copies of its arguments, to be called later, for example when the player accepts a question
// such as "Buy this for 50 ingots?". The arguments can't be pointers or windows. A window may change while the question
// is open, and then the function would read another price from it than the player has accepted.
// `Later` are the types of further arguments that are only known at the call, such as the number of items that the
// player has chosen. The function gets them behind the stored arguments.
template <class Result, class... Later> class Finished {
public:
    Finished() = default;
    template <class... T, class... Given>
    requires(std::is_void_v<Result>) Finished(EventOf<T...> event, Given... given)
        : Finished([event](const Given&... given, Later... later) { SendEvent(event, given..., later...); }, Known(),
                   std::move(given)...) {}
    template <class F, class... Given>
    requires(std::is_invocable_r_v<Result, const F&, const Given&..., Later...>) Finished(F f, Given... given)
        : Finished(std::move(f), Known(), std::move(given)...) {
        static_assert(std::is_empty_v<F> || std::is_function_v<std::remove_pointer_t<F>>,
                      "it can't read what the window shows by then: hand over the values");
    }

    explicit operator bool() const { return run_ != nullptr; }
    Result operator()(Later... later) const { return run_ ? run_(later...) : Result(); }

private:
    struct Known {};
    template <class F, class... Given> Finished(F f, Known, Given... given)
        : run_([f, ... given = std::move(given)](Later... later) { return f(given..., later...); }) {
        static_assert(((!std::is_pointer_v<Given> && !std::is_same_v<Given, std::string_view> &&
                        !std::is_convertible_v<Given, std::weak_ptr<const Owner>>)&&...),
                      "it keeps copies: no pointers, no windows");
    }

    std::function<Result(Later...)> run_;
};

// An order is carried out when the player accepts a question. It sends an event with its values, or calls a function
// with its arguments.
//   {Events::s_buy_shangcheng, offer}
//   {[](const Offer& offer) { ... }, offer}
using Order = Finished<void>;
using CountOrder = Finished<void, int32_t>;  // the last argument is the number of items that the player has chosen
