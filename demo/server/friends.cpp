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

constexpr int32_t nobody = -2351, alreadyFriends = -2352, blocked = -2353;
enum Notice : int32_t { Accepted, Declined };

using Ids = std::vector<int64_t>;

struct Friends {
    static constexpr const char* saved = "friends";
    Ids friends, enemies, blacklist, asking;
};

// By others who wanted something of him.
struct Disturbed {
    static constexpr bool passes = true;
    std::map<int64_t, Pace> by;
};

FriendVO shown(const Role& other) {
    const PlayerRecord& record = other.record;
    FriendVO known;
    known.id = record.id;
    known.name = record.nickname;
    known.familyName = record.familyName;
    known.gender = record.gender;
    known.faction = record.faction;
    known.lvl = record.lvl;
    known.place = record.sceneId;
    known.line = other.gate ? 1 : 0;
    known.tequnlvl = record.tequanLvl;
    return known;
}

std::vector<FriendVO> shown(Role& role, const Ids& ids) {
    std::vector<FriendVO> all;
    for (int64_t id : newest(ids))
        if (auto other = role.server.accounts.findRole(id)) all.push_back(shown(*other));
    return all;
}

void add(Ids& ids, int64_t id) {
    if (!std::ranges::count(ids, id)) ids.push_back(id);
}

template <Ids Friends::*ids> struct List {
    std::vector<FriendVO> operator()(Role& role) const { return shown(role, role.get<Friends>().*ids); }
};

const OnCommand friends(listFriends, List<&Friends::friends>{}), blacklist(listFoes, List<&Friends::blacklist>{}),
    enemies(listBlocked, List<&Friends::enemies>{}), asking(Events::s_friendsend, List<&Friends::asking>{});

void ask(Role& role, Maybe<Role> other) {
    if (!other || other == &role) throw Refused{nobody};
    auto& theirs = other->get<Friends>();
    if (has(role.get<Friends>().friends, other->record.id)) throw Refused{alreadyFriends};
    if (blocks(*other, role)) throw Refused{blocked};
    add(theirs.asking, role.record.id);
    other->send(friendsChanged);
}
const OnCommand askThem(Events::s_addfriend, [](Role& role, const Ids& ids) {
    for (int64_t id : ids) ask(role, role.server.accounts.findRole(id));
});
const OnCommand askByName(Events::s_addfriend_name,
                          [](Role& role, const std::string& name) { ask(role, role.server.accounts.findRole(name)); });

// Both may have asked.
void accept(Role& role, Role& other) {
    for (auto [one, friendOfHis] : {std::pair{&role, &other}, {&other, &role}}) {
        auto& own = one->get<Friends>();
        int64_t id = friendOfHis->record.id;
        std::erase(own.blacklist, id);
        std::erase(own.asking, id);
        add(own.friends, id);
    }
}
const OnCommand answer(Events::s_friendaddinfo, [](Role& role, int32_t isRefusal, int64_t id) {
    auto& own = role.get<Friends>();
    Ids answered = id ? Ids{id} : own.asking;
    for (int64_t asker : answered) {
        auto other = role.server.accounts.findRole(asker);
        if (!std::erase(own.asking, asker) || !other) continue;
        if (!isRefusal) accept(role, *other);
        other->send(friendAsked, int32_t{isRefusal ? Declined : Accepted}, role.record.nickname);
    }
});

const OnCommand forget(Events::s_delfriend,
                       [](Role& role, int64_t id) { std::erase(role.get<Friends>().friends, id); });
const OnCommand blacken(Events::s_addblack, [](Role& role, int64_t id) {
    auto other = role.server.accounts.findRole(id);
    if (!other || other == &role) throw Refused{nobody};
    auto& own = role.get<Friends>();
    std::erase(own.friends, id);
    std::erase(own.asking, id);
    add(own.blacklist, id);
    return shown(*other);
});
const OnCommand forgive(Events::s_delblack, [](Role& role, int64_t id, int32_t isBlacklist) {
    auto& own = role.get<Friends>();
    std::erase(isBlacklist ? own.blacklist : own.enemies, id);
});

const OnDeed goes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Deleted) return;
    role.server.accounts.eachRole([&](Role& other) {
        auto& theirs = other.get<Friends>();
        for (Ids* list : {&theirs.friends, &theirs.blacklist, &theirs.enemies, &theirs.asking})
            std::erase(*list, role.record.id);
    });
});

// Who has him in a list or whispers with him knows him by his new name at once: the chat has nothing but names.
const OnDeed renamed([](Role& role, Deed deed, int32_t what, int32_t) {
    constexpr int32_t newName = 3;
    if (deed != Deed::Asked || what != Events::s_changname.id) return;
    role.server.accounts.eachRole([&](Role& other) {
        const auto& theirs = other.get<Friends>();
        if (whispersWith(other, role.record.id) || any(std::array{&theirs.friends, &theirs.blacklist, &theirs.enemies},
                                                       [&](const Ids* list) { return has(*list, role.record.id); }))
            other.send(appearanceChanged, role.record.id, newName, role.record.nickname);
    });
});

// Whoever kills somebody in the open is remembered.
const OnFall fell([](Role& role, Living& killer) {
    auto enemy = killer.master();
    if (!enemy || &enemy->role == &role || !isInTheOpen(role)) return;
    add(role.get<Friends>().enemies, enemy->id);
    role.send(listBlocked, List<&Friends::enemies>{}(role));
});

}  // namespace friends

bool demo::blocks(Role& role, const Role& other) {
    constexpr int64_t pause = 10'000, atOnce = 3 * pause;
    return has(role.get<friends::Friends>().blacklist, other.record.id) ||
           !role.get<friends::Disturbed>().by[other.record.id].allows(role.server.now(), pause, atOnce);
}
