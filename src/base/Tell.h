#pragma once
#include <string_view>
#include <utility>

// Whether who is refused hears why. What is asked again and again asks silently.
enum Tell : bool { Silently, Aloud };

// While one lives nobody tells the player why something is refused: what he reads is only looked at again.
struct Quietly {
    Quietly() { ++all; }
    ~Quietly() { --all; }
    static inline int all = 0;
};

// While one lives the game only looks, for a dot, a mark or a button of the bar. Who tells the player or the server
// something then would do it several times a second.
struct OnlyLooks {
    [[nodiscard]] OnlyLooks() { ++all; }
    ~OnlyLooks() { --all; }
    // Said by all that tells them something.
    static void told(std::string_view what) {
        if (all) complain(what);
    }
    // What is made on first use asks the server for what it needs, whoever has come to need it.
    struct ButMakes {
        const int looking = std::exchange(all, 0);
        ~ButMakes() { all = looking; }
    };

private:
    static void complain(std::string_view what);
    static inline int all = 0;
};
