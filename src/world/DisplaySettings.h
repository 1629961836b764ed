#pragma once

// How the player wants the game to be drawn on this device.
struct DisplaySettings {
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
