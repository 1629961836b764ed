#pragma once
#include "base/maps.h"
#include "base/owner.h"

#include <map>

// Features that the player unlocks one by one.
struct JionPanel : Owner {
    struct Feature {
        int32_t id = 0, isL = 0;  // 1 once it is unlocked
    };
    void setZuoShang(Feature feature) { features_[feature.id] = feature; }
    bool isUnlocked(int32_t id) const { return valueIn(features_, id).isL == 1; }
    bool isLeft(int32_t id) const { return features_.contains(id) && !isUnlocked(id); }  // as the server has told
    const std::map<int32_t, Feature>& all() const { return features_; }
    void dispose() { features_.clear(); }  // only scripts forget them
    bool isReady(int32_t id) const;        // he has reached the goal of it, and can unlock it now

private:
    std::map<int32_t, Feature> features_;
};
