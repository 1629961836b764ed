// The castle of TolVeK. On some evenings guilds fight for it, and the one with the most points holds it until the next.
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

constexpr int32_t summons = 210200074;
enum Refusal {
    notInGuild = -2601,
    nothingLeft = -2104,
    notBegun = -3529,
    notSignedUp = -3530,
    signedUpAlready = -3531,
    nobodyHolds = 20036,
    tooLate = 215347,
};
constexpr int32_t signUpNotice = 309, beginNotice = 311, victoryNotice = 313, endNotice = 315;  // notices

const Value& terms() { return table("league_battle")[MAP_TOLVEK]; }

struct Castle {
    static constexpr const char* saved = "castle";
    explicit Castle(Server& server) : server(server) {}
    template <class S> void body(S& s) { s(owner, reigns, signedUp, wins, taken, day, isFree, points, winner); }

    bool isRunning() const { return server.seconds() < ends; }
    int32_t placeOf(int64_t guild) const {
        int32_t place = 1, own = pointsOf(guild);
        for (const auto& [other, points] : points) place += points > own;
        return own ? place : 0;
    }
    int32_t pointsOf(int64_t guild) const { return valueIn(points, guild); }

    // A guild that is dissolved leaves it to the others.
    int64_t lord() {
        if (!server.get<Guilds>().find(owner)) owner = 0;
        return owner;
    }

    Server& server;
    int64_t owner = 0;
    int32_t reigns = 0;                             // that have begun
    std::vector<int64_t> signedUp;                  // guilds that may attack the owner
    std::map<int64_t, int32_t> wins;                // of each guild
    std::map<int64_t, std::vector<int32_t>> taken;  // of the throne's rewards, and of their titles

    int32_t ends = 0;     // of the siege that runs, in seconds
    int32_t day = 0;      // on which it began, until it has been decided
    bool isFree = false;  // nobody held the castle when it began: every guild may come
    std::map<int64_t, int32_t> points;
    int64_t winner = 0;  // who led the owner when the last siege ended, 0 in files from before this was kept
};
struct CastleReward {
    static constexpr const char* saved = "castlereward";
    int32_t reign = 0;          // the last one that he was rewarded for
    bool hasConquered = false;  // and had the prizes for it
};

Castle& castleOf(const Role& role) { return role.server.get<Castle>(); }
bool isThere(Role& role) { return role.get<Player>().scene && role.get<Player>().scene->id == MAP_TOLVEK; }

int32_t siegeLeft(const Server& server) { return activityLeft(server, table("activity")[19]); }

GuoZhanTVKVO ownerOf(Server& server) {
    enum Post { Leader, Deputy, Elder };
    auto guild = server.get<Guilds>().find(server.get<Castle>().owner);
    if (!guild) return {};
    GuoZhanTVKVO owner{.gonghuiID = guild->id, .gonghuiName = guild->name, .huizhangID = guild->leader};
    if (auto leader = server.accounts.findRole(guild->leader)) owner.huizhangName = leader->record.nickname;
    for (const auto& [role, post] : guild->posts)
        if (post == Deputy) (owner.fuhuizhang1ID ? owner.fuhuizhang2ID : owner.fuhuizhang1ID) = role;
        else if (post == Elder) (owner.zhanglao1ID ? owner.zhanglao2ID : owner.zhanglao1ID) = role;
    return owner;
}
// Who holds the castle while it is fought for has nothing yet.
bool mayTake(const Role& role) {
    const Castle& castle = castleOf(role);
    return castle.owner && castle.owner == role.record.familyId && !castle.day &&
           role.get<CastleReward>().reign != castle.reigns;
}
CastleRecord recordFor(Role& role) { return {ownerOf(role.server), !mayTake(role), 0}; }

ThroneRecord throneOf(const Role& role) {
    const Castle& castle = castleOf(role);
    int64_t guild = role.record.familyId;
    ThroneRecord throne{valueIn(castle.wins, guild), {}};
    auto own = role.server.get<Guilds>().find(guild);
    bool isLeader = own && own->leader == role.record.id;
    if (throne.count)
        for (const Value::Field& row : table("league_battle_award").fields()) {
            int32_t grade = row.key.i();
            bool isDue = grade <= throne.count && isLeader;
            throne.grades.push_back({grade, has(valueIn(castle.taken, guild), grade) ? ThroneGrade::Taken
                                            : isDue                                  ? ThroneGrade::Claimable
                                                                                     : ThroneGrade::NotYet});
        }
    return throne;
}

template <class F> void eachFighter(Server& server, F f) {
    server.accounts.eachRole([&](Role& role) {
        if (role.gate && isThere(role)) f(role);
    });
}
template <class... T> void tell(Role& role, int32_t notice, const T&... values) {
    constexpr int32_t onlyShown = 10;
    if (role.chat) role.chat->send(chatNoticeCame, onlyShown, notice, values...);
}

// Nobody else could come.
void tellGuilds(Server& server, int32_t notice) {
    server.accounts.eachRole([&](Role& role) {
        if (role.record.familyId) tell(role, notice);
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
        role.get<Boards>().show(siegeEnded, ranking);
    });
}

void tellOwner(Castle& castle) {
    GuoZhanTVKVO owner = ownerOf(castle.server);
    castle.server.accounts.eachRole([&](Role& role) { role.send(castleTaken, owner.gonghuiName, owner.gonghuiID); });
}

// When the opening is over, whoever leads has the castle. A guild that is dissolved meanwhile leaves it to the next
// one.
void crown(Castle& castle) {
    int32_t whole = DateUtil::activityAllTime(terms()["war_begin"][0].i(), terms()["war_end"][0].i());
    int64_t before = castle.owner;
    std::erase_if(castle.points, [&](const auto& one) { return !castle.server.get<Guilds>().find(one.first); });
    auto best = std::ranges::max_element(castle.points, {}, &std::pair<const int64_t, int32_t>::second);
    bool isOpening = castle.ends - castle.server.seconds() > whole - terms().i("zl_time");
    if (!isOpening && best != castle.points.end()) castle.owner = best->first;
    if (castle.lord() != before) tellOwner(castle);
}

// What the page of the siege promises whoever conquers the castle for the first time comes by letter.
constexpr int32_t prizes = 2004;
const OnActivity page(prizes, OnActivity::never);
void rewardLord(Role& lord) {
    if (!isActivityOn(lord, prizes) || std::exchange(lord.get<CastleReward>().hasConquered, true)) return;
    Award award = awardFor(lord, activityRow(lord, prizes));
    lord.get<Mailbox>().reward(table("activity_info")[prizes].s("name"),
                               "恭喜你首次率领行会夺取托维克城，这是城主的奖励。", award.items, award.counts);
}

constexpr const char* salaryName = "王城奖励";
void end(Castle& castle) {
    castle.ends = 0;
    int32_t day = std::exchange(castle.day, 0);
    if (!day) return;
    crown(castle);  // the server may have ended before anybody could take the castle
    castle.signedUp.clear();
    if (castle.lord()) {
        ++castle.reigns;
        ++castle.wins[castle.owner];
    }
    Server& server = castle.server;
    server.accounts.eachRole([&](Role& role) { role.send(askThrone, throneOf(role)); });
    GuoZhanTVKVO owner = ownerOf(server);
    castle.winner = owner.huizhangID;
    tellGuilds(server, endNotice);
    if (auto lord = server.accounts.findRole(owner.huizhangID)) rewardLord(*lord);
    if (castle.owner)
        server.accounts.eachRole([&](Role& role) { tell(role, victoryNotice, owner.huizhangName, owner.gonghuiName); });
    // Who was there on that day and has left may be back only behind the next one.
    server.accounts.eachRole([&](Role& role) {
        if (role.record.serverTime >= Server::startOf(day)) noteWon(role, salaryName);
    });
}

// Once a second.
void watch(Server& server) {
    auto& castle = server.get<Castle>();
    if (!castle.isRunning()) return end(castle);
    crown(castle);
    tellRanking(castle);
    server.after(1000, watch);
}

// It goes on as it was when the server has begun anew meanwhile.
void begin(Castle& castle) {
    castle.ends = castle.server.seconds() + siegeLeft(castle.server);
    if (castle.server.updateDay(castle.day)) {
        castle.points.clear();
        castle.isFree = !castle.lord();
    }
    tellGuilds(castle.server, beginNotice);
    castle.server.after(1000, watch);
}

// One that the server's end has cut short is decided first, unless it still goes on.
void keepTime(Castle& castle) {
    int32_t left = siegeLeft(castle.server);
    if (castle.isRunning()) return;
    if (!left || castle.day != castle.server.date()) end(castle);
    if (left) begin(castle);
}

// Whoever has a guild hears that it begins, wherever he is.
void await(Server& server) {
    constexpr int64_t minute = 60000;
    keepTime(server.get<Castle>());
    server.after(minute - server.now() % minute, await);
}

void tellTime(Role& role) { role.send(siegeStateChanged, SiegeState{1, castleOf(role).ends - role.server.seconds()}); }

const OnGate gate(MAP_TOLVEK, [](Role& role, int32_t) {
    Castle& castle = castleOf(role);
    int64_t guild = role.record.familyId;
    if (!guild) throw Refused{notInGuild};
    if (!siegeLeft(role.server)) throw Refused{notBegun};
    keepTime(castle);
    bool isHeld = castle.lord() && !castle.isFree;
    if (isHeld && castle.owner != guild && !has(castle.signedUp, guild)) throw Refused{notSignedUp};
});

// Who has left the game during a siege and comes back after it stands outside.
const OnDeed arrived([](Role& role, Deed deed, int32_t scene, int32_t) {
    Castle& castle = castleOf(role);
    if (deed != Deed::Entered) return;
    await(role.server);
    if (scene != MAP_TOLVEK) return;
    if (castle.isRunning()) {
        tellTime(role);
        tellRanking(castle);
    } else role.get<Player>().travel(MAP_TOLVEK_B, {29, 14});
});

void score(Role& role, int32_t points) {
    Castle& castle = castleOf(role);
    if (role.record.familyId && isThere(role) && castle.isRunning()) castle.points[role.record.familyId] += points;
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed) score(role, table("robot")[monster].i("lvl"));
});
const OnFall fell([](Role& role, Living& killer) {
    constexpr int32_t forPlayer = 50;
    if (auto winner = killer.master(); winner && winner->role.record.familyId != role.record.familyId)
        score(winner->role, forPlayer);
});

// Who reigns is known when the siege is over.
const OnOffice lord({.title = 1000200,
                     .holders = [](Server& server) -> Office::Holders {
                         if (server.get<Castle>().day) return std::nullopt;
                         return std::vector{lordOfCastle(server)};
                     },
                     .outfits =
                         [] {
                             Value all = terms()["equip"];
                             all.push(terms()["mount"]);
                             return all;
                         }});

const OnCommand owner(askCastle, [](Role& role) { return recordFor(role); });

const OnCommand signUp(Events::applytolvekgongcheng, [](Role& role) {
    Castle& castle = castleOf(role);
    const Guild& guild = role.server.get<Guilds>().of(role);
    if (castle.isRunning()) throw Refused{tooLate};
    if (!castle.lord()) throw Refused{nobodyHolds};
    if (guild.id == castle.owner || has(castle.signedUp, guild.id)) throw Refused{signedUpAlready};
    role.get<Bag>().spend(summons);
    castle.signedUp.push_back(guild.id);
    role.server.accounts.eachRole([&](Role& other) {
        constexpr int32_t inChat = 6;
        if (other.chat) other.chat->send(chatNoticeCame, inChat, signUpNotice, role.server.seconds(), guild.name);
    });
});

// The items follow from the guild's present level. The larger share is for the leader who has won the siege, also when
// somebody else leads the guild by now.
Award rewardOf(const Role& role) {
    const Guild& guild = role.server.get<Guilds>().of(role);
    int64_t winner = castleOf(role).winner ? castleOf(role).winner : guild.leader;
    const Value& award = terms()[winner == role.record.id ? "chengzhu" : "member"];
    return {{award["award_item"][*guild.lvl - 1]}, {award["award_num"][*guild.lvl - 1]}};
}
const OnCommand reward(claimCastleReward, [](Role& role) {
    if (!mayTake(role)) throw Refused{nothingLeft};
    Award award = rewardOf(role);
    role.get<Bag>().claim(role.get<CastleReward>().reign, castleOf(role).reigns, award.items, award.counts);
});
const OnDue salary(salaryName, {[](const Role& role, DueList& due) {
                                    if (!mayTake(role)) return;
                                    Award award = rewardOf(role);
                                    due.add(0, castleOf(role).reigns, award.items, award.counts);
                                },
                                [](Role& role, const Due& due) {
                                    int32_t& reign = role.get<CastleReward>().reign;
                                    reign = std::max(reign, due.period);  // he may have that of a later one
                                }});

// A title belongs to each of the throne's rewards. Who had one before there were titles gets it as well, and each is
// given once: whoever leads the guild after him has had no part in it.
void honour(Role& role) {
    auto guild = role.server.get<Guilds>().find(role.record.familyId);
    auto* taken = findIn(castleOf(role).taken, role.record.familyId);
    if (!guild || guild->leader != role.record.id || !taken) return;
    for (const Value::Field& row : table("league_battle_award").fields()) {
        int32_t title = row.value.i("chenghao");
        if (has(*taken, row.key.i()) && !has(*taken, title)) {
            taken->push_back(title);
            entitle(role, title);
        }
    }
}
const OnDeed returned([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) honour(role);
});

const OnCommand throne(askThrone, [](Role& role) { return throneOf(role); });
const OnCommand grade(Events::RECEIVE_WANGZUO_AWARD, [](Role& role, int32_t num) {
    bool isDue = any(throneOf(role).grades, [&](const ThroneGrade& grade) {
        return grade.num == num && grade.state == ThroneGrade::Claimable;
    });
    if (!isDue) throw Refused{nothingLeft};
    const Value& award = table("league_battle_award")[num];
    role.get<Bag>().claim(castleOf(role).taken[role.record.familyId], num, award["award_item"], award["award_num"]);
    honour(role);
});

// A leader who hands his guild over or dissolves it gets the throne's rewards by letter. The next leader doesn't get
// them again.
const OnDue thrones("王座奖励", {[](const Role& role, DueList& due) {
                                     for (const ThroneGrade& grade : throneOf(role).grades) {
                                         const Value& award = table("league_battle_award")[grade.num];
                                         if (grade.state == ThroneGrade::Claimable)
                                             due.add(grade.num, 0, award["award_item"], award["award_num"]);
                                     }
                                 },
                                 [](Role& role, const Due& due) {
                                     int32_t title = table("league_battle_award")[due.row].i("chenghao");
                                     entitle(role, title);
                                     if (!role.record.familyId) return;
                                     auto& taken = castleOf(role).taken[role.record.familyId];
                                     taken.insert(taken.end(), {due.row, title});
                                 }});

}  // namespace castle

int64_t demo::lordOfCastle(Server& server) { return castle::ownerOf(server).huizhangID; }
