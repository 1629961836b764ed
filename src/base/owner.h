#pragma once
#include "base/callback.h"
#include "base/Class.h"
#include "base/event.h"

#include <tuple>

// The base class of all objects that listen to events or set timers. When an object ends, its event listeners, timers
// and other callbacks stop at once.
class Owner : public std::enable_shared_from_this<Owner> {
public:
    Owner() { ++living; }
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
    virtual ~Owner() { --living; }

    // The number of existing objects. If it is larger after a session than before, an object wasn't destroyed that
    // should have been.
    static inline int living = 0;

    // Called after the constructor, when other objects can already find this one. Initialization that uses objects
    // which may need this one belongs here.
    virtual void start() {}
    // Stops all listeners, timers and callbacks of this object, before it is deleted.
    void end();
    // Turns events and the server's answers on or off for this object. Its timers and the callbacks that then() has
    // returned keep working.
    void hears(bool on);
    // Turns events off, and also the answers to commands that are sent from now on. Answers to earlier commands still
    // arrive, so that a closed window can tell the player whether his purchase has succeeded.
    void hearsAnswers();
    // Returns a pointer that expires when this object ends. The number to which it points says which answers of the
    // server the object still gets, see the constructor of Callback.
    std::weak_ptr<const double> hearing();

    // Calls `f` for each event of this kind. `f` has the values of the event as parameters, or only the first of them.
    // Adding the same function again changes nothing.
    template <class... T, class F> void addEvent(EventOf<T...> event, F f) {
        listen(event, Code(f, &Hear<std::tuple<T...>, typename Signature<F>::Taken>::take));
    }
    template <class... T, class C, class... A> void addEvent(EventOf<T...> event, void (C::*method)(A...)) {
        addEvent(event, Method<C, A...>{static_cast<C*>(this), method});
    }
    template <class F> void addEvent(Event event, F f) { addEvent(EventOf<>{event}, f); }
    // Adds the function for several events, which must have the same values. A function without parameters can be added
    // for any events.
    template <class... T, class F> void addEvent(std::initializer_list<EventOf<T...>> events, F f) {
        for (EventOf<T...> event : events) addEvent(event, f);
    }
    template <class F> void addEvent(std::initializer_list<Event> events, F f) {
        for (Event event : events) addEvent(event, f);
    }

    // Returns a callback that other code can call later: then([this] { ... }) or then(&BagView::redraw).
    template <class F> Callback then(F f) { return later(Code(f, &Owner::takeArgs<typename Signature<F>::Taken>)); }
    template <class C, class... A> Callback then(void (C::*method)(A...)) {
        return then(Method<C, A...>{static_cast<C*>(this), method});
    }

    // Run a function once or repeatedly, after a number of milliseconds or frames. With less than 1 the function runs
    // at once and only once. Each function has one timer: setting it again replaces the previous one.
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

    std::shared_ptr<double> life_;  // null after end(). For the number see the constructor of Callback
    bool ended_ = false;
};

// SendEvent() calls all listeners of an event, and returns when they have run. The values are copied first, because a
// listener may change the variables from which they came.
void raiseEvent(Event event, const void* const* values);
template <class... T> void SendEvent(EventOf<T...> event, std::type_identity_t<T>... values) {
    const void* const each[] = {&values..., nullptr};
    raiseEvent(event, each);
}
// If the last value of an event is an std::optional, SendEvent() can be called without it.
template <class T> inline constexpr bool isOptional = false;
template <class T> inline constexpr bool isOptional<std::optional<T>> = true;
template <size_t given, class... T>
concept MayEnd = given < sizeof...(T) && isOptional<std::tuple_element_t<given, std::tuple<T...>>>;
template <class... T, class... Given>
requires MayEnd<sizeof...(Given), T...>
void SendEvent(EventOf<T...> event, Given&&... given) { SendEvent(event, std::forward<Given>(given)..., std::nullopt); }
void removeEvent(Event event);
void removeAllEvents();

// Returns a shared pointer that owns `made`. When the last copy of the pointer is gone, the object's callbacks stop at
// once. It is deleted by buryDead() at the end of the frame, because its own functions may still be running.
std::shared_ptr<Owner> hold(Owner* made);
void buryDead();

// Creates an object of a class that is derived from Owner, and returns a shared pointer to it. What happens when the
// last of these pointers is gone is explained at hold().
template <class T, class... A> std::shared_ptr<T> make(A&&... a) {
    if constexpr (sizeof...(A) == 0) static_cast<void>(isUsed<T>);
    return std::static_pointer_cast<T>(hold(new T(std::forward<A>(a)...)));
}
