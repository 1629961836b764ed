#pragma once

// How the player wants the game to be drawn on this device, and the room that the device itself takes.
struct DisplaySettings {
    // What stands at the left or right edge keeps so far from it, in units of the canvas: a wide display has a notch.
    static int getOff();

    // How finely the world is drawn: 1 to 3.
    static int getPidIndex();
    static void setPidIndex(int quality);
    // Effects of the scenes. Weak devices begin without them.
    static bool getShowSceneEff();
    static void setShowSceneEff(bool on);
    static void changeRun_num(bool on);  // the finer way to run
    static bool getFps();                // 60 frames a second, or 30
    static void setFps(bool high);

    // As they were left, for a session that begins.
    static void apply();
};
