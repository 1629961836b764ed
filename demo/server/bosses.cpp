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

constexpr int32_t firstBoss = 100000000;

bool isAlive(Scene& scene, int32_t boss) { return scene.bossesBack[boss] <= scene.server.seconds(); }

// Scrolls come by themselves as long as somebody has few of these. What he has read lies beside them, and goes last.
struct Scrolls {
    static constexpr const char* saved = "bossscrolls";
    static constexpr int32_t interval = 1800;
    explicit Scrolls(Role& role) : role(role), next(role.server.seconds() + interval) {}
    template <class S> void body(S& s) { s(held, next, read); }

    static int32_t most() { return table("fight_sundry")[21][0].i(); }
    int32_t count() {
        int32_t now = role.server.seconds();
        next = std::min(next, now + interval);  // the clock may have been ahead
        for (; held < most() && next <= now; next += interval) ++held;
        if (isFull()) next = now + interval;
        return held + read;
    }
    bool isFull() const { return held >= most(); }
    void change(int32_t by) {
        int32_t all = count() - read + by;
        held = std::clamp(all, 0, most());
        read += all - held;
        tell();
    }
    void tell() {
        constexpr int32_t scrollsChanged = 23;  // what the push valuesChanged is about
        role.send(valuesChanged, role.record.id, scrollsChanged, 0, 0, count());
    }
    // Whoever waits for the next one hears of it.
    void tellNext() {
        role.server.after((next - role.server.seconds()) * 1000, role, [](Role& role) {
            auto& own = role.get<Scrolls>();
            if (int32_t known = own.held; own.count() > known + own.read) own.tell();
        });
    }

    Role& role;
    int32_t held = 3, next, read = 0;
};

std::vector<WorldBosses> worldBosses(World& world) {
    std::vector<WorldBosses> groups;
    for (const Value::Field& group : table("scene_boss").fields()) {
        WorldBosses bosses{group.key.i(), {}};
        for (const Value& row : group.value.items()) {
            auto scene = world.scene(row.i("scene"));
            int32_t alive = 0;
            for (const Value& boss : row["monster"].items()) alive += scene && isAlive(*scene, boss.i());
            bosses.data.push_back({row.i("scene"), alive});
        }
        groups.push_back(bosses);
    }
    return groups;
}

// When bosses for players of all servers can be fought today. The last minute belongs to it.
struct ForeignHours {
    explicit ForeignHours(const Server& server) : day(Server::startOf(server.date())) {}
    int32_t at(int hour) const {
        constexpr int32_t activity = 31;
        return day + DateUtil::getTimeMint(table("activity")[activity]["open_time"][hour].i()) * 60;
    }
    int32_t day, begin = at(0), end = at(1) + 59;
};

std::vector<BossLife> fieldBosses(Server& server, int32_t kind) {
    constexpr int32_t island = 3, foreign = 1;  // sets of the table
    const int32_t end = ForeignHours(server).end, tomorrow = Server::startOf(server.date() + 1);
    std::vector<BossLife> bosses;
    for (const auto& [id, row] : table("scene_elite").fields()) {
        int32_t set = row.i("type");
        int32_t listed = set == island ? BossLives::Island : set == foreign ? BossLives::Foreign : BossLives::Ordinary;
        if (id.i() < firstBoss || listed != kind) continue;
        BossLife boss{id.i(), {}};
        for (const Value& place : row["scene"].items())
            if (auto scene = server.world.scene(place.i())) {
                int32_t back = scene->bossesBack[boss.id];
                if (kind == BossLives::Foreign) back = back < tomorrow ? end : 0;  // 0 when he has fallen today
                boss.arr.push_back({scene->id, back});
            }
        bosses.push_back(boss);
    }
    return bosses;
}

const OnCommand lives(listBossLives, [](Role& role, int32_t kind) {
    BossLives lives{kind, {}, {}};
    if (kind != BossLives::World) {
        lives.bosses = fieldBosses(role.server, kind);
        return lives;
    }
    auto& scrolls = role.get<Scrolls>();
    lives.groups = worldBosses(role.server.world);
    lives.itemnum = scrolls.count();
    lives.timenum = scrolls.isFull() ? -1 : scrolls.next;
    if (!scrolls.isFull()) scrolls.tellNext();
    return lives;
});

const OnUse scroll("boss_scroll", OnUse::always, [](Role& role, const Value& effect, int32_t count) {
    role.get<Scrolls>().read += effect.i("value") * count;
    role.get<Scrolls>().tell();
});

// Whom he has called.
struct Called {
    static constexpr bool passes = true;
    std::vector<std::weak_ptr<Monster>> bosses;
};
const OnUse calls("call_boss", OnUse::once, [](Role& role, const Value& effect, int32_t) {
    constexpr int32_t notNow = -1373;
    const Player& player = role.get<Player>();
    if (!player.scene || !player.scene->refills) throw Refused{notNow};
    Scene& scene = *player.scene;
    Cell before = player.cell();
    before.y += 3;
    Monster& boss = scene.spawn(effect.i("value"), scene.openNear(before));
    boss.isCalled = true;
    role.get<Called>().bosses.push_back({std::shared_ptr<Monster>(boss.shared_from_this(), &boss)});
});
// Who couldn't fell him before the world ends calls him again. The scroll may have been bought with vouchers.
const OnEnd calledInVain([](Role& role) {
    std::map<int64_t, int32_t> alive;
    for (const auto& called : role.get<Called>().bosses)
        if (auto boss = called.lock(); boss && boss->hp > 0) ++alive[boss->record.cid];
    for (const auto& [item, row] : table("prop").fields())
        if (const Value& effect = row["effect"]; effect["name"].view() == "call_boss")
            role.get<Bag>().give(item.i(), valueIn(alive, effect.i("value")), Came::Back, 0, true);
});

// Who wants to hear of which boss.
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

enum InRing : int32_t { KilledInRing = 1, ComesInRing };  // what is told there in place of the time
// Of a scene, or of the one that he is in or on his way to.
Elites elitesOf(Role& role, int32_t id) {
    Elites here{id ? id : role.record.sceneId, {}};
    Player& player = role.get<Player>();
    auto scene = player.scene && player.scene->id == here.scene ? player.scene->shared_from_this()
                                                                : role.server.world.scene(here.scene);
    constexpr int32_t comesAtHours = 5;            // a kind of scene
    enum AtHours : int32_t { Comes = 1, Killed };  // what is told there in place of the time
    if (!scene) return here;
    for (const Value& boss : table("scene_elite")[here.scene]["id"].items()) {
        int32_t back = scene->bossesBack[boss.i()], away = std::max(back - role.server.seconds(), 0);
        const Value& hours = table("elite")[boss.i()]["interval"];
        bool isToday = hours.size() && back < Server::startOf(role.server.date() + 1);
        Calendar next(int64_t{back} * 1000);
        if (away && scene->row().i("day_type") == comesAtHours) away = isToday ? Comes : Killed;
        if (away && isRing(here.scene)) away = isToday ? ComesInRing : KilledInRing;
        here.monsters.push_back({boss.i(), away, away && isToday ? next.hours * 100 + next.minutes : hours[0].i()});
    }
    return here;
}
const OnCommand elites(listElites, [](Role& role, int32_t id) { return elitesOf(role, id); });

// Dungeons have a door of their own.
const OnCommand leave(Events::bigactivity_exit, [](Role& role) {
    auto scene = role.get<Player>().scene;
    if (!scene) return;
    if (scene->refills || Battle::of(role)) return bringHome(role);
    if (auto ground = OnBattleground::find(scene->id)) ground->leave(role, scene->id);
});

bool isBattlefield(int32_t scene) { return scene >= MAP_KFBOSS && scene < MAP_KFBOSS + 100; }

// Battlefields with bosses, as long as these are there.
void checkForeign(Role& role, int32_t id) {
    constexpr int32_t notNow = 215392;
    auto scene = role.server.world.scene(id);
    bool isThere = scene && any(scene->row()["monster"].fields(),
                                [&](const Value::Field& boss) { return isAlive(*scene, boss.key.i()); });
    ForeignHours today(role.server);
    int32_t now = role.server.seconds();
    if (now < today.begin || now > today.end || !isThere) throw Refused{notNow};
}
const OnGate foreign(MAP_KFBOSS, checkForeign), other(MAP_KFBOSS + 1, checkForeign);

// Who has hurt the boss of a battlefield, the most first.
struct Damage {
    static constexpr bool passes = true;
    std::map<int32_t, std::vector<BattleRank>> ranks;  // by the scene
};

// Another boss than the last time.
void beginRanks(const Scene& scene) {
    bool isNew = any(scene.things, [](const auto& thing) {
        auto* boss = thing->template as<Monster>();
        return boss && boss->row.i("boss") && boss->hp == boss->maxhp;
    });
    if (isNew) scene.server.get<Damage>().ranks.erase(scene.id);
}

void tellDamage(const Scene& scene) {
    const auto& ranks = scene.server.get<Damage>().ranks[scene.id];
    for (const auto& thing : scene.things) {
        auto* player = thing->as<Player>();
        if (!player) continue;
        auto own = std::ranges::find(ranks, player->id, &BattleRank::id);
        bool isRanked = own != ranks.end();
        player->role.send(newBattlePhase, Battlefield::Phase{.jifen = isRanked ? own->jifen : 0});
        player->role.send(newBattleRanks, BattleRanks{.ranks = shortened(ranks, &BattleRank::id, player->role),
                                                      .own = isRanked ? int32_t(own - ranks.begin()) + 1 : 0});
    }
}

const OnDeed joins([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered || !isBattlefield(scene)) return;
    beginRanks(*role.get<Player>().scene);
    tellDamage(*role.get<Player>().scene);
});

// Whoever has lost his line in the middle of the fight may come back for a moment, and then load the scene.
bool mayComeBack(Role& owner, const Scene& scene) {
    return !owner.get<Player>().scene && owner.record.hp > 0 && owner.record.sceneId == scene.id &&
           scene.server.seconds() <= owner.record.serverTime + toComeBack;
}
// Whoever strikes a boss first gets what it leaves, as long as he is there and lives.
const OnHurt owned([](Living& target, int64_t, Player& by) {
    constexpr int32_t ownerChanged = 12;  // what the push valuesChanged is about
    auto* boss = target.as<Monster>();
    if (!boss || !boss->row.i("boss")) return;
    auto owner = boss->scene->find<Player>(boss->record.killer);
    if (owner && owner->hp > 0) return;
    auto away = owner ? nullptr : by.role.server.accounts.findRole(boss->record.killer);
    if (away && mayComeBack(*away, *boss->scene)) return;
    boss->record.killer = by.id;
    boss->record.customDesc = by.role.record.nickname;
    boss->scene->sendNear(*boss, valuesChanged, boss->id, ownerChanged, by.id, boss->record.customDesc);
});
// Who is half dead fights the harder.
const OnHurt enraged([](Living& target, int64_t damage, Player&) {
    constexpr int32_t rage = 45, percent = 30;
    auto* boss = target.as<Monster>();
    int64_t half = target.maxhp / 2;
    if (boss && boss->row.i("boss") && target.hp > half && target.hp - damage <= half)
        affect(target, rage, percent, table("state")[rage].i("last"), target);
});

const OnHurt hurtTogether([](Living& target, int64_t damage, Player& by) {
    auto* boss = target.as<Monster>();
    Scene& scene = *target.scene;
    if (!boss || !boss->row.i("boss") || !isBattlefield(scene.id)) return;
    if (target.hp == target.maxhp) beginRanks(scene);
    auto& ranks = scene.server.get<Damage>().ranks[scene.id];
    auto own = std::ranges::find(ranks, by.id, &BattleRank::id);
    if (own == ranks.end()) own = ranks.insert(own, {by.id, by.role.record.nickname, 0, 0});
    own->jifen += static_cast<int32_t>(damage);
    std::ranges::stable_sort(ranks, std::greater(), &BattleRank::jifen);
    tellDamage(scene);
});

const OnCommand personal(Events::S_GeRenFuBenData, [](Role& role) {
    std::vector<PersonalBoss> counts;
    for (const Value::Field& row : table("duplicate").fields())
        if (GameStatic::isPersonalBoss(row.key.i()))
            counts.push_back({row.key.i(), role.get<Dungeons>().of(row.key.i()).runs});
    return counts;
});

// Lists of bosses count on by themselves from there, and whoever is there asks who else lives.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    constexpr int32_t inList = 10, bossDied = 757;
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !scene) return;
    const Value& bosses = table("scene_elite");
    auto here = bosses[scene->id]["id"].items();
    if (bosses[monster].isNull() && !any(here, [&](const Value& boss) { return boss.i() == monster; })) return;
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat) other.chat->send(chatNoticeCame, inList, bossDied, scene->id, monster);
    });
});

// In the ring it is over when no boss is left for today.
const OnDeed duelled([](Role& role, Deed deed, int32_t, int32_t) {
    constexpr int32_t inChat = 6, ringClearedNotice = 645;
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !scene || !isRing(scene->id)) return;
    if (any(elitesOf(role, scene->id).monsters, [](const EliteMonster& one) { return one.mstate != KilledInRing; }))
        return;
    role.server.accounts.eachRole([&](Role& other) {
        if (other.chat && other.get<Player>().scene == scene)
            other.chat->send(chatNoticeCame, inChat, ringClearedNotice);
    });
});

// The newest in front.
struct RareDrops {
    static constexpr const char* saved = "raredrops";
    std::vector<RareDrop> all;
};

const OnCommand rareDrops(Events::s_jipindiaoluo, [](Role& role) { return role.server.get<RareDrops>().all; });

}  // namespace bosses

int32_t starsOf(const Value& robot) {
    constexpr int32_t levelsOfAStar = 8, most = 5;
    return std::min(1 + robot.i("lvl") / levelsOfAStar, most);
}

static const OnGain scrolls(18, [](Role& role, int64_t count) {
    role.get<bosses::Scrolls>().change(static_cast<int32_t>(count));
});

bool useBossScrolls(Role& role, int32_t count) {
    auto& scrolls = role.get<bosses::Scrolls>();
    if (scrolls.count() < count) return false;
    if (count) scrolls.change(-count);
    return true;
}

void noteDrops(const Monster& boss, int64_t killer, const std::vector<ItemRecord>& items) {
    constexpr int32_t rare = 3, inChat = 6, rareDrop = 103;
    constexpr size_t kept = 50;
    Server& server = boss.scene->server;
    auto role = server.accounts.findRole(killer);
    if (!role || !boss.row.i("boss")) return;
    auto& all = server.get<bosses::RareDrops>().all;
    const std::string& name = role->record.nickname;
    auto colour = [](const ItemRecord& item) { return table("item")[item.cid].i("color"); };
    for (const ItemRecord& item : items)
        if (colour(item) >= rare)
            all.insert(all.begin(), {name, killer, boss.scene->id, boss.record.cid, item.cid, server.seconds()});
    auto best = std::ranges::max_element(items, {}, colour);  // the news has one line for each boss
    if (best != items.end() && colour(*best) >= rare)
        server.accounts.eachRole([&](Role& other) {
            if (other.chat)
                other.chat->send(chatNoticeCame, inChat, rareDrop, name, boss.scene->id, boss.record.cid, best->cid);
        });
    if (all.size() > kept) all.resize(kept);
}

}  // namespace demo
