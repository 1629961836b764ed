#pragma once
#include "base/maps.h"
#include "base/owner.h"

#include <map>

// The features of the game that a new player unlocks one after the other.
struct JionPanel : Owner {
    struct Feature {
        int32_t id = 0;   // the id of its row in the table "goal"
        int32_t isL = 0;  // 1 if the player has unlocked it
    };
    void setZuoShang(Feature feature) { features_[feature.id] = feature; }
    bool isUnlocked(int32_t id) const { return valueIn(features_, id).isL == 1; }
    // Whether the player can still unlock this feature. The result is false if he has unlocked it, and also if the
    // server hasn't sent it.
    bool isLeft(int32_t id) const { return features_.contains(id) && !isUnlocked(id); }
    const std::map<int32_t, Feature>& all() const { return features_; }
    void dispose() { features_.clear(); }  // only called by scripts
    // Whether the player has reached the level for the feature, so that he can unlock it now.
    bool isReady(int32_t id) const;

private:
    std::map<int32_t, Feature> features_;
};
