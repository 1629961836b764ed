#pragma once
#include "features/goals/achievements/messages.h"
#include "net/BaseControl.h"
#include "session/session.h"

// What the player has achieved, and what he may take for it.
class ChengJiuControl : public BaseControl {
public:
    ChengJiuControl();

    void getData() { con.Send(102504); }
    // Group and entry are 0 for the reward of the whole category.
    void getChengjiuAward(int32_t category, int32_t subtype, int32_t id) { con.Send(102505, category, subtype, id); }

    // Null when the server hasn't told of it.
    const AchievementState* stateOf(int32_t category, int32_t subtype, int32_t id) const;
    int32_t awardState(int32_t category) const;
    bool isWaiting(int32_t category) const;  // something in it can be taken
    bool tishi() const;

    Achievements all;
};
