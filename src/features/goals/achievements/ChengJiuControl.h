#pragma once
#include "features/goals/achievements/messages.h"
#include "gamedata/ItemDataManager.h"
#include "net/BaseControl.h"
#include "screens/Goal.h"
#include "script/session.h"

// Keeps the player's achievements (成就) and their rewards. Achievements also bring points. With enough points the
// player can raise his medal.
class ChengJiuControl : public BaseControl {
public:
    ChengJiuControl();
    void start() override { getData(); }

    void getData() { con.Send(listAchievements); }
    // Claims a reward. With 0 for `subtype` and `id` this is the reward of the whole category.
    void getChengjiuAward(int32_t category, int32_t subtype, int32_t id) {
        con.Send(claimAchievement, category, subtype, id);
    }

    // Sets the progress of an achievement; -1 if it is done. If `subtype` is 0, this sets the state of the category's
    // reward instead.
    void upDateState(int32_t category, int32_t subtype, int32_t id, int64_t progress, int32_t state);

    // Null if the server has sent nothing about this achievement.
    const AchievementState* stateOf(int32_t category, int32_t subtype, int32_t id) const;
    int32_t awardState(int32_t category) const;
    // Whether the player can claim the reward of an achievement in this category.
    bool hasWaiting(int32_t category) const;
    // Whether the player can claim any reward in this category: that of an achievement, or that of the category itself.
    bool isWaiting(int32_t category) const;
    bool tishi() const;  // whether the player can claim a reward in any category
    // The progress with the first category whose reward the player hasn't taken, for the list of tasks on the main
    // screen. Nothing when he has taken all of them.
    std::optional<GoalState> goal() const;

    static constexpr int32_t medalPart = 19;                             // the body part on which the medal is worn
    static ItemDataManager::Equip medal() { return wornAt(medalPart); }  // null if the player has none yet
    static const Value& medalRow();  // the row of the worn medal, with the points for the next one
    bool tishi_xunzhang() const;     // the player can get the first or a better medal
    // Asks the server for the next medal. `id` is the medal that the player wears, or medalPart if he has none.
    void upXunZhuang(int32_t id) { con.Send(raiseMedal, id); }

    Achievements all;

private:
    void listCame(const Achievements& achievements);
    void pointsCame(int32_t points);
    void completed(const AchievementProgress& progress);
    void changed();
};
