#pragma once
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/messages.h"

#include <map>

class Thing;

// Who fights for which camp in the scene, and whom the player's team follows there; 0 is none.
class WarVar : public BaseControl {
public:
    WarVar();

    int32_t myCamp = 0;
    int32_t getCamp(int64_t role) const;
    bool inMyCamp(int64_t role) const { return getCamp(role) == myCamp; }
    // A player of his own camp, or a companion of one.
    bool isOfTeam(const Thing& thing) const;
    // Takes the place of what was known of the others.
    void setCamps(const std::vector<CampOfRole>& camps);
    int64_t leader() const { return leader_; }
    void setLeader(int64_t role);
    void clear();

private:
    std::map<int64_t, int32_t> dicCamps_;
    int64_t leader_ = 0;
};
