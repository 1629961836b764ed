#pragma once
#include "screens/hooks.h"

// What one can do with the item of a tip. The same action does what the place of the item asks for.
struct TipsButView {
    enum Action { Use, Wear, TakeOff, Put, Take, Split, Destroy, Drop, Sell, Smelt, Dismantle };

    // For an item that isn't worn: into the store that is open, or else what one does with it.
    static std::vector<Action> actions(const Hooks::Item& item, Action use = Use);
    static const char* label(Action action);
    // A store takes so many of a stack and gives them back; everything else takes all, and a trade gives back all.
    static bool asksCount(Action action);
    // Tells the player why not; else it can be done.
    static bool refuses(Action action, const Hooks::Item& item, int32_t count);
    static void act(Action action, const Hooks::Item& item, int32_t count);

    static bool isInBag(const DragVO& item);
    static bool isWorn(const DragVO& item);
};
