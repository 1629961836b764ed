#pragma once
#include "base/callback.h"
#include "base/event.h"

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
    std::weak_ptr<void> life();

    // Listens to an event. Doing it again changes nothing.
    template <class F> void addEvent(Event event, F f) {
        listen(event, Code(f, &Owner::takeArgs<Strict, typename Signature<F>::Taken>));
    }
    template <class C, class... A> void addEvent(Event event, void (C::*method)(A...)) {
        addEvent(event, Method<C, A...>{static_cast<C*>(this), method});
    }

    // For whoever calls back later: then([this] { ... }) or then(&BagView::redraw).
    template <class F> Callback then(F f) {
        return later(Code(f, &Owner::takeArgs<Lenient, typename Signature<F>::Taken>));
    }
    template <class C, class... A> Callback then(void (C::*method)(A...)) {
        return then(Method<C, A...>{static_cast<C*>(this), method});
    }

    // Timers go by their code: asking again replaces the time. Less than 1 runs it at once.
    template <class F> void doOnce(int milliseconds, F f) { wait(milliseconds, false, false, then(f)); }
    template <class F> void doLoop(int milliseconds, F f) { wait(milliseconds, true, false, then(f)); }
    template <class F> void doFrameOnce(int frames, F f) { wait(frames, false, true, then(f)); }
    template <class F> void doFrameLoop(int frames, F f) { wait(frames, true, true, then(f)); }
    template <class F> void clearTimer(F f) { forget(then(f)); }

private:
    enum Count { Strict, Lenient };  // whether more arguments than parameters are a mistake

    template <Count count, class T> static void takeArgs(Code::Call call, const void* captured, const void* input) {
        take<count>(call, captured, *static_cast<const Args*>(input), T{});
    }
    template <Count count, class... A> static void take(Code::Call call, const void* captured, Args args, Types<A...>) {
        if (count == Strict && args.size() > sizeof...(A)) wrongArgument(Arg::of<void>, &args[sizeof...(A)]);
        [&]<size_t... I>(std::index_sequence<I...>) {
            Code::run<A...>(call, captured, Taken<std::remove_cvref_t<A>>::from(args, I)...);
        }
        (std::index_sequence_for<A...>{});
    }

    void listen(Event event, const Code& code);
    Callback later(const Code& code);
    static void wait(int delay, bool repeat, bool frames, Callback callback);
    static void forget(const Callback& callback);

    std::shared_ptr<void> life_;
    bool ended_ = false;
};

void SendEventArgs(Event event, Args args);

// Tells everyone who listens, before it returns. They get copies: a listener may change what the arguments came from.
template <class... T> void SendEvent(Event event, T... values) {
    const Arg args[] = {Arg::to(values)..., {}};
    SendEventArgs(event, {args, sizeof...(T)});
}
void removeEvent(Event event);
void removeAllEvents();

// Takes over what others will share. When the last of them lets go it is silent at once, and dies when the frame ends.
std::shared_ptr<Owner> hold(Owner* made);
void buryDead();

template <class T, class... A> std::shared_ptr<T> make(A&&... a) {
    return std::static_pointer_cast<T>(hold(new T(std::forward<A>(a)...)));
}
