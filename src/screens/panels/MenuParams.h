#pragma once
#include <any>
#include <cstdint>
#include <string>

// The tag for opening a window of activities with this one selected.
struct ActivityTag {
    int32_t hid;
};

// A request to UIopenManager::Open: Open({"beibao"}), Open({.type = "beibao", .index = 2}).
struct MenuParams {
    enum Action {
        ACTION_AUTO,  // closes the panel if it is open, or else opens it
        OPEN,
        CLOSE
    };
    std::string type;  // the panel's key
    int index = 0;     // its tab
    int action = ACTION_AUTO;
    std::any tag = {};          // further data, which the panel finds in its own `tag`
    bool _isCloseOther = true;  // closes all other panels
};
