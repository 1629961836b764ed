#pragma once
#include "base/callback.h"
#include "base/owner.h"

#include <map>
#include <optional>

// What can't be used again yet: items by their ids in the catalogue, and skills.
struct CoolManager : Owner {
    void StartCool(int32_t cid, double milliseconds);  // again from now on
    // `draw` hears each frame which part is over; 1 or more is the last word. False when it can be used already.
    bool show(int32_t cid, Callback draw);
    void clearCool(int32_t cid);  // as if its time had passed

    bool isCool(int32_t cid) const { return running_.contains(keyOf(cid)); }
    bool isCool1() const;                // some healing potion: they all wait for one another
    double timeover(int32_t cid) const;  // milliseconds that are left, else 0
    static bool autoHuifu(int32_t cid);  // a healing potion

    // For scripts: how far it is; nothing when it can be used already.
    struct Progress {
        int32_t cid = 0;
        double time = 0, cool = 0;         // its start and its length in milliseconds
        double percent = 0, timeover = 0;  // the part that is over, up to 1, and the milliseconds that are left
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
