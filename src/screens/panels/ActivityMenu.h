#pragma once
#include "base/owner.h"

#include <vector>

class List;
class UIBase3D;

// The server has answered when the player claimed a reward: the activity, its row, and whether he has got it.
using ClaimEvent = EventOf<int32_t, int32_t, bool>;

namespace Events {

// The server has sent the state of all activities again, because another day has begun or the connection was lost.
inline constexpr EventOf<> activitiesRenewed{"activitiesRenewed"};
// The state of one activity has changed without a claim by the player.
inline constexpr EventOf<int32_t> activityChanged{"activityChanged"};

}  // namespace Events

// Shows the running activities of one group as a list of buttons, and the page of the selected activity beside it.
class ActivityMenu : public Owner {
public:
    // The page is shown in `place`. `none` is a part of the layout that is visible when no activity is running.
    // `claimed` is the event after which the server has answered a claim in this window.
    ActivityMenu(List& buttons, UIBase3D& place, UIBase3D& none, ClaimEvent claimed);

    // Lists the activities of a group. The selected one stays selected; at first that is the first one. With
    // `keepsOver` the list also has activities in which the player has taken everything.
    void show(int32_t panelType, bool keepsOver = false);
    // Selects an activity, or the first one if this one isn't listed. 0 changes nothing.
    void select(int32_t hid);
    void refresh();
    void clears();  // call this when the window closes
    bool isEmpty() const;

private:
    std::vector<int32_t> running() const;
    void choose(int index);
    void stateChanged(int32_t hid, int32_t row, bool isClaimed);
    void renewed();

    UIBase3D &place_, &none_;
    List& buttons_;
    UIBase3D* shown_ = nullptr;  // the page, which belongs to the session
    int32_t panelType_ = 0;
    bool keepsOver_ = false;
    std::vector<int32_t> listed_;
};
