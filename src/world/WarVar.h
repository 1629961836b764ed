#pragma once
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/messages.h"

#include <map>

class Thing;

// The camps of the players in the current battle, and the leader whom the player's team follows.
class WarVar : public BaseControl {
public:
    WarVar();

    int32_t myCamp = 0;                   // the player's own camp; 0 for none
    int32_t getCamp(int64_t role) const;  // the camp of the player with this id; 0 for none
    bool inMyCamp(int64_t role) const { return getCamp(role) == myCamp; }
    // Whether the thing is a player of the same camp as the player himself, or the pet of such a player.
    bool isOfTeam(const Thing& thing) const;
    // Replaces the camps of all players.
    void setCamps(const std::vector<CampOfRole>& camps);
    int64_t leader() const { return leader_; }  // the id of the leader; 0 for none
    void setLeader(int64_t role);
    void clear();

private:
    std::map<int64_t, int32_t> camps_;  // the camps of the other players by their ids
    int64_t leader_ = 0;
};
