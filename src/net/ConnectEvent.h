#pragma once
#include "base/listeners.h"

// Something that happens to a connection or to the manager of the login, and who listens for it:
// connection.connectError.add(then(&WebMain::onConnectionError)).
class ConnectEvent {
public:
    explicit ConnectEvent(const char* name) : name_(name) {}
    void add(Callback listener) { listeners_.add(std::move(listener)); }
    void remove(const Callback& listener) { listeners_.remove(listener); }
    bool heard() const { return !listeners_.empty(); }
    template <class... T> void send(const T&... values) {
        if (heard()) listeners_.send(name_, values...);
        else unhandled();
    }

private:
    void unhandled() const;

    const char* name_;
    Listeners listeners_;
};
