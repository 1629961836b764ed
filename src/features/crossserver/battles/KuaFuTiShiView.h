#pragma once
#include <cstdint>

// What a player is told while he waits for a fight: small windows that count down and end by themselves.
struct KuaFuTiShiView {
    // He waits; he has left; a fight is found, and he is brought there.
    enum Prompt { Waiting, Left, Found };
    // One that is open already goes on counting, but for this battleground.
    static void show(Prompt prompt, int32_t battleground = 0);
    static bool isFound(int32_t battleground);  // he is about to be brought there
    // Nobody is brought anywhere any more.
    static void close();
};
