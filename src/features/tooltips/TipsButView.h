#pragma once
#include "screens/hooks.h"

// What the buttons of tips say, and what they do. The same word does what the place of the item asks for.
struct TipsButView {
    // For an item that isn't worn: into the store that is open, or else what one does with it.
    static std::vector<std::string> actions(const Hooks::Item& item, const std::string& use);
    // A store takes so many of a stack; everything else takes all.
    static bool asksCount(const std::string& action);
    static void act(const std::string& action, const Hooks::Item& item, int32_t count);

    static bool isInBag(const DragVO& item);
    static bool isWorn(const DragVO& item);
};
