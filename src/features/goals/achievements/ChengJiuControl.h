#pragma once
#include "features/goals/achievements/messages.h"
#include "gamedata/ItemDataManager.h"
#include "net/BaseControl.h"
#include "screens/Goal.h"
#include "script/session.h"

// What the player has achieved, and what he may take for it. A medal grows with his points.
class ChengJiuControl : public BaseControl {
public:
    ChengJiuControl();
    void start() override { getData(); }

    void getData() { con.Send(listAchievements); }
    // Group and entry are 0 for the reward of the whole category.
    void getChengjiuAward(int32_t category, int32_t subtype, int32_t id) {
        con.Send(claimAchievement, category, subtype, id);
    }

    // With -1 as its progress it is done. Without a subtype it's the state of the category's own reward.
    void upDateState(int32_t category, int32_t subtype, int32_t id, int64_t progress, int32_t state);

    // Null when the server hasn't told of it.
    const AchievementState* stateOf(int32_t category, int32_t subtype, int32_t id) const;
    int32_t awardState(int32_t category) const;
    bool hasWaiting(int32_t category) const;  // one of its achievements can be taken,
    bool isWaiting(int32_t category) const;   // or its own reward
    bool tishi() const;
    // The first category whose own reward isn't taken stands among the player's tasks.
    std::optional<GoalState> goal() const;

    static constexpr int32_t medalPart = 19;
    static ItemDataManager::Equip medal() { return wornAt(medalPart); }
    static const Value& medalRow();  // what the next one takes
    bool tishi_xunzhang() const;     // there is a better one for him
    void upXunZhuang(int32_t id) {
        con.Send(raiseMedal, id);
    }  // the part for the first one, else the one that he wears

    Achievements all;

private:
    void completed(const AchievementProgress& now);
    void changed();
};
