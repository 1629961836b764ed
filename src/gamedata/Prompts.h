#pragma once
#include "base/Hook.h"
#include "base/owner.h"
#include "gamedata/AutoRouteVO.h"

#include <string>

// What the rules of the game ask of its screens. Those enter their answer in their own files:
//   const Answer toasts(Prompts::alert, Alert);
struct Prompts {
    // A short text that passes by.
    static inline Hook<void(const std::string& text)> alert{"alert"};
    // What the player got or lost: a line in the list that grows beside the scene.
    static inline Hook<void(const std::string& text)> received{"received"};
    // A sentence that ends a chapter of the main line.
    static inline Hook<void(const std::string& text)> taskInfo{"taskInfo"};
    // Where one gets more of something, see the table "chanchu".
    static inline Hook<void(const std::string& resource)> showKuaiJie{"showKuaiJie"};
    static inline Hook<void(const std::string& key, int tab)> openPanel{"openPanel"};
    // Offers to buy ingots: so many are needed.
    static inline Hook<void(int64_t ingots)> recharge{"recharge"};
    // Goes where a link leads, as texts and tables write it.
    static inline Hook<void(const std::string& link)> exeStr{"exeStr"};
    // Travels to a place at once.
    static inline Hook<void(const AutoRouteVO& place)> Fly{"Fly"};
    // Travels by a station of the table "post".
    static inline Hook<void(int32_t station, int32_t place)> chuansong{"chuansong"};
};
