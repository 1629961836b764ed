#pragma once
#include <string_view>
#include <utility>

// Whether a function that refuses something shows the player a message with the reason. Code that only checks whether
// something is possible, perhaps several times a second, passes Silently.
enum Tell : bool { Silently, Aloud };

// While an object of this class exists, a function that refuses something doesn't show the player the reason, even with
// Aloud. The game creates one while it asks the same question again in the background, to see whether an open question
// to the player, for example one with a price, is still correct.
struct Quietly {
    Quietly() { ++all; }
    ~Quietly() { --all; }
    static inline int all = 0;
};

// While an object of this class exists, the game only evaluates whether to show a red dot, a mark or a button. This
// happens several times a second, so it is an error to show the player a message or to send the server a command.
struct OnlyLooks {
    [[nodiscard]] OnlyLooks() { ++all; }
    ~OnlyLooks() { --all; }
    // Called by all functions that show a message or send a command. Logs an error if that isn't allowed now.
    static void told(std::string_view what) {
        if (all) complain(what);
    }
    // Allows commands and messages again while it exists. An object that is created on first use may ask the server for
    // its data, even if a mere evaluation was the first to need the object.
    struct ButMakes {
        const int looking = std::exchange(all, 0);
        ~ButMakes() { all = looking; }
    };

private:
    static void complain(std::string_view what);
    static inline int all = 0;
};
