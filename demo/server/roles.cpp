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
constexpr int32_t noSuchRole = -1, notPlayable = -1, listFull = -1102, nameTaken = -1103, tooMany = -1104,
                  leadsGuild = -2607;

std::shared_ptr<Role> roleAt(const Account& account, int32_t index) {
    auto all = account.rolesOf(account.isp);
    return placeIn(all, index, noSuchRole);
}

// Whoever makes one after another on his link waits for each of them, but for the first two. And when many come, he
// waits who has only just come, and nobody else.
struct Newcomers {
    static constexpr bool passes = true;
    Pace pace;
};
void checkPace(Peer& gate) {
    constexpr int64_t each = 1000, atOnce = 60 * each, toChooseAName = 20'000;
    int64_t now = gate.server.now();
    Pace& all = gate.server.get<Newcomers>().pace;
    bool hasWaited = now >= gate.came + toChooseAName;
    if (!gate.made.isDue(now) || !(all.isDue(now) || hasWaited)) throw Refused{tooMany};
    gate.made.allows(now, toChooseAName, toChooseAName);
    all.allows(now, each, atOnce);
}

const OnCommand create(makeRole, [](Account& account, const NewRole& wanted) {
    Accounts& accounts = account.gate->server.accounts;
    if (account.rolesOf(account.isp).size() >= mostRoles) throw Refused{listFull};
    if (wanted.gender < 1 || wanted.gender > 2 || wanted.faction < 1 || wanted.faction > 3) throw Refused{notPlayable};
    if (!isName(wanted.nickname) || accounts.findRole(wanted.nickname)) throw Refused{nameTaken};
    checkPace(*account.gate);
    const PlayerRecord& record = accounts.createRole(account, wanted).record;
    return CreatedRole{record.sceneId, record.px, record.py, record.id};
});

// Nobody could lead or dissolve a guild whose leader is gone.
const OnCommand remove(removeRole, [](Account& account, int32_t index) {
    auto removed = roleAt(account, index);
    Role& role = *removed;
    if (account.gate->role == removed) throw Refused{noSuchRole};
    auto guild = role.server.get<Guilds>().find(role.record.familyId);
    if (guild && guild->leader == role.record.id) throw Refused{leadsGuild};
    did(role, Deed::Deleted, index);
    role.leave();
    std::erase(account.roles, removed);
    role.server.accounts.saveSoon();
});

std::vector<Line> lines(const Server& server) { return {{1, server.players()}}; }

const OnCommand choose(chooseRole, [](Account& account, int32_t index) {
    auto role = roleAt(account, index);
    if (account.gate->role) {
        Team::leave(*account.gate->role);
        role->server.leave(*account.gate);
    }
    account.gate->role = role;
    return lines(role->server);
});

// A client that logs in again may ask twice. It gets its record once.
const OnCommand enterLine(chooseLine, [](Peer& peer, int32_t) {
    if (!peer.role) throw Refused{noSuchRole};
    Role& role = *peer.role;
    if (role.gate == &peer) return;
    role.leave();
    recount(role);  // before he can hear of it: his record tells
    role.gate = &peer;
    role.get<Bag>().dress();
    role.lastLoginTime = role.record.serverTime = role.server.seconds();
    role.send(ownRecordCame, role.record);
});

const OnCommand online(listLines, [](Role& role) { return lines(role.server); });

}  // namespace roles
