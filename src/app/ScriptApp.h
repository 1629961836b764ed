#pragma once

// Scripts that the package brings along. Each class lies in "assets/script/NAME.as", the layouts of its windows in
// "assets/script/xml". A class of a script stands in for the game's own one of its name; "ScriptMain" runs at the
// start.
struct ScriptApp {
    static void start();
};
// The game's events, and functions that only scripts call.
void addForScripts();
