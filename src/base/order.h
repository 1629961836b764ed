#pragma once
#include "base/owner.h"

#include <functional>

// What an OK sets going, finished when the player is asked: an event with its values, or a function with what it takes.
//   MessageAlert(text, {Events::s_buy_shangcheng, offer});
//   MessageAlert(text, {[](const Offer& offer) { ... }, offer});
// The game goes on behind a question, and windows are filled anew. So an order owns copies of all it needs, and nothing
// gets into it that could read the window. `Later` is what only the answer brings, such as a count: it comes last.
template <class... Later> class OrderOf {
public:
    OrderOf() = default;
    template <class... T, class... Given> OrderOf(EventOf<T...> event, Given... given)
        : OrderOf([event](const Given&... given, Later... later) { SendEvent(event, given..., later...); }, Known(),
                  std::move(given)...) {}
    template <class F, class... Given>
    requires(std::is_invocable_v<const F&, const Given&..., Later...>) OrderOf(F f, Given... given)
        : OrderOf(std::move(f), Known(), std::move(given)...) {
        static_assert(std::is_empty_v<F> || std::is_function_v<std::remove_pointer_t<F>>,
                      "an order can't read what the window shows by then: hand over the values");
    }

    explicit operator bool() const { return run_ != nullptr; }
    void operator()(Later... later) const {
        if (run_) run_(later...);
    }

private:
    struct Known {};
    template <class F, class... Given> OrderOf(F f, Known, Given... given)
        : run_([f, ... given = std::move(given)](Later... later) { f(given..., later...); }) {
        static_assert(((!std::is_pointer_v<Given> && !std::is_same_v<Given, std::string_view> &&
                        !std::is_convertible_v<Given, std::weak_ptr<const Owner>>)&&...),
                      "an order keeps copies: no pointers, no windows");
    }

    std::function<void(Later...)> run_;
};
using Order = OrderOf<>;
using CountOrder = OrderOf<int32_t>;  // how many, the player says with his OK
