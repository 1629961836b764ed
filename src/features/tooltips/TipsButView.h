#pragma once
#include "screens/hooks.h"

// The actions that the player can choose in the tip of an item. Some actions depend on the place where the item lies
// and on the open windows: Put moves the item into the warehouse, the guild's warehouse or a trade.
struct TipsButView {
    enum Action { Use, Wear, TakeOff, Put, Take, Split, Destroy, Drop, Sell, Smelt, Dismantle };

    // The actions for an item, in the order of the buttons. `use` is the action for using it: Use or Wear.
    static std::vector<Action> actions(const Hooks::Item& item, Action use = Use);
    static const char* label(Action action);
    // Whether the player chooses how many items of the stack the action is for. Other actions are for the whole stack.
    static bool asksCount(Action action);
    // Returns true if the action isn't possible, and tells the player why.
    static bool refuses(Action action, const Hooks::Item& item, int32_t count);
    static void act(Action action, const Hooks::Item& item, int32_t count);

    static bool isInBag(const DragVO& item);
    static bool isWorn(const DragVO& item);
};
