#pragma once

// The settings for the quality of the picture. They are stored on the device, because they depend on how fast it is.
struct DisplaySettings {
    // The resolution in which the scene is drawn, from 1 (low) to 3 (high).
    static int getPidIndex();
    static void setPidIndex(int quality);
    // Whether the decorative effects of scenes are shown. On slow devices they are off until the player switches them
    // on.
    static bool getShowSceneEff();
    static void setShowSceneEff(bool on);
    static void changeRun_num(bool on);  // whether running is animated with twice as many frames
    static bool getFps();                // whether 60 frames are drawn in a second, or only 30
    static void setFps(bool high);

    // Applies the stored settings. Called at the beginning of a session.
    static void apply();
};
