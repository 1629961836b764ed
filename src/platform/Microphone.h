#pragma once
#include <string>

struct Recording {
    std::string file;  // the content of an FLV file, which Sound can play
    double seconds = 0;
};

// Records voice messages.
struct Microphone {
    // Starts a new recording, and discards one that is still running. Returns false if there is no microphone.
    static bool start();
    // Returns the recording. It is empty if none was running.
    static Recording stop();

    // Has to be called once a frame: takes the new sound from the device.
    static void poll();
};
