#pragma once
#include "base/owner.h"

#include <vector>

class List;
class UIBase3D;

// A claim was answered: the activity, its row, and whether it was granted.
using ClaimEvent = EventOf<int32_t, int32_t, bool>;

namespace Events {

// The server has told of all activities anew: another day has begun, or the link was broken.
inline constexpr EventOf<> activitiesRenewed{"activitiesRenewed"};
// It has told of this one, and nobody has claimed anything.
inline constexpr EventOf<int32_t> activityChanged{"activityChanged"};

}  // namespace Events

// The activities of a group that run, as buttons, and beside them the page of the one that is chosen. Without any,
// `none` says so.
class ActivityMenu : public Owner {
public:
    // `claimed` tells this window that a claim was answered.
    ActivityMenu(List& buttons, UIBase3D& place, UIBase3D& none, ClaimEvent claimed);

    // Chooses the one that it shows already, or else the first one. Activities of which nothing is left may stay.
    void show(int32_t panelType, bool keepsOver = false);
    // For whom the window was opened; the first one, when this one isn't there.
    void select(int32_t hid);
    void refresh();
    void clears();  // the window closes
    bool isEmpty() const;

private:
    std::vector<int32_t> running() const;
    void choose(int index);
    void awarded(int32_t hid, int32_t row, bool claimed);
    void renewed();

    UIBase3D &place_, &none_;
    List& buttons_;
    UIBase3D* shown_ = nullptr;  // the session keeps it
    int32_t panelType_ = 0;
    bool keepsOver_ = false;
    std::vector<int32_t> listed_;
};
