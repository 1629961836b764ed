#pragma once
#include "base/owner.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/events.h"

#include <string>

// What the rules of the game ask of its screens. Those enter their answer in their own files:
//   const bool entered = (Prompts::alert = Alert, true);
struct Prompts {
    // A short text that passes by.
    static inline void (*alert)(const std::string& text) = [](const std::string&) {};
    // What the player got or lost: a line in the list that grows beside the scene.
    static inline void (*received)(const std::string& text) = [](const std::string&) {};
    // A sentence that ends a chapter of the main line.
    static inline void (*taskInfo)(const std::string& text) = [](const std::string&) {};
    // Where one gets more of something, see the table "chanchu".
    static inline void (*showKuaiJie)(const std::string& resource) = [](const std::string&) {};
    static inline void (*openPanel)(const std::string& key, int tab) = [](const std::string&, int) {};
    // Offers to buy so many ingots.
    static inline void (*recharge)(int64_t ingots) = [](int64_t) {};
    // Goes where a link leads, as texts and tables write it.
    static inline void (*exeStr)(const std::string& link) = [](const std::string&) {};
    // Travels to a place at once. Until somebody knows how, the player walks.
    static inline void (*Fly)(const AutoRouteVO& place) = [](const AutoRouteVO& place) {
        SendEvent(Events::player_automove, place);
    };
    // Travels by a station of the table "post".
    static inline void (*chuansong)(int32_t station, int32_t place) = [](int32_t, int32_t) {};
};
