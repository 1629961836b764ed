/*
 * Keeps the team as shared records by id, so a rank changed in one shows in the next values().
 */
#include "gamedata/TeamDataManager.h"

#include "base/maps.h"
#include "gamedata/events.h"
#include "gamedata/UserData.h"

void TeamDataManager::isTeam(bool on) {
    isTeam_ = on;
    PlayerData& me = myself();
    if (on) return add({std::shared_ptr<void>(), &me});  // a pointer to his own record, which it doesn't own
    // His own record outlives the team, so clear() alone would leave these set.
    me.teamKind = TeamNone;
    me.teamId = 0;
    me.teamname.clear();
    me.hlvl = me.nhlvl = 0;
    clear();
}

UsData* TeamDataManager::getData(int64_t id) const { return valueIn(members_, id).get(); }

std::vector<std::shared_ptr<const UsData>> TeamDataManager::values() const {
    std::vector<std::shared_ptr<const UsData>> members;
    // The map runs by id: 3, 5 and 9 with 5 leading give 5, 3, 9.
    for (const auto& [id, member] : members_)
        members.insert(member->leader() ? members.begin() : members.end(), member);
    return members;
}

void TeamDataManager::add(std::shared_ptr<UsData> member) { members_.try_emplace(member->id, std::move(member)); }

// Changes this member only; a former leader needs his own call.
void TeamDataManager::chageTeamKind(int64_t id, int32_t kind) {
    UsData* member = getData(id);
    if (!member) return;
    member->teamKind = kind;
    SendEvent(Events::team_stateupdate);
}
