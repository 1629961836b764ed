#pragma once

struct Device {
    // Has to be called once a frame. Runs the callbacks for web requests, for sounds and music that have ended, and for
    // the channel's module, and takes new sound from the microphone.
    static void poll();
};
