#pragma once
#include <any>
#include <cstdint>
#include <string>

// The tag of a window that shows one activity among others.
struct ActivityTag {
    int32_t hid;
};

// What is asked of the panel manager: Open({"beibao"}), Open({.type = "beibao", .index = 2}).
struct MenuParams {
    enum Action {
        ACTION_AUTO,  // closes the panel when it is shown, and shows it otherwise
        OPEN,
        CLOSE
    };
    std::string type;  // the panel's key
    int index = 0;     // its tab
    int action = ACTION_AUTO;
    std::any tag = {};          // for the panel, which finds it in its own `tag`
    bool _isCloseOther = true;  // as scripts know it
};
