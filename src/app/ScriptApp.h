#pragma once

// Loads the scripts of the package. The file "assets/script/NAME.as" contains the class NAME, and "assets/script/xml"
// the layouts of the scripts' windows. A script's class replaces or extends the game's class of the same name.
struct ScriptApp {
    // Loads all scripts, and creates an object of the class "ScriptMain" if there is one.
    static void start();
};
// Defines the game's events, functions and settings for scripts.
void addForScripts();
