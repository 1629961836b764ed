#pragma once
#include "base/value.h"
#include "features/bosses/messages.h"
#include "net/BaseControl.h"

// The bosses of the open world, as the table "scene_elite" groups them, and when each comes back.
class BossTiaoZhanMangeS : public BaseControl {
public:
    BossTiaoZhanMangeS();

    enum Set : int32_t { Classic = 0, ForLevels = 4 };
    struct Entry {
        int32_t id;
        const Value* row;
        bool isKilled;  // everywhere
    };
    // Those that the player has not outgrown, in the order in which lists show them.
    std::vector<Entry> getDatarr(Set set) const;

    // When it comes back there, in seconds of the server; 0 while it lives.
    int32_t getDieTimeNum(int32_t boss, int32_t scene) const;
    // Whether the player is within these levels; or at least not above them.
    static bool bossCanlvl(const Value& levels);
    static bool bossReachLvl(const Value& levels);

private:
    std::vector<BossLife> allBossrrd_;
};
