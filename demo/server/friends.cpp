// The player's lists of other players: his friends, his enemies, the players whom he has blocked, and those who ask to
// be his friends.
#include "features/social/friends/events.h"
#include "features/social/friends/messages.h"
#include "gamedata/FriendVO.h"
#include "screens/widgets/events.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

#include "Asked.h"
#include "base/lists.h"
#include "Crime.h"
#include "Deeds.h"
#include "Fighter.h"
#include "OnCommand.h"
#include "Pace.h"
#include "Server.h"
#include "Team.h"

namespace friends {

using namespace demo;

constexpr int32_t noSuchPlayer = -2351, alreadyFriends = -2352, isBlocked = -2353;
enum Notice : int32_t { Accepted, Declined };

using Ids = std::vector<int64_t>;

struct Friends {
    static constexpr const char* saved = "friends";
    Ids friends, enemies, blacklist;
    Ids asking;  // players who have asked him to become their friend
};

// Limits how often others can disturb the player with requests, by their ids.
struct Disturbed {
    static constexpr bool passes = true;
    std::map<int64_t, Pace> by;
};

// What the client shows of another player in its lists.
FriendVO entryFor(const Role& other) {
    const PlayerRecord& record = other.record;
    FriendVO entry;
    entry.id = record.id;
    entry.name = record.nickname;
    entry.familyName = record.familyName;
    entry.gender = record.gender;
    entry.faction = record.faction;
    entry.lvl = record.lvl;
    entry.place = record.sceneId;
    entry.line = other.gate ? 1 : 0;  // 0 while he is offline
    entry.tequnlvl = record.tequanLvl;
    return entry;
}

std::vector<FriendVO> entriesFor(Role& role, const Ids& ids) {
    std::vector<FriendVO> entries;
    for (int64_t id : newest(ids))
        if (auto other = role.server.accounts.findRole(id)) entries.push_back(entryFor(*other));
    return entries;
}

void add(Ids& ids, int64_t id) {
    if (!std::ranges::count(ids, id)) ids.push_back(id);
}

// Answers a command with one of the lists.
template <Ids Friends::*ids> struct List {
    std::vector<FriendVO> operator()(Role& role) const { return entriesFor(role, role.get<Friends>().*ids); }
};

const OnCommand friends(listFriends, List<&Friends::friends>{}), blacklist(listBlocked, List<&Friends::blacklist>{}),
    enemies(listFoes, List<&Friends::enemies>{}), asking(Events::s_friendsend, List<&Friends::asking>{});

// Asks another player to become a friend.
void ask(Role& role, Maybe<Role> other) {
    if (!other || other == &role) throw Refused{noSuchPlayer};
    if (has(role.get<Friends>().friends, other->record.id)) throw Refused{alreadyFriends};
    if (blocks(*other, role)) throw Refused{isBlocked};
    add(other->get<Friends>().asking, role.record.id);
    other->send(friendsChanged);
}
const OnCommand askThem(Events::s_addfriend, [](Role& role, const Ids& ids) {
    for (int64_t id : ids) ask(role, role.server.accounts.findRole(id));
});
const OnCommand askByName(Events::s_addfriend_name,
                          [](Role& role, const std::string& name) { ask(role, role.server.accounts.findRole(name)); });

void addFriend(Role& role, int64_t id) {
    auto& lists = role.get<Friends>();
    std::erase(lists.blacklist, id);
    std::erase(lists.asking, id);
    add(lists.friends, id);
}
// Accepts or declines the request of one player, or of all if `id` is 0.
const OnCommand answer(Events::s_friendaddinfo, [](Role& role, int32_t isRefusal, int64_t id) {
    auto& requests = role.get<Friends>().asking;
    Ids answered = id ? Ids{id} : requests;
    for (int64_t askerId : answered) {
        auto asker = role.server.accounts.findRole(askerId);
        bool hasAsked = std::erase(requests, askerId) > 0;
        if (!hasAsked || !asker) continue;
        if (!isRefusal) {
            addFriend(role, askerId);
            addFriend(*asker, role.record.id);
        }
        asker->send(friendAsked, int32_t{isRefusal ? Declined : Accepted}, role.record.nickname);
    }
});

const OnCommand forget(Events::s_delfriend,
                       [](Role& role, int64_t id) { std::erase(role.get<Friends>().friends, id); });
const OnCommand block(Events::s_addblack, [](Role& role, int64_t id) {
    auto other = role.server.accounts.findRole(id);
    if (!other || other == &role) throw Refused{noSuchPlayer};
    auto& lists = role.get<Friends>();
    std::erase(lists.friends, id);
    std::erase(lists.asking, id);
    add(lists.blacklist, id);
    return entryFor(*other);
});
// Removes a player from the blacklist, or from the list of enemies.
const OnCommand unblock(Events::s_delblack, [](Role& role, int64_t id, int32_t isBlacklist) {
    auto& lists = role.get<Friends>();
    std::erase(isBlacklist ? lists.blacklist : lists.enemies, id);
});

// A deleted character is removed from the lists of all players.
const OnDeed deleted([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Deleted) return;
    role.server.accounts.eachRole([&](Role& other) {
        auto& lists = other.get<Friends>();
        for (Ids* list : {&lists.friends, &lists.blacklist, &lists.enemies, &lists.asking})
            std::erase(*list, role.record.id);
    });
});

// True if the client of `other` shows the name of this player: in a list or in private messages.
bool showsName(Role& other, const Role& role) {
    int64_t id = role.record.id;
    const auto& lists = other.get<Friends>();
    bool isListed = has(lists.friends, id) || has(lists.blacklist, id) || has(lists.enemies, id);
    return isListed || whispersWith(other, id);
}
// Tells the new name of a player to all who have him in a list or exchange private messages with him. The chat
// identifies players by their names.
const OnDeed renamed([](Role& role, Deed deed, int32_t what, int32_t) {
    constexpr int32_t newName = 3;
    bool isRenamed = deed == Deed::Asked && what == Events::s_changname.id;
    if (!isRenamed) return;
    role.server.accounts.eachRole([&](Role& other) {
        if (showsName(other, role)) other.send(appearanceChanged, role.record.id, newName, role.record.nickname);
    });
});

// A player who kills another one in the open world is added to the enemies of his victim.
const OnFall killed([](Role& victim, Living& killer) {
    auto enemy = killer.master();
    if (!enemy || &enemy->role == &victim || !isInTheOpen(victim)) return;
    add(victim.get<Friends>().enemies, enemy->id);
    victim.send(listFoes, List<&Friends::enemies>{}(victim));
});

}  // namespace friends

bool demo::blocks(Role& role, const Role& other) {
    constexpr int64_t pause = 10'000, requestsAtOnce = 3;
    int64_t id = other.record.id;
    if (has(role.get<friends::Friends>().blacklist, id)) return true;
    Pace& pace = role.get<friends::Disturbed>().by[id];
    return !pace.allows(role.server.now(), pause, requestsAtOnce * pause);
}
