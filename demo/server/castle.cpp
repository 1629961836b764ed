// The castle of Tolvek (托维克城): on some evenings guilds fight for it. The guild with the most points owns it until
// the next siege, and its members get rewards.
#include "Castle.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Boards.h"
#include "Deeds.h"
#include "features/chat/messages.h"
#include "features/crossserver/castle/events.h"
#include "features/crossserver/castle/messages.h"
#include "Fighter.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "Guilds.h"
#include "Hours.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "Wardrobe.h"

namespace castle {

using namespace demo;

constexpr int32_t summons = 210200074;  // the item that a guild needs to sign up
enum Refusal {
    notInGuild = -2601,
    nothingToClaim = -2104,
    notBegun = -3529,
    notSignedUp = -3530,
    signedUpAlready = -3531,
    castleHasNoOwner = 20036,
    tooLate = 215347,
};
enum Notice : int32_t { signUpNotice = 309, beginNotice = 311, victoryNotice = 313, endNotice = 315 };

const Value& terms() { return table("league_battle")[MAP_TOLVEK]; }

struct Castle {
    static constexpr const char* saved = "castle";
    explicit Castle(Server& server) : server(server) {}
    template <class S> void body(S& s) { s(owner, reigns, signedUp, wins, taken, day, isFree, points, winner); }

    bool isRunning() const { return server.seconds() < ends; }
    // The place of the guild in the siege, or 0 if it has no points.
    int32_t placeOf(int64_t guild) const {
        int32_t place = 1, ownPoints = pointsOf(guild);
        for (const auto& [other, otherPoints] : points)
            if (otherPoints > ownPoints) ++place;
        return ownPoints ? place : 0;
    }
    int32_t pointsOf(int64_t guild) const { return valueIn(points, guild); }

    // Takes the castle away from a guild that doesn't exist any more.
    void checkOwner() {
        if (!server.get<Guilds>().find(owner)) owner = 0;
    }

    Server& server;
    int64_t owner = 0;                              // the guild that owns the castle, or 0
    int32_t reigns = 0;                             // how many sieges have ended with an owner
    std::vector<int64_t> signedUp;                  // the guilds that will attack the owner in the next siege
    std::map<int64_t, int32_t> wins;                // how many sieges each guild has won
    std::map<int64_t, std::vector<int32_t>> taken;  // the throne rewards that each guild has got, and their titles

    int32_t ends = 0;                   // the second in which the running siege ends
    int32_t day = 0;                    // the date on which a siege has begun, or 0 after its end
    bool isFree = false;                // the castle had no owner when the siege began, so all guilds can take part
    std::map<int64_t, int32_t> points;  // the points of each guild in this siege
    int64_t winner = 0;                 // the leader whose guild has won the last siege. Older files don't have it
};
struct CastleReward {
    static constexpr const char* saved = "castlereward";
    int32_t reign = 0;          // the last one of Castle::reigns for which the player has got the reward
    bool hasConquered = false;  // he has got the reward for his first victory as a leader
};

Castle& castleOf(const Role& role) { return role.server.get<Castle>(); }
bool isThere(Role& role) { return role.get<Player>().scene && role.get<Player>().scene->id == MAP_TOLVEK; }

// The seconds until the siege ends, or 0 if there is none now.
int32_t siegeLeft(const Server& server) {
    constexpr int32_t siege = 19;
    return activityLeft(server, table("activity")[siege]);
}

// The owner of the castle, with the leader, two deputies and two elders of the guild. Empty if there is none.
GuoZhanTVKVO ownerOf(Server& server) {
    auto guild = server.get<Guilds>().find(server.get<Castle>().owner);
    if (!guild) return {};
    GuoZhanTVKVO owner{.gonghuiID = guild->id, .gonghuiName = guild->name, .huizhangID = guild->leader};
    if (auto leader = server.accounts.findRole(guild->leader)) owner.huizhangName = leader->record.nickname;
    // There are two fields for each post. The first player with the post goes into `first`, the other one into
    // `second`.
    auto setNext = [](int64_t& first, int64_t& second, int64_t role) {
        if (first) second = role;
        else first = role;
    };
    for (const auto& [role, post] : guild->posts) {
        if (post == Guild::Deputy) setNext(owner.fuhuizhang1ID, owner.fuhuizhang2ID, role);
        if (post == Guild::Elder) setNext(owner.zhanglao1ID, owner.zhanglao2ID, role);
    }
    return owner;
}
// True if the player belongs to the owners and hasn't got the reward for the last siege. During a siege there is none.
bool canClaimReward(const Role& role) {
    const Castle& castle = castleOf(role);
    bool isOwner = castle.owner && castle.owner == role.record.familyId;
    return isOwner && !castle.day && role.get<CastleReward>().reign != castle.reigns;
}

// The throne rewards of the player's guild: one for each number of won sieges. Only the leader can claim them.
ThroneRecord throneOf(const Role& role) {
    const Castle& castle = castleOf(role);
    int64_t guildId = role.record.familyId;
    ThroneRecord throne{valueIn(castle.wins, guildId), {}};
    if (!throne.count) return throne;
    auto guild = role.server.get<Guilds>().find(guildId);
    bool isLeader = guild && guild->leader == role.record.id;
    for (const Value::Field& row : table("league_battle_award").fields()) {
        int32_t neededWins = row.key.i();
        bool isClaimable = isLeader && throne.count >= neededWins;
        bool isTaken = has(valueIn(castle.taken, guildId), neededWins);
        auto state = isClaimable ? ThroneGrade::Claimable : ThroneGrade::NotYet;
        if (isTaken) state = ThroneGrade::Taken;
        throne.grades.push_back({neededWins, state});
    }
    return throne;
}

template <class F> void eachFighter(Server& server, F f) {
    server.accounts.eachRole([&](Role& role) {
        if (role.gate && isThere(role)) f(role);
    });
}
// Shows a notice on the screen of the player, but not in his chat.
template <class... T> void showNotice(Role& role, Notice notice, const T&... values) {
    constexpr int32_t onlyShown = 10;
    if (role.chat) role.chat->send(chatNoticeCame, onlyShown, int32_t{notice}, values...);
}

// Shows a notice to all members of guilds, because only they can take part in a siege.
void notifyGuilds(Server& server, Notice notice) {
    server.accounts.eachRole([&](Role& role) {
        if (role.record.familyId) showNotice(role, notice);
    });
}

void tellRanking(Castle& castle) {
    SiegeRanking ranking;
    for (const auto& [id, points] : castle.points)
        if (auto guild = castle.server.get<Guilds>().find(id)) ranking.rows.push_back({guild->name, points});
    std::ranges::stable_sort(ranking.rows, std::greater(), &SiegeRanked::jifen);
    eachFighter(castle.server, [&](Role& role) {
        ranking.place = castle.placeOf(role.record.familyId);
        ranking.jifen = castle.pointsOf(role.record.familyId);
        role.get<Boards>().show(siegeRankingChanged, ranking);
    });
}

void tellOwner(Castle& castle) {
    GuoZhanTVKVO owner = ownerOf(castle.server);
    castle.server.accounts.eachRole([&](Role& role) { role.send(castleTaken, owner.gonghuiName, owner.gonghuiID); });
}

// Gives the castle to the guild that has the most points now. This runs each second of a siege, but in its first
// minutes the owner doesn't change.
void updateOwner(Castle& castle) {
    Server& server = castle.server;
    int64_t ownerBefore = castle.owner;
    std::erase_if(castle.points, [&](const auto& entry) { return !server.get<Guilds>().find(entry.first); });
    auto best = std::ranges::max_element(castle.points, {}, &std::pair<const int64_t, int32_t>::second);
    int32_t siegeSeconds = DateUtil::activityAllTime(terms()["war_begin"][0].i(), terms()["war_end"][0].i());
    int32_t secondsLeft = castle.ends - server.seconds();
    int32_t openingSeconds = terms().i("zl_time");
    bool isOpening = secondsLeft > siegeSeconds - openingSeconds;
    if (!isOpening && best != castle.points.end()) castle.owner = best->first;
    castle.checkOwner();
    if (castle.owner != ownerBefore) tellOwner(castle);
}

// A leader whose guild wins the castle for the first time gets the reward that the page of the activity shows, by mail.
constexpr int32_t conquestActivity = 2004;
const OnActivity conquest(conquestActivity, OnActivity::never);
void rewardConquest(Role& leader) {
    if (!isActivityOn(leader, conquestActivity)) return;
    bool& hasConquered = leader.get<CastleReward>().hasConquered;
    if (hasConquered) return;
    hasConquered = true;
    Award award = awardFor(leader, activityRow(leader, conquestActivity));
    leader.get<Mailbox>().reward(table("activity_info")[conquestActivity].s("name"),
                                 "恭喜你首次率领行会夺取托维克城，这是城主的奖励。", award.items, award.counts);
}

constexpr const char* rewardName = "王城奖励";

// Stores the leader of the winners, rewards him, and tells all players the result of the siege.
void announceResult(Castle& castle) {
    Server& server = castle.server;
    server.accounts.eachRole([&](Role& role) { role.send(askThrone, throneOf(role)); });
    GuoZhanTVKVO owner = ownerOf(server);
    castle.winner = owner.huizhangID;
    notifyGuilds(server, endNotice);
    if (auto leader = server.accounts.findRole(owner.huizhangID)) rewardConquest(*leader);
    if (!castle.owner) return;
    server.accounts.eachRole(
        [&](Role& role) { showNotice(role, victoryNotice, owner.huizhangName, owner.gonghuiName); });
}

// Notes the reward of the owners for players who have been online on the day of the siege. So they get it by mail if
// they return only after the next siege.
void noteRewards(Server& server, int32_t siegeDay) {
    server.accounts.eachRole([&](Role& role) {
        bool wasOnline = role.record.serverTime >= Server::startOf(siegeDay);
        if (wasOnline) noteWon(role, rewardName);
    });
}

// Ends the siege: the victory is counted, announced and rewarded. Does nothing if there was no siege.
void end(Castle& castle) {
    castle.ends = 0;
    int32_t siegeDay = castle.day;
    castle.day = 0;
    if (!siegeDay) return;
    updateOwner(castle);  // if the server has ended during the siege, the owner may be out of date
    castle.signedUp.clear();
    castle.checkOwner();
    if (castle.owner) {
        ++castle.reigns;
        ++castle.wins[castle.owner];
    }
    announceResult(castle);
    noteRewards(castle.server, siegeDay);
}

// Runs once a second during a siege.
void watch(Server& server) {
    auto& castle = server.get<Castle>();
    if (!castle.isRunning()) return end(castle);
    updateOwner(castle);
    tellRanking(castle);
    server.after(1000, watch);
}

// Begins a siege, or continues it after a restart of the server. The points are kept in that case.
void begin(Castle& castle) {
    castle.ends = castle.server.seconds() + siegeLeft(castle.server);
    bool isNewSiege = castle.server.updateDay(castle.day);
    if (isNewSiege) {
        castle.points.clear();
        castle.checkOwner();
        castle.isFree = !castle.owner;
    }
    notifyGuilds(castle.server, beginNotice);
    castle.server.after(1000, watch);
}

// Begins a siege when it is time. If the server has ended during an earlier siege, that siege is decided first.
void beginOnTime(Castle& castle) {
    if (castle.isRunning()) return;
    bool isTime = siegeLeft(castle.server) > 0;
    bool isSameDay = castle.day == castle.server.date();
    if (!isTime || !isSameDay) end(castle);  // does nothing if no siege is left to be decided
    if (isTime) begin(castle);
}

// Runs once a minute, so that the guilds are notified when a siege begins.
void checkTime(Server& server) {
    constexpr int64_t minute = 60000;
    beginOnTime(server.get<Castle>());
    server.after(minute - server.now() % minute, checkTime);
}

void tellTime(Role& role) { role.send(siegeStateChanged, SiegeState{1, castleOf(role).ends - role.server.seconds()}); }

// Members of all guilds can enter during a siege of a castle without an owner. Otherwise only the owners and the guilds
// that have signed up can.
const OnGate gate(MAP_TOLVEK, [](Role& role, int32_t) {
    Castle& castle = castleOf(role);
    int64_t guild = role.record.familyId;
    if (!guild) throw Refused{notInGuild};
    if (!siegeLeft(role.server)) throw Refused{notBegun};
    beginOnTime(castle);
    castle.checkOwner();
    bool isOpenForAll = !castle.owner || castle.isFree;
    bool isInvolved = castle.owner == guild || has(castle.signedUp, guild);
    if (!isOpenForAll && !isInvolved) throw Refused{notSignedUp};
});

// A player who returns to the castle after the siege is brought to the field in front of it.
const OnDeed arrived([](Role& role, Deed deed, int32_t scene, int32_t) {
    constexpr Cell outside{29, 14};
    Castle& castle = castleOf(role);
    if (deed != Deed::Entered) return;
    checkTime(role.server);
    if (scene != MAP_TOLVEK) return;
    if (castle.isRunning()) {
        tellTime(role);
        tellRanking(castle);
    } else role.get<Player>().travel(MAP_TOLVEK_B, outside);
});

// Adds points to the player's guild during a siege.
void score(Role& role, int32_t points) {
    Castle& castle = castleOf(role);
    if (role.record.familyId && isThere(role) && castle.isRunning()) castle.points[role.record.familyId] += points;
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed) score(role, table("robot")[monster].i("lvl"));
});
const OnFall killedEnemy([](Role& role, Living& killer) {
    constexpr int32_t pointsForPlayer = 50;
    auto winner = killer.master();
    bool isEnemy = winner && winner->role.record.familyId != role.record.familyId;
    if (isEnemy) score(winner->role, pointsForPlayer);
});

// The leader of the owners has a title, a set of equipment and a mount as long as they own the castle. During a siege
// nothing changes.
Office::Holders titleHolders(Server& server) {
    if (server.get<Castle>().day) return std::nullopt;
    return std::vector{lordOfCastle(server)};
}
Value lordOutfits() {
    Value outfits = terms()["equip"];
    outfits.push(terms()["mount"]);
    return outfits;
}
const OnOffice lord({.title = 1000200, .holders = titleHolders, .outfits = lordOutfits});

const OnCommand owner(askCastle, [](Role& role) {
    bool hasNoReward = !canClaimReward(role);
    return CastleRecord{ownerOf(role.server), hasNoReward, 0};
});

// Signs the player's guild up for the next siege, and announces that in the chat.
const OnCommand signUp(Events::applytolvekgongcheng, [](Role& role) {
    constexpr int32_t inChat = 6;
    Castle& castle = castleOf(role);
    const Guild& guild = role.server.get<Guilds>().of(role);
    if (castle.isRunning()) throw Refused{tooLate};
    castle.checkOwner();
    if (!castle.owner) throw Refused{castleHasNoOwner};
    if (guild.id == castle.owner || has(castle.signedUp, guild.id)) throw Refused{signedUpAlready};
    role.get<Bag>().spend(summons);
    castle.signedUp.push_back(guild.id);
    int32_t now = role.server.seconds();
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat) other.chat->send(chatNoticeCame, inChat, int32_t{signUpNotice}, now, guild.name);
    });
});

// The player's reward as a member of the guild that owns the castle. It grows with the level of the guild. The leader
// who has won the siege gets more, even if the guild has another leader now.
Award rewardOf(const Role& role) {
    const Guild& guild = role.server.get<Guilds>().of(role);
    int64_t winner = castleOf(role).winner;
    if (!winner) winner = guild.leader;
    const Value& award = terms()[winner == role.record.id ? "chengzhu" : "member"];
    int32_t row = *guild.lvl - 1;
    return {{award["award_item"][row]}, {award["award_num"][row]}};
}
const OnCommand claimReward(claimCastleReward, [](Role& role) {
    if (!canClaimReward(role)) throw Refused{nothingToClaim};
    Award award = rewardOf(role);
    // Gives the items, and stores the number of the last siege, so that the player can't claim them again.
    role.get<Bag>().claim(role.get<CastleReward>().reign, castleOf(role).reigns, award.items, award.counts);
});
void listReward(const Role& role, DueList& due) {
    if (!canClaimReward(role)) return;
    Award award = rewardOf(role);
    due.add(0, castleOf(role).reigns, award.items, award.counts);
}
// Stores that the reward was sent by mail. Its period is the number of the siege.
void bookReward(Role& role, const Due& due) {
    int32_t& lastReign = role.get<CastleReward>().reign;
    lastReign = std::max(lastReign, due.period);  // the player may have claimed a later reward before
}
const OnDue unclaimedReward(rewardName, {listReward, bookReward});

// Gives the leader of a guild the titles for its throne rewards. Each title is given only once, so a later leader of
// the guild doesn't get it.
void giveTitles(Role& role) {
    auto guild = role.server.get<Guilds>().find(role.record.familyId);
    auto* taken = findIn(castleOf(role).taken, role.record.familyId);
    if (!guild || guild->leader != role.record.id || !taken) return;
    // `taken` contains the claimed rewards, each by the number of victories that it needs, and also the titles that
    // were given for them.
    for (const auto& [neededWins, row] : table("league_battle_award").fields()) {
        int32_t title = row.i("chenghao");
        if (!has(*taken, neededWins.i()) || has(*taken, title)) continue;
        taken->push_back(title);
        entitle(role, title);
    }
}
// Leaders who have claimed throne rewards before there were titles get their titles when they log in.
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) giveTitles(role);
});

const OnCommand throne(askThrone, [](Role& role) { return throneOf(role); });
const OnCommand claimThroneReward(Events::RECEIVE_WANGZUO_AWARD, [](Role& role, int32_t neededWins) {
    bool isClaimable = any(throneOf(role).grades, [&](const ThroneGrade& grade) {
        return grade.num == neededWins && grade.state == ThroneGrade::Claimable;
    });
    if (!isClaimable) throw Refused{nothingToClaim};
    const Value& award = table("league_battle_award")[neededWins];
    auto& taken = castleOf(role).taken[role.record.familyId];
    role.get<Bag>().claim(taken, neededWins, award["award_item"], award["award_num"]);
    giveTitles(role);
});

// A leader who hands over or dissolves his guild gets its unclaimed throne rewards by mail. The next leader doesn't get
// them again.
void listThroneRewards(const Role& role, DueList& due) {
    for (const ThroneGrade& grade : throneOf(role).grades) {
        const Value& award = table("league_battle_award")[grade.num];
        if (grade.state == ThroneGrade::Claimable)
            due.add(grade.num, noPeriod, award["award_item"], award["award_num"]);
    }
}
// Stores that a throne reward was sent by mail, and gives the player its title.
void bookThroneReward(Role& role, const Due& due) {
    int32_t title = table("league_battle_award")[due.row].i("chenghao");
    entitle(role, title);
    if (!role.record.familyId) return;
    auto& taken = castleOf(role).taken[role.record.familyId];
    taken.insert(taken.end(), {due.row, title});
}
const OnDue unclaimedThroneRewards("王座奖励", {listThroneRewards, bookThroneReward});

}  // namespace castle

int64_t demo::lordOfCastle(Server& server) { return castle::ownerOf(server).huizhangID; }
