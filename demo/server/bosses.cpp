// Bosses: when they are alive, who gets their items, the scrolls that open the way to them, and the battlefields on
// which the players of all servers fight for a boss.
#include "Bosses.h"
#include "Asked.h"
#include "Bag.h"
#include "base/calendar.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Battle.h"
#include "Deeds.h"
#include "Dungeons.h"
#include "Excursion.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/messages.h"
#include "features/bosses/personal/events.h"
#include "features/chat/messages.h"
#include "Fighter.h"
#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "OnBattleground.h"
#include "OnCommand.h"
#include "OnEnd.h"
#include "OnGate.h"
#include "OnHurt.h"
#include "Scene.h"
#include "Server.h"
#include "session/messages.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

namespace demo {

namespace bosses {

constexpr int32_t firstBoss = 100000000;  // smaller keys of the table "scene_elite" are scenes

bool isBoss(const Value& robot) { return robot.i("boss") > 0; }
bool isAlive(Scene& scene, int32_t boss) { return scene.bossesBack[boss] <= scene.server.seconds(); }

// The scrolls (勇者卷轴) with which the player enters the rooms of world bosses. He gets one every half an hour until
// he has a certain number. Scrolls from items are stored separately, and are used up last.
struct Scrolls {
    static constexpr const char* saved = "bossscrolls";
    static constexpr int32_t interval = 1800;
    explicit Scrolls(Role& role) : role(role), next(role.server.seconds() + interval) {}
    template <class S> void body(S& s) { s(held, next, read); }

    static int32_t mostFree() { return table("fight_sundry")[21][0].i(); }
    bool isFull() const { return held >= mostFree(); }

    // Adds the free scrolls that are due, and returns the number of all scrolls.
    int32_t update() {
        int32_t now = role.server.seconds();
        next = std::min(next, now + interval);  // `next` is too late if the clock was ahead when it was saved
        for (; held < mostFree() && next <= now; next += interval) ++held;
        if (isFull()) next = now + interval;
        return held + read;
    }
    // Adds scrolls, or removes them if `difference` is negative. This changes the number of free scrolls first, which
    // stays between 0 and mostFree(). The rest is added to the scrolls from items, or removed from them.
    void change(int32_t difference) {
        update();
        int32_t newCount = held + difference;
        held = std::clamp(newCount, 0, mostFree());
        read += newCount - held;
        tell();
    }
    void tell() {
        constexpr int32_t scrollsChanged = 23;  // the kind of value in the message
        role.send(valuesChanged, role.record.id, scrollsChanged, 0, 0, update());
    }
    // Tells the client when the next free scroll has come.
    void tellNext() {
        role.server.after((next - role.server.seconds()) * 1000, role, [](Role& role) {
            auto& scrolls = role.get<Scrolls>();
            int32_t countBefore = scrolls.held + scrolls.read;
            if (scrolls.update() > countBefore) scrolls.tell();
        });
    }

    Role& role;
    int32_t held = 3;  // free scrolls
    int32_t next;      // the second in which the player gets the next free scroll
    int32_t read = 0;  // scrolls from items
};

// Returns how many world bosses are alive in each scene.
std::vector<WorldBosses> worldBosses(World& world) {
    std::vector<WorldBosses> groups;
    for (const auto& [group, rows] : table("scene_boss").fields()) {
        WorldBosses bosses{group.i(), {}};
        for (const Value& row : rows.items()) {
            auto scene = world.scene(row.i("scene"));
            int32_t aliveCount = 0;
            for (const Value& boss : row["monster"].items())
                if (scene && isAlive(*scene, boss.i())) ++aliveCount;
            bosses.data.push_back({row.i("scene"), aliveCount});
        }
        groups.push_back(bosses);
    }
    return groups;
}

// The time of today in which the players of all servers can fight for bosses, in seconds since 1970. The table has
// hours and minutes; the last minute is included.
struct ForeignHours {
    explicit ForeignHours(const Server& server) : day(Server::startOf(server.date())) {}
    int32_t at(int index) const {
        constexpr int32_t activity = 31;
        return day + DateUtil::getTimeMint(table("activity")[activity]["open_time"][index].i()) * 60;
    }
    int32_t day, begin = at(0), end = at(1) + 59;
};

// The list to which a boss belongs, by the field "type" of the table.
BossLives::Kind listOf(int32_t type) {
    constexpr int32_t foreign = 1, island = 3;
    if (type == island) return BossLives::Island;
    return type == foreign ? BossLives::Foreign : BossLives::Ordinary;
}

// Returns the bosses of a list, and for each of their scenes the second in which the boss is alive again.
std::vector<BossLife> fieldBosses(Server& server, int32_t kind) {
    const int32_t battleEnd = ForeignHours(server).end, tomorrow = Server::startOf(server.date() + 1);
    std::vector<BossLife> bosses;
    for (const auto& [id, row] : table("scene_elite").fields()) {
        bool isListed = id.i() >= firstBoss && listOf(row.i("type")) == kind;
        if (!isListed) continue;
        BossLife boss{id.i(), {}};
        for (const Value& place : row["scene"].items()) {
            auto scene = server.world.scene(place.i());
            if (!scene) continue;
            int32_t aliveAgain = scene->bossesBack[boss.id];
            // For a boss of all servers the client expects the end of the battle, or 0 if the boss was killed today.
            if (kind == BossLives::Foreign) aliveAgain = aliveAgain < tomorrow ? battleEnd : 0;
            boss.arr.push_back({scene->id, aliveAgain});
        }
        bosses.push_back(boss);
    }
    return bosses;
}

// Returns the bosses of a list. For world bosses the answer also contains the number of the player's scrolls.
const OnCommand lives(listBossLives, [](Role& role, int32_t kind) {
    BossLives lives{kind, {}, {}};
    if (kind != BossLives::World) {
        lives.bosses = fieldBosses(role.server, kind);
        return lives;
    }
    auto& scrolls = role.get<Scrolls>();
    lives.groups = worldBosses(role.server.world);
    lives.itemnum = scrolls.update();
    lives.timenum = scrolls.isFull() ? -1 : scrolls.next;
    if (!scrolls.isFull()) scrolls.tellNext();
    return lives;
});

const OnUse scroll("boss_scroll", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    role.get<Scrolls>().read += effect.i("value") * count;
    role.get<Scrolls>().tell();
});

// The bosses that the player has summoned with items.
struct SummonedBosses {
    static constexpr bool passes = true;
    std::vector<std::weak_ptr<Monster>> bosses;
};
const OnUse summon("call_boss", OnUse::once, [](Role& role, const Value& effect, int32_t) {
    constexpr int32_t notNow = -1373;
    const Player& player = role.get<Player>();
    bool isInOpenWorld = player.scene && player.scene->refills;
    if (!isInOpenWorld) throw Refused{notNow};
    Scene& scene = *player.scene;
    Cell inFrontOfPlayer = player.cell();
    inFrontOfPlayer.y += 3;
    Monster& boss = scene.spawn(effect.i("value"), scene.openNear(inFrontOfPlayer));
    boss.isCalled = true;
    role.get<SummonedBosses>().bosses.push_back({std::shared_ptr<Monster>(boss.shared_from_this(), &boss)});
});
// When the server ends, the player gets the item back for each summoned boss that is still alive. The item is bound,
// because it may have been bought with vouchers.
const OnEnd refundSummons([](Role& role) {
    std::map<int64_t, int32_t> aliveBosses;
    for (const auto& summoned : role.get<SummonedBosses>().bosses)
        if (auto boss = summoned.lock(); boss && boss->hp > 0) ++aliveBosses[boss->record.cid];
    for (const auto& [item, row] : table("prop").fields()) {
        const Value& effect = row["effect"];
        if (effect["name"].view() != "call_boss") continue;
        int32_t count = valueIn(aliveBosses, effect.i("value"));
        role.get<Bag>().give(item.i(), count, Came::Back, 0, true);
    }
});

// The bosses about whose return the player wants to be reminded.
struct Reminders {
    static constexpr const char* saved = "bossreminders";
    std::vector<int32_t> bosses;
};

const OnCommand remind(remindOfBoss, [](Role& role, int32_t boss, int32_t on) {
    auto& bosses = role.get<Reminders>().bosses;
    std::erase(bosses, boss);
    if (on && !table("scene_elite")[boss].isNull()) bosses.push_back(boss);
    return bosses;
});

const OnCommand stars(Events::sendanimerxing_lvl, [](Role&, int32_t scene, int32_t boss) {
    return BossStars{scene, boss, starsOf(table("robot")[boss])};
});

// These states tell the client whether a dead boss comes again today. They are used in the ring (激斗场), and in scenes
// whose bosses come at fixed hours. For other scenes the server sends the seconds until the boss is alive again.
enum InRing : int32_t { KilledInRing = 1, ComesInRing };
enum AtHours : int32_t { ComesToday = 1, KilledToday };

// Returns what the client shows of a boss: 0 if it is alive, otherwise usually the seconds until it is alive again, and
// the time of the day at which it comes next, such as 1930. In the ring and in scenes with fixed hours, a state from
// InRing or AtHours replaces the seconds.
EliteMonster eliteOf(Scene& scene, int32_t boss) {
    constexpr int32_t bossesAtHours = 5;  // the kind of scene
    int32_t aliveAgain = scene.bossesBack[boss];
    int32_t secondsLeft = std::max(aliveAgain - scene.server.seconds(), 0);
    const Value& hours = table("elite")[boss]["interval"];
    if (!secondsLeft) return {boss, 0, hours[0].i()};

    bool comesToday = hours.size() && aliveAgain < Server::startOf(scene.server.date() + 1);
    int32_t state = secondsLeft;
    if (scene.row().i("day_type") == bossesAtHours) state = comesToday ? ComesToday : KilledToday;
    if (isRing(scene.id)) state = comesToday ? ComesInRing : KilledInRing;
    if (!comesToday) return {boss, state, hours[0].i()};
    Calendar next(int64_t{aliveAgain} * 1000);
    return {boss, state, next.hours * 100 + next.minutes};
}

// Returns the bosses of a scene. 0 stands for the scene in which the player is, or to which he is on his way.
Elites elitesOf(Role& role, int32_t sceneId) {
    Elites elites{sceneId ? sceneId : role.record.sceneId, {}};
    Player& player = role.get<Player>();
    bool isThere = player.scene && player.scene->id == elites.scene;
    auto scene = isThere ? player.scene->shared_from_this() : role.server.world.scene(elites.scene);
    if (!scene) return elites;
    for (const Value& boss : table("scene_elite")[elites.scene]["id"].items())
        elites.monsters.push_back(eliteOf(*scene, boss.i()));
    return elites;
}
const OnCommand elites(listElites, [](Role& role, int32_t id) { return elitesOf(role, id); });

// Leaves a scene with bosses. Dungeons have another command for that.
const OnCommand leave(Events::bigactivity_exit, [](Role& role) {
    auto scene = role.get<Player>().scene;
    if (!scene) return;
    if (scene->refills || Battle::of(role)) return bringHome(role);
    if (auto battleground = OnBattleground::find(scene->id)) battleground->leave(role, scene->id);
});

// True for a battlefield on which the players of all servers fight for a boss.
bool isBattlefield(int32_t scene) { return scene >= MAP_KFBOSS && scene < MAP_KFBOSS + 100; }

// Refuses the player if the battlefield isn't open. It is open at certain hours, as long as one of its bosses is alive.
void checkBattlefield(Role& role, int32_t id) {
    constexpr int32_t notNow = 215392;
    auto scene = role.server.world.scene(id);
    auto isBossAlive = [&](const Value::Field& boss) { return isAlive(*scene, boss.key.i()); };
    bool isAnyAlive = scene && any(scene->row()["monster"].fields(), isBossAlive);
    ForeignHours today(role.server);
    int32_t now = role.server.seconds();
    bool isOpen = today.begin <= now && now <= today.end;
    if (!isOpen || !isAnyAlive) throw Refused{notNow};
}
const OnGate firstGate(MAP_KFBOSS, checkBattlefield), secondGate(MAP_KFBOSS + 1, checkBattlefield);

// The damage that players have done to the boss of a battlefield, by scene. The highest is first.
struct Damage {
    static constexpr bool passes = true;
    std::map<int32_t, std::vector<BattleRank>> ranks;
};

// Clears the ranking if the boss hasn't been hurt yet, because it belongs to an earlier boss then.
void clearOldRanking(const Scene& scene) {
    bool isBossUnhurt = any(scene.things, [](const auto& thing) {
        auto* boss = thing->template as<Monster>();
        return boss && isBoss(boss->row) && boss->hp == boss->maxhp;
    });
    if (isBossUnhurt) scene.server.get<Damage>().ranks.erase(scene.id);
}

// Sends the ranking to all players in the scene, each with his own damage and place. The place is 0 without damage.
void tellDamage(const Scene& scene) {
    const auto& ranks = scene.server.get<Damage>().ranks[scene.id];
    for (const auto& thing : scene.things) {
        auto* player = thing->as<Player>();
        if (!player) continue;
        int place = indexOf(ranks, player->id, &BattleRank::id) + 1;
        int32_t damage = fieldOf(ranks, player->id, &BattleRank::id, &BattleRank::jifen);
        player->role.send(newBattlePhase, Battlefield::Phase{.jifen = damage});
        BattleRanks ranking{.ranks = shortened(ranks, &BattleRank::id, player->role), .own = place};
        player->role.send(newBattleRanks, ranking);
    }
}

const OnDeed joins([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered || !isBattlefield(scene)) return;
    clearOldRanking(*role.get<Player>().scene);
    tellDamage(*role.get<Player>().scene);
});

// True if the player has lost his connection in this scene and still has time to return.
bool mayReturn(Role& role, const Scene& scene) {
    bool wasThereAlive = role.record.hp > 0 && role.record.sceneId == scene.id;
    bool hasTime = scene.server.seconds() <= role.record.serverTime + toComeBack;
    return !role.get<Player>().scene && wasThereAlive && hasTime;
}
// True if the boss belongs to a player who is alive in its scene, or who has lost his connection there and still has
// time to return.
bool hasOwner(const Monster& boss) {
    const Scene& scene = *boss.scene;
    int64_t ownerId = boss.record.killer;
    if (auto owner = scene.find<Player>(ownerId)) return owner->hp > 0;
    auto absentOwner = scene.server.accounts.findRole(ownerId);
    return absentOwner && mayReturn(*absentOwner, scene);
}
// The first player who hits a boss owns it: he gets the items that it drops. If he dies or leaves, the next player who
// hits the boss becomes its owner. An owner who has lost his connection can come back for some time.
const OnHurt changeOwner([](Living& target, int64_t, Player& attacker) {
    constexpr int32_t ownerChanged = 12;  // the kind of value in the message
    auto* boss = target.as<Monster>();
    if (!boss || !isBoss(boss->row) || hasOwner(*boss)) return;
    boss->record.killer = attacker.id;
    boss->record.customDesc = attacker.role.record.nickname;
    boss->scene->sendNear(*boss, valuesChanged, boss->id, ownerChanged, attacker.id, boss->record.customDesc);
});
// A boss hits harder as soon as it has lost half of its life.
const OnHurt enrage([](Living& target, int64_t damage, Player&) {
    constexpr int32_t rage = 45, percent = 30;
    auto* boss = target.as<Monster>();
    if (!boss || !isBoss(boss->row)) return;
    int64_t halfLife = target.maxhp / 2;
    bool losesHalf = target.hp > halfLife && target.hp - damage <= halfLife;
    if (losesHalf) affect(target, rage, percent, table("state")[rage].i("last"), target);
});

// Adds the damage that a player does to the boss of a battlefield to the ranking, and sends it to all players there.
const OnHurt rankDamage([](Living& target, int64_t damage, Player& attacker) {
    auto* boss = target.as<Monster>();
    Scene& scene = *target.scene;
    if (!boss || !isBoss(boss->row) || !isBattlefield(scene.id)) return;
    if (target.hp == target.maxhp) clearOldRanking(scene);
    auto& ranks = scene.server.get<Damage>().ranks[scene.id];
    auto rank = std::ranges::find(ranks, attacker.id, &BattleRank::id);
    if (rank == ranks.end()) rank = ranks.insert(rank, {attacker.id, attacker.role.record.nickname, 0, 0});
    rank->jifen += static_cast<int32_t>(damage);
    std::ranges::stable_sort(ranks, std::greater(), &BattleRank::jifen);
    tellDamage(scene);
});

// Returns how often the player has killed each personal boss (个人首领) today.
const OnCommand personal(Events::S_GeRenFuBenData, [](Role& role) {
    std::vector<PersonalBoss> counts;
    for (const Value::Field& row : table("duplicate").fields())
        if (GameStatic::isPersonalBoss(row.key.i()))
            counts.push_back({row.key.i(), role.get<Dungeons>().of(row.key.i()).runs});
    return counts;
});

// Tells all clients that a boss was killed, so that their lists of bosses count the time until it returns.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    constexpr int32_t inList = 10, bossDied = 757;
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !scene) return;
    const Value& bosses = table("scene_elite");
    bool isInScene = any(bosses[scene->id]["id"].items(), [&](const Value& boss) { return boss.i() == monster; });
    if (bosses[monster].isNull() && !isInScene) return;
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat) other.chat->send(chatNoticeCame, inList, bossDied, scene->id, monster);
    });
});

// Tells the players in the ring (激斗场) when its last boss of the day was killed.
const OnDeed killedInRing([](Role& role, Deed deed, int32_t, int32_t) {
    constexpr int32_t inChat = 6, ringClearedNotice = 645;
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !scene || !isRing(scene->id)) return;
    auto isLeft = [](const EliteMonster& boss) { return boss.mstate != KilledInRing; };
    if (any(elitesOf(role, scene->id).monsters, isLeft)) return;
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat && other.get<Player>().scene == scene)
            other.chat->send(chatNoticeCame, inChat, ringClearedNotice);
    });
});

// Rare items that bosses have dropped, the latest first.
struct RareDrops {
    static constexpr const char* saved = "raredrops";
    std::vector<RareDrop> all;
};

const OnCommand rareDrops(Events::s_jipindiaoluo, [](Role& role) { return role.server.get<RareDrops>().all; });

}  // namespace bosses

int32_t starsOf(const Value& robot) {
    constexpr int32_t levelsPerStar = 8, mostStars = 5;
    return std::min(1 + robot.i("lvl") / levelsPerStar, mostStars);
}

// The number 18 stands for boss scrolls in lists of items.
static const OnGain scrolls(18, [](Role& role, int64_t count) {
    role.get<bosses::Scrolls>().change(static_cast<int32_t>(count));
});

bool useBossScrolls(Role& role, int32_t count) {
    auto& scrolls = role.get<bosses::Scrolls>();
    if (scrolls.update() < count) return false;
    if (count) scrolls.change(-count);
    return true;
}

// Adds the rare items that a boss has dropped to the list of rare items, and announces the best one in the chat.
void noteDrops(const Monster& boss, int64_t killer, const std::vector<ItemRecord>& items) {
    constexpr int32_t rareColour = 3, inChat = 6, rareDropNotice = 103;
    constexpr size_t dropsKept = 50;
    Server& server = boss.scene->server;
    auto role = server.accounts.findRole(killer);
    if (!role || !bosses::isBoss(boss.row)) return;
    auto& drops = server.get<bosses::RareDrops>().all;
    const std::string& name = role->record.nickname;
    int32_t scene = boss.scene->id, bossId = boss.record.cid;
    auto colourOf = [](const ItemRecord& item) { return table("item")[item.cid].i("color"); };
    for (const ItemRecord& item : items)
        if (colourOf(item) >= rareColour)
            drops.insert(drops.begin(), {name, killer, scene, bossId, item.cid, server.seconds()});
    if (drops.size() > dropsKept) drops.resize(dropsKept);

    // The chat names only the best item of each boss.
    auto best = std::ranges::max_element(items, {}, colourOf);
    if (best == items.end() || colourOf(*best) < rareColour) return;
    server.accounts.eachRole([&](Role& other) {
        if (other.chat) other.chat->send(chatNoticeCame, inChat, rareDropNotice, name, scene, bossId, best->cid);
    });
}

}  // namespace demo
