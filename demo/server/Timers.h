#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

namespace demo {

class Server;

// What a server does later, see Server::after(). Who ends meanwhile is held weakly, and plain values are kept. The same
// function for the same ones is one timer: whoever asks again and again only moves it.
class Timers {
public:
    template <class F, class... Given> void set(int64_t time, Server& server, F* function, Given&... given) {
        std::string name;
        auto add = [&](auto part) { name.append(reinterpret_cast<const char*>(&part), sizeof part); };
        add(function);
        (add(identity(given)), ...);
        put(time, std::move(name), [&server, function, ... held = hold(given)] {
            auto run = [&](auto... there) {
                if (!(there && ...)) return;
                if constexpr (std::is_invocable_v<F, Server&, decltype(*there)...>) function(server, *there...);
                else function(*there...);
            };
            run(find(held)...);
        });
    }
    // The next one that is due; nothing when none is.
    std::function<void()> take(int64_t now);

private:
    struct Timer {
        std::string name;
        std::function<void()> run;
    };
    using All = std::multimap<int64_t, Timer>;  // by the time

    template <class T> static constexpr bool ends = requires(T& one) { one.weak_from_this(); };
    template <class T> static auto identity(T& given) {
        if constexpr (ends<T>) return static_cast<const void*>(&given);
        else return given;
    }
    template <class T> static auto hold(T& given) {
        static_assert(ends<T> || (std::has_unique_object_representations_v<T> && !std::is_pointer_v<T>),
                      "give it characters, scenes, things and plain values");
        if constexpr (ends<T>) return std::weak_ptr<T>(std::shared_ptr<T>(given.weak_from_this().lock(), &given));
        else return given;
    }
    template <class T> static std::shared_ptr<T> find(const std::weak_ptr<T>& held) { return held.lock(); }
    template <class T> static const T* find(const T& value) { return &value; }

    void put(int64_t time, std::string name, std::function<void()> run);

    All all_;
    std::unordered_map<std::string, All::iterator> byName_;
};

}  // namespace demo
