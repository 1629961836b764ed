#pragma once
#include "base/owner.h"
#include "gamedata/Cell.h"

class Effect;

// What flies from one who strikes to his target.
class ArrowEffect : public Owner {
public:
    // Calls when it arrives: at once when the target is near.
    static void play(int32_t skill, MapPoint from, MapPoint to, Callback reached);

    ArrowEffect(int32_t skill, MapPoint from, MapPoint to, double time, Callback reached);

private:
    void fly();

    std::shared_ptr<Effect> effect_;
    std::shared_ptr<ArrowEffect> self_;  // until it has arrived
    MapPoint from_, to_;
    double start_, time_;
    Callback reached_;
};
