#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

namespace demo {

class Server;

// The timers of the server, see Server::after(). Characters, scenes and other objects are held weakly, and plain values
// are copied. A timer is known by its function and its parameters: setting it again only moves it to another time.
class Timers {
public:
    template <class F, class... T> void set(int64_t time, Server& server, F* function, T&... parameters) {
        // The name of the timer consists of the bytes of the function's address and of the parameters.
        std::string name;
        auto add = [&](auto part) { name.append(reinterpret_cast<const char*>(&part), sizeof part); };
        add(function);
        (add(identityOf(parameters)), ...);
        put(time, std::move(name), [&server, function, ... held = hold(parameters)] {
            // The pointers are null for objects that have ended. Then the function isn't called.
            auto run = [&](auto... pointers) {
                if (!(pointers && ...)) return;
                if constexpr (std::is_invocable_v<F, Server&, decltype(*pointers)...>) function(server, *pointers...);
                else function(*pointers...);
            };
            run(find(held)...);
        });
    }
    // Removes the next timer that is due and returns its function. The function is empty if no timer is due.
    std::function<void()> take(int64_t now);

private:
    struct Timer {
        std::string name;
        std::function<void()> run;
    };
    using TimersByTime = std::multimap<int64_t, Timer>;

    // Whether it is an object that can end before the timer is due, and not a plain value.
    template <class T> static constexpr bool isObject = requires(T& object) { object.weak_from_this(); };
    template <class T> static auto identityOf(T& parameter) {
        if constexpr (isObject<T>) return static_cast<const void*>(&parameter);
        else return parameter;
    }
    // A weak pointer to an object, or a copy of a value.
    template <class T> static auto hold(T& parameter) {
        static_assert(isObject<T> || (std::has_unique_object_representations_v<T> && !std::is_pointer_v<T>),
                      "a parameter must be a character, a scene, a thing or a plain value");
        if constexpr (isObject<T>)
            return std::weak_ptr<T>(std::shared_ptr<T>(parameter.weak_from_this().lock(), &parameter));
        else return parameter;
    }
    template <class T> static std::shared_ptr<T> find(const std::weak_ptr<T>& held) { return held.lock(); }
    template <class T> static const T* find(const T& value) { return &value; }

    // Adds a timer, and removes the one with the same name.
    void put(int64_t time, std::string name, std::function<void()> run);

    TimersByTime timers_;
    std::unordered_map<std::string, TimersByTime::iterator> byName_;
};

}  // namespace demo
