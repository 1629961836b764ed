#pragma once
#include "base/Hook.h"
#include "base/owner.h"
#include "gamedata/AutoRouteVO.h"

#include <string>

// Functions of the user interface and of the scene that the code in this folder calls, although it mustn't include
// their headers. They are implemented in higher folders:
//   const Answer toasts(Prompts::alert, Alert);
struct Prompts {
    // Shows a short message, which disappears by itself.
    static inline Hook<void(const std::string& text)> alert{"alert"};
    // Adds a line to the list beside the scene that tells what the player has got or lost.
    static inline Hook<void(const std::string& text)> received{"received"};
    // Shows the text at the end of a chapter of the main story.
    static inline Hook<void(const std::string& text)> taskInfo{"taskInfo"};
    // Shows where the player can get more of a resource. `resource` is the key of a row in the table "chanchu".
    static inline Hook<void(const std::string& resource)> showKuaiJie{"showKuaiJie"};
    static inline Hook<void(const std::string& key, int tab)> openPanel{"openPanel"};
    // Tells the player that he needs this number of ingots, and offers to buy them.
    static inline Hook<void(int64_t ingots)> recharge{"recharge"};
    // Follows a link as texts and tables contain it: it opens a window or leads the player to a place.
    static inline Hook<void(const std::string& link)> exeStr{"exeStr"};
    // Takes the player to a place at once, without walking.
    static inline Hook<void(const AutoRouteVO& place)> Fly{"Fly"};
    // Takes the player to one of the places of a station in the table "post".
    static inline Hook<void(int32_t station, int32_t place)> chuansong{"chuansong"};
};
