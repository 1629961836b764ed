// Creating, deleting and choosing characters, and entering the game with one.
#include "Asked.h"
#include "Bag.h"
#include "Deeds.h"
#include "Fighter.h"
#include "Guilds.h"
#include "login/messages.h"
#include "OnCommand.h"
#include "Pace.h"
#include "screens/messages.h"
#include "Server.h"
#include "Team.h"

namespace roles {

using namespace demo;

constexpr size_t mostRoles = 2;
// Texts of refusals.
constexpr int32_t noSuchRole = -1, notPlayable = -1, listIsFull = -1102, nameIsTaken = -1103, tooManyNewcomers = -1104,
                  leadsGuild = -2607;

// The character at a place of the account's list, which shows only those of the server that the player has chosen.
std::shared_ptr<Role> roleAt(const Account& account, int32_t index) {
    auto roles = account.rolesOf(account.isp);
    return placeIn(roles, index, noSuchRole);
}

// How fast characters are created on the whole server.
struct Newcomers {
    static constexpr bool passes = true;
    Pace pace;
};
// Limits how fast characters are created, so that nobody can fill the server with them. On one connection two can be
// created at once, and then one each 20 seconds. On the whole server 60 can be created at once, and then one each
// second. This second limit doesn't apply to players who have been connected for at least 20 seconds.
void checkPace(Peer& gate) {
    constexpr int64_t timeForEach = 1000, mostAtOnce = 60 * timeForEach;  // of the whole server
    constexpr int64_t timeToChooseName = 20'000;
    int64_t now = gate.server.now();
    Pace& ofServer = gate.server.get<Newcomers>().pace;
    bool hasWaited = now >= gate.came + timeToChooseName;
    bool isAllowed = gate.made.isDue(now) && (ofServer.isDue(now) || hasWaited);
    if (!isAllowed) throw Refused{tooManyNewcomers};
    gate.made.allows(now, timeToChooseName, timeToChooseName);
    ofServer.allows(now, timeForEach, mostAtOnce);
}

const OnCommand create(makeRole, [](Account& account, const NewRole& wanted) {
    Accounts& accounts = account.gate->server.accounts;
    if (account.rolesOf(account.isp).size() >= mostRoles) throw Refused{listIsFull};
    bool isGender = wanted.gender >= 1 && wanted.gender <= 2;
    bool isClass = wanted.faction >= 1 && wanted.faction <= 3;
    if (!isGender || !isClass) throw Refused{notPlayable};
    if (!isName(wanted.nickname) || accounts.findRole(wanted.nickname)) throw Refused{nameIsTaken};
    checkPace(*account.gate);
    const PlayerRecord& record = accounts.createRole(account, wanted).record;
    return CreatedRole{record.sceneId, record.px, record.py, record.id};
});

// Deletes a character. The leader of a guild can't be deleted, because nobody else could lead or dissolve the guild.
const OnCommand remove(removeRole, [](Account& account, int32_t index) {
    auto removed = roleAt(account, index);
    Role& role = *removed;
    bool isPlayed = account.gate->role == removed;
    if (isPlayed) throw Refused{noSuchRole};
    auto guild = role.server.get<Guilds>().find(role.record.familyId);
    if (guild && guild->leader == role.record.id) throw Refused{leadsGuild};
    did(role, Deed::Deleted, index);
    role.leave();
    std::erase(account.roles, removed);
    role.server.accounts.saveSoon();
});

// The lines of the server, of which there is only one, with the number of players.
std::vector<Line> lines(const Server& server) { return {{1, server.players()}}; }

// Chooses the character with which the player enters the game. The one that he has played until now leaves it.
const OnCommand choose(chooseRole, [](Account& account, int32_t index) {
    auto role = roleAt(account, index);
    if (account.gate->role) {
        Team::leave(*account.gate->role);
        role->server.leave(*account.gate);
    }
    account.gate->role = role;
    return lines(role->server);
});

// Enters the game with the chosen character, whose record is sent to the client. A client that logs in again may send
// this command twice, and gets the record only once.
const OnCommand enterLine(chooseLine, [](Peer& peer, int32_t) {
    if (!peer.role) throw Refused{noSuchRole};
    Role& role = *peer.role;
    bool hasRecord = role.gate == &peer;
    if (hasRecord) return;
    role.leave();
    recount(role);  // the attributes are part of the record that is sent below
    role.gate = &peer;
    role.get<Bag>().dress();
    role.lastLoginTime = role.record.serverTime = role.server.seconds();
    role.send(ownRecordCame, role.record);
});

const OnCommand online(listLines, [](Role& role) { return lines(role.server); });

}  // namespace roles
