#pragma once
#include "base/callback.h"
#include "base/value.h"

#include <string>

// A channel's module that is a script: the class SDKMain in the folder "script" of a folder of the package. It is made
// with what it has to know, as an object; "status" in it is the function by which it answers: status("PayLogin", {code:
// 1}). It has init(), login() and dispose(), and the object that its getSDK() gives has a method for each other action.
struct PayPlugin {
    // False when this folder has no such script.
    static bool init(const std::string& folder, const Value& settings, const Callback& status);
    // False when no plug-in runs.
    static bool tell(std::string_view action, const Value& params);
};
