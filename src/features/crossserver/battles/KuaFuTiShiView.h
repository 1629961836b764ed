#pragma once
#include <cstdint>

// Small windows with a countdown, for a player who is waiting for a match on a battleground. They close by themselves.
struct KuaFuTiShiView {
    enum Prompt {
        Waiting,  // the player is waiting for a match, and can cancel that
        Left,     // he has left a battleground
        Found     // a match was found; at the end of the countdown he is taken there
    };
    // Opens a window. If it is open already, its countdown goes on, now for this battleground.
    static void show(Prompt prompt, int32_t battleground = 0);
    // Whether the countdown before the player is taken to this battleground is running.
    static bool isFound(int32_t battleground);
    // Closes the windows `Waiting` and `Found`: the player isn't taken to a battleground any more.
    static void close();
};
