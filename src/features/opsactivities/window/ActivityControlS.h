#pragma once
#include "features/opsactivities/window/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/replication/events.h"

#include <set>

// Whether a reward can be had.
struct ActivityUtil {
    enum State { Unreached, Claimable, Done, Reached };
    static State getState(const ActivityVO& activity, const ActivityItemOV& row);
    // What can be had stands first, and what is done last.
    static int placeOf(State state) { return state == Claimable ? 0 : state == Done ? 2 : 1; }
    // The player has all that the row wants.
    static bool jiziDuiHuan(const ActivityItemOV& row);
    static bool isClaimable(const ActivityVO& activity);
    // A few draw the eye only until the player has looked at them.
    static constexpr int32_t once[] = {ActivityVO::Hints, 702, ActivityVO::FinalBoss, 704, 705, ActivityVO::Goddess};
    static bool isNew(const ActivityVO& activity);
    // From when to when it runs.
    static std::string period(const ActivityVO& activity, bool showSeconds = true);
};

// Keeps the activities that the operator runs, and claims what they give.
class ActivityControlS : public BaseControl {
public:
    ActivityControlS();
    void start() override { SendEvent(Events::houtaihuodong_duanxian); }

    std::vector<ActivityVO> arr;        // in the server's order
    std::vector<ActivityVO> bossData;   // those that the window of bosses shows
    std::vector<ActivityVO> apart;      // those with a window and a button of their own
    std::string buttonSkin, titleSkin;  // of the window's button and of itself, where the operator gives them
    const ActivityVO* find(int32_t type) const;
    ActivityVO* withId(int32_t id);  // nothing when it doesn't run, or has a window of its own
    // Those of the ordinary window, or of the one for festivals.
    std::vector<ActivityVO> shown(bool isFestive) const;
    bool hasDot(bool isFestive = false) const;
    bool isClaimable(int32_t id);
    bool isSeen(int32_t type) const { return seen_.contains(type); }
    void see(int32_t type);
    void changed();  // whether something of them can be had may be another by now

private:
    void listCame(const ActivityVOList& list);
    void awarded(const std::vector<ItemCount>& items, const Asked<ActivityAward>& claim);
    void tellDrawn(const ActivityAward& claim, const std::vector<ItemCount>& items);
    void closeShop(int32_t id);
    void progressed(const ActivityProgress& progress);
    void stocked(const ActivityStock& stock);

    std::set<int32_t> seen_;
};
