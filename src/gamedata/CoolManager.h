#pragma once
#include "base/callback.h"
#include "base/owner.h"

#include <map>
#include <optional>

// The cooldowns of items and skills: the times during which they can't be used again. `cid` is the id of the item or
// skill.
struct CoolManager : Owner {
    // Starts a cooldown. If one is running, it begins anew.
    void StartCool(int32_t cid, double milliseconds);
    // Calls `draw` in each frame with the elapsed part of the cooldown, from 0 to 1. The last call has 1 or more.
    // Returns false, and never calls `draw`, when no cooldown is running.
    bool show(int32_t cid, Callback draw);
    // Ends a cooldown before its time.
    void clearCool(int32_t cid);

    bool isCool(int32_t cid) const { return running_.contains(keyOf(cid)); }
    // Whether a healing potion has a cooldown. Then no other healing potion can be used either.
    bool isCool1() const;
    // The remaining milliseconds; 0 without a cooldown.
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
