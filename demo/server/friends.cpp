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
enum Notice : int32_t { Accepted, Declined };  // the answer to a request, as the client of the asking player gets it

using Ids = std::vector<int64_t>;

struct Friends {
    static constexpr const char* saved = "friends";
    Ids friends, enemies, blacklist;
    Ids asking;  // players who have asked him to become their friend
};

// Limits how often each other player can send requests to this one. The keys are the ids of the other players.
struct Disturbed {
    static constexpr bool passes = true;
    std::map<int64_t, Pace> by;
};

// Returns the data that the client shows about another player in its lists, such as the list of friends.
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

// Adds the id to the list unless it is there already.
void add(Ids& ids, int64_t id) {
    if (!std::ranges::count(ids, id)) ids.push_back(id);
}

// Returns one of the player's lists in the form that the client shows. It is used as the function of the commands
// below.
template <Ids Friends::*ids> struct List {
    std::vector<FriendVO> operator()(Role& role) const { return entriesFor(role, role.get<Friends>().*ids); }
};

const OnCommand friends(listFriends, List<&Friends::friends>{}), blacklist(listBlocked, List<&Friends::blacklist>{}),
    enemies(listFoes, List<&Friends::enemies>{}), asking(Events::s_friendsend, List<&Friends::asking>{});

// Stores the request of the player `role` to become a friend of `other`, and tells the other player's client. Throws
// Refused{} if `other` is null, is already a friend or has blocked the player.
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

// Adds a player to the friends, and removes him from the blacklist and from the open requests.
void addFriend(Role& role, int64_t id) {
    auto& lists = role.get<Friends>();
    std::erase(lists.blacklist, id);
    std::erase(lists.asking, id);
    add(lists.friends, id);
}
// Accepts or declines the request of one player, or all requests if `id` is 0. An accepted player and this one become
// friends of each other. The players who have asked are told the answer.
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
// Adds a player to the blacklist, and removes him from the friends and from the open requests.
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
// When a player has changed his name, the new one is sent to all players who have him in a list or exchange private
// messages with him, because their clients still show the old one.
const OnDeed renamed([](Role& role, Deed deed, int32_t what, int32_t) {
    constexpr int32_t newName = 3;  // says in the message appearanceChanged that the name has changed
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

// True if `other` is on the player's blacklist, or if he has sent him too many requests: a few are allowed at once, and
// then one each ten seconds. Each call that returns false counts as a request.
bool demo::blocks(Role& role, const Role& other) {
    constexpr int64_t pause = 10'000, requestsAtOnce = 3;
    int64_t id = other.record.id;
    if (has(role.get<friends::Friends>().blacklist, id)) return true;
    Pace& pace = role.get<friends::Disturbed>().by[id];
    return !pace.allows(role.server.now(), pause, requestsAtOnce * pause);
}
