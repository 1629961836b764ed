#pragma once
#include <string>

struct Recording {
    std::string file;  // an FLV, which Sound and StreamPlayer play
    double seconds = 0;
};

// Records what the player says.
struct Microphone {
    // Begins anew. False when there is no microphone.
    static bool start();
    static Recording stop();

    // Once a frame: takes up what was said.
    static void poll();
};
