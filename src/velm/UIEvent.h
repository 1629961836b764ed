#pragma once
#include "base/listeners.h"

#include <map>

// The events of components. Touches and the mouse cause the same events: a tap is a click.
enum class UIEvent : uint8_t {
    click,
    doubleClick,
    mouseDown,
    mouseUp,
    mouseMove,
    mouseWheel,
    rollOver,
    rollOut,
    dragDrop,
    dragComplete,
    change,
    select,
    resize,
    focusIn,
    focusOut,
    showTip,
    hideTip,
    DialogClose
};

// The listeners of a component, by event.
class Signals {
public:
    void add(UIEvent event, Callback callback) { listeners_[event].add(std::move(callback)); }
    void remove(UIEvent event, const Callback& callback);
    bool has(UIEvent event) const;
    template <class... T> void send(UIEvent event, const T&... values) {
        auto listeners = listeners_.find(event);
        if (listeners != listeners_.end()) listeners->second.send("listener of a component", values...);
    }

private:
    std::map<UIEvent, Listeners> listeners_;
};
