#pragma once
#include "base/callback.h"
#include "base/value.h"

#include <string>

// Runs a channel's module that is a script instead of a program. The script has a class SDKMain, and lies in the
// package, in the folder "script" of the module's folder. The constructor of SDKMain gets an object with information
// about the game. Its field "status" is a function by which the script sends its answers: status("PayLogin", {code:
// 1}). SDKMain has the methods init(), login() and dispose(). Its method getSDK() returns an object with a method for
// each other request.
struct PayPlugin {
    // Starts the script in this folder. Returns false if there is none. `settings` is the module's settings file, and
    // `status` gets the name of each answer and its content as a JSON text.
    static bool init(const std::string& folder, const Value& settings, const Callback& status);
    // Sends a request to the script. Returns false if no script is running.
    static bool tell(std::string_view action, const Value& params);
};
