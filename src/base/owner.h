#pragma once
#include "base/callback.h"
#include "base/Class.h"
#include "base/event.h"

#include <tuple>

// Whoever listens or waits. All that it registered falls silent the moment it ends.
class Owner : public std::enable_shared_from_this<Owner> {
public:
    Owner() { ++living; }
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
    virtual ~Owner() { --living; }

    // The same before and after a session, or something is kept that should have ended.
    static inline int living = 0;

    // What needs others, which may need this one in turn: it runs when this one can be found.
    virtual void start() {}
    void end();
    // Whether events and the server's answers reach it. Its timers run, and what others were given by then().
    void hears(bool on);
    // Only the answers to what was asked by now: who has paid for something learns what became of it.
    void hearsAnswers();
    std::weak_ptr<const double> hearing();

    // Listens to an event. The function takes what the event carries, or only the first of it. Doing it again changes
    // nothing.
    template <class... T, class F> void addEvent(EventOf<T...> event, F f) {
        listen(event, Code(f, &Hear<std::tuple<T...>, typename Signature<F>::Taken>::take));
    }
    template <class... T, class C, class... A> void addEvent(EventOf<T...> event, void (C::*method)(A...)) {
        addEvent(event, Method<C, A...>{static_cast<C*>(this), method});
    }
    template <class F> void addEvent(Event event, F f) { addEvent(EventOf<>{event}, f); }
    // Several at once; they carry the same, or the function takes nothing.
    template <class... T, class F> void addEvent(std::initializer_list<EventOf<T...>> events, F f) {
        for (EventOf<T...> event : events) addEvent(event, f);
    }
    template <class F> void addEvent(std::initializer_list<Event> events, F f) {
        for (Event event : events) addEvent(event, f);
    }

    // For whoever calls back later: then([this] { ... }) or then(&BagView::redraw).
    template <class F> Callback then(F f) { return later(Code(f, &Owner::takeArgs<typename Signature<F>::Taken>)); }
    template <class C, class... A> Callback then(void (C::*method)(A...)) {
        return then(Method<C, A...>{static_cast<C*>(this), method});
    }

    // Timers go by their code: asking again replaces the time. Less than 1 runs it at once.
    template <class F> void doOnce(int milliseconds, F f) { wait(milliseconds, false, false, then(f)); }
    template <class F> void doLoop(int milliseconds, F f) { wait(milliseconds, true, false, then(f)); }
    template <class F> void doFrameOnce(int frames, F f) { wait(frames, false, true, then(f)); }
    template <class F> void doFrameLoop(int frames, F f) { wait(frames, true, true, then(f)); }
    template <class F> void clearTimer(F f) { forget(then(f)); }

protected:
    void listen(Event event, const Code& code);

private:
    template <class Carried, class Taken> struct Hear;
    template <class Carried, class... A> struct Hear<Carried, Types<A...>> {
        static_assert(sizeof...(A) <= std::tuple_size_v<Carried>, "the function takes more than the event carries");
        static void take(Code::Call call, const void* captured, const void* input) {
            if (!call) return;
            auto* values = static_cast<const void* const*>(input);
            [&]<size_t... I>(std::index_sequence<I...>) {
                Code::run<A...>(call, captured, *static_cast<const std::tuple_element_t<I, Carried>*>(values[I])...);
            }
            (std::index_sequence_for<A...>{});
        }
    };

    template <class T> static void takeArgs(Code::Call call, const void* captured, const void* input) {
        take(call, captured, *static_cast<const Args*>(input), T{});
    }
    template <class... A> static void take(Code::Call call, const void* captured, Args args, Types<A...>) {
        [&]<size_t... I>(std::index_sequence<I...>) {
            Code::run<A...>(call, captured, Taken<std::remove_cvref_t<A>>::from(args, I)...);
        }
        (std::index_sequence_for<A...>{});
    }

    Callback later(const Code& code);
    static void wait(int delay, bool repeat, bool frames, Callback callback);
    static void forget(const Callback& callback);

    void hearsUntil(double asked);

    std::shared_ptr<double> life_;  // when something must have been asked so that it hears the answer
    bool ended_ = false;
};

// Tells everyone who listens, before it returns. They get copies: a listener may change what the values came from.
void raiseEvent(Event event, const void* const* values);
template <class... T> void SendEvent(EventOf<T...> event, std::type_identity_t<T>... values) {
    const void* const each[] = {&values..., nullptr};
    raiseEvent(event, each);
}
// An optional at the end may be left out.
template <class T> inline constexpr bool isOptional = false;
template <class T> inline constexpr bool isOptional<std::optional<T>> = true;
template <size_t given, class... T>
concept MayEnd = given < sizeof...(T) && isOptional<std::tuple_element_t<given, std::tuple<T...>>>;
template <class... T, class... Given>
requires MayEnd<sizeof...(Given), T...>
void SendEvent(EventOf<T...> event, Given&&... given) { SendEvent(event, std::forward<Given>(given)..., std::nullopt); }
void removeEvent(Event event);
void removeAllEvents();

// Takes over what others will share. When the last of them lets go it is silent at once, and dies when the frame ends.
std::shared_ptr<Owner> hold(Owner* made);
void buryDead();

template <class T, class... A> std::shared_ptr<T> make(A&&... a) {
    if constexpr (sizeof...(A) == 0) static_cast<void>(isUsed<T>);
    return std::static_pointer_cast<T>(hold(new T(std::forward<A>(a)...)));
}
