#pragma once
#include "base/owner.h"

#include <map>
#include <memory>
#include <vector>

struct UsData;

// The members of the player's team, including himself.
class TeamDataManager : public Owner {
public:
    enum Kind { TeamNone, TeamUser, TeamLeader };

    bool isTeam() const { return isTeam_; }
    void isTeam(bool on);

    bool contains(int64_t id) const { return members_.contains(id); }
    UsData* getData(int64_t id) const;
    // All members. The leader comes first.
    std::vector<std::shared_ptr<const UsData>> values() const;

    // Adds a player to the team. If he is already in it, nothing changes.
    void add(std::shared_ptr<UsData> member);
    void remove(int64_t id) { members_.erase(id); }
    void clear() { members_.clear(); }
    void chageTeamKind(int64_t id, int32_t kind);

private:
    std::map<int64_t, std::shared_ptr<UsData>> members_;
    bool isTeam_ = false;
};
