#pragma once
#include "features/opsactivities/window/messages.h"
#include "net/BaseControl.h"
#include "session/session.h"

#include <map>

// Whether a reward can be had.
struct ActivityUtil {
    enum State { Unreached, Claimable, Done, Reached };
    static State getState(const ActivityVO& activity, const ActivityItemOV& row);
    // The player has all that the row wants.
    static bool jiziDuiHuan(const ActivityItemOV& row);
    static bool isClaimable(const ActivityVO& activity);
};

// Keeps the activities that the operator runs, and claims what they give.
class ActivityControlS : public BaseControl {
public:
    ActivityControlS();
    void start() override { SendEvent("houtaihuodong_duanxian"); }

    std::vector<ActivityVO> arr;  // in the server's order
    bool hasDot() const;

private:
    void listCame(const ActivityVOList& list);
    void awarded(const std::vector<ActivityItem>& items);
    void tellDrawn(const std::vector<ActivityItem>& items) const;
    void progressed(const ActivityProgress& progress);
    void changed();

    ActivityAward last_{};
};
