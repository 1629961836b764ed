#pragma once
#include "base/callback.h"
#include "base/owner.h"

#include <map>
#include <optional>

// The cooldowns of items and skills: the times during which they can't be used again. `cid` is the id of the item or
// skill.
struct CoolManager : Owner {
    // Starts the cooldown of an item or skill. If it has already begun, it starts anew.
    void StartCool(int32_t cid, double milliseconds);
    // Shows a running cooldown: calls `draw` in each frame with the elapsed part of it, from 0 to 1. The last call gets
    // 1 or more. If the item or skill has no cooldown now, the result is false and `draw` is never called.
    bool show(int32_t cid, Callback draw);
    // Ends the cooldown of an item or skill early, so that it can be used again at once.
    void clearCool(int32_t cid);

    bool isCool(int32_t cid) const { return running_.contains(keyOf(cid)); }
    // Whether a healing potion has a cooldown. Then no other healing potion can be used either.
    bool isCool1() const;
    // Returns how many milliseconds the cooldown of an item or skill still lasts; 0 if it can be used now.
    double timeover(int32_t cid) const;
    // Whether an item is a healing potion.
    static bool autoHuifu(int32_t cid);

    // The state of a cooldown, for scripts. Empty when none is running.
    struct Progress {
        int32_t cid = 0;
        double time = 0, cool = 0;  // the start and the length in milliseconds
        double percent = 0;         // the elapsed part, up to 1
        double timeover = 0;        // the remaining milliseconds
    };
    std::optional<Progress> isCoolobjs(int32_t cid) const;

private:
    struct Cooling {
        double start = 0, length = 0;
        Callback draw;
    };
    static int32_t keyOf(int32_t cid);
    void step();

    std::map<int32_t, Cooling> running_;
};
