#include "Dungeons.h"
#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Bosses.h"
#include "Deeds.h"
#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"

namespace dungeons {

using namespace demo;

enum Refusal {
    tooLow = -2101,
    noneLeft = -2102,
    notCleared = -2103,
    nothingWaits = -2104,
    alreadyInside = -2105,
    noPrivilege = -3610
};

const Value& rowOf(int32_t id) {
    const Value& row = table("duplicate")[id];
    if (row.isNull()) throw Refused{nothingWaits};
    return row;
}

// Throws when there is no entry left, and else takes it when the dungeon is over.
void checkEntry(Role& role, int32_t id) {
    const Value& row = rowOf(id);
    DungeonRuns& today = role.get<Dungeons>().of(id);
    if (role.record.lvl < row.i("level")) throw Refused{tooLow};
    if (role.record.vip < row.i("vip_level") || role.record.tequanLvl < row.i("tq_level")) throw Refused{noPrivilege};
    if (row.i("item") && !GameStatic::isPersonalBoss(id)) return;  // paid each time
    if (today.runs >= row.i("times") + today.bought) throw Refused{noneLeft};
}
void pay(Role& role, int32_t id) {
    constexpr int32_t bossScrolls = 18;
    const Value& row = rowOf(id);
    auto& visit = role.get<Excursion>();
    role.get<Bag>().mustHave(row.i("item"), row.i("item_num"));
    if (!visit.pay(id, bossScrolls, table("script")[id].i("xiangmo"))) throw Refused{Texts::mayNotGo};
    visit.pay(id, row.i("item"), row.i("item_num"));
}

void reward(Role& role, int32_t id) {
    auto award = awardOf(role, id);
    role.get<Bag>().reward(award.items, award.counts);
}

DungeonTargets targetsIn(const Scene& scene) {
    DungeonTargets left{};
    for (const auto& thing : scene.things)
        if (auto* monster = thing->as<Monster>(); monster && monster->hp > 0)
            ++(monster->row.i("boss") ? left.bosses : left.monsters);
    return left;
}

// At the gates and in the ruins nobody has to ask for the reward.
bool paysAtOnce(int32_t id) { return has(ExitFubenArr, id) || has(teskelmapId, id); }

// Whoever goes before the end has had his run when the boss has fallen: it isn't to be had again and again.
void stop(Role& role) {
    auto& own = role.get<Dungeons>();
    if (std::exchange(own.hasLoot, false)) own.count(own.current);
    own.current = 0;
}

// Who isn't through in time has failed, also while he is away, and is brought out a little later.
void endInTime(Role& role, Scene& place) {
    constexpr int64_t toLeave = 30'000;
    int64_t limit = DupVo::limitOf(place.id / 100 * 100) * int64_t{1000};
    if (!limit) return;
    role.server.after(limit, role, place, [](Role& role, Scene& place) {
        auto& visit = role.get<Excursion>();
        if (visit.isIn(place) && !visit.isOver()) {
            stop(role);
            visit.finish(dungeonFailed);
        }
    });
    role.server.after(limit + toLeave, role, place, [](Role& role, Scene& place) {
        if (role.get<Excursion>().isIn(place) && !role.get<Dungeons>().reward) role.get<Excursion>().end();
    });
}

const DungeonRules* rulesOf(const Dungeons& own) { return OnDungeon::find(own.current); }

// How many are left.
void tell(Role& role) {
    const DungeonRules* rules = rulesOf(role.get<Dungeons>());
    role.send(newDungeonTargets, targetsIn(*role.get<Excursion>().place()));
    if (rules && rules->venue.tell) rules->venue.tell(role);
}
void leave(Role& role) {
    const DungeonRules* rules = rulesOf(role.get<Dungeons>());
    stop(role);
    if (rules && rules->venue.left) rules->venue.left(role);
}
const Venue venue{tell, leave};

const OnCommand enter(enterDungeon, [](Role& role, int32_t id) {
    if (id == role.record.sceneId - 1) throw Refused{alreadyInside};
    checkEntry(role, id);
    pay(role, id);
    const DungeonRules* rules = OnDungeon::find(id);
    role.get<Excursion>().leave();  // what he is in may be of the same kind
    auto place = rules && rules->join ? rules->join(role) : nullptr;
    if (!place) {
        place = role.server.world.copy(id + 1);
        if (rules) rules->begin(role, *place);
    }
    role.send(newDungeonTargets, targetsIn(*place));
    role.get<Excursion>().begin(venue, place);
    role.get<Dungeons>().current = id;
    if (!rules) endInTime(role, *place);
});

// Whoever has killed them all is through.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto& own = role.get<Dungeons>();
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !own.current || rulesOf(own) || own.reward || !scene || scene->id != own.current + 1)
        return;
    DungeonTargets left = targetsIn(*scene);
    own.hasLoot = left.monsters + left.bosses && (own.hasLoot || table("robot")[monster].i("boss"));
    if (left.monsters + left.bosses) return;
    own.count(own.current);
    own.cleared[own.current] = 1;
    own.reward = own.current;
    role.get<Excursion>().finish(dungeonEnded, own.reward);
    if (paysAtOnce(own.current)) reward(role, std::exchange(own.reward, 0));
});

// Whoever has lost the answer asks again, and is led out all the same.
const OnCommand claim(Events::s_getfubenawad, [](Role& role, const DungeonId& dungeon) {
    auto& own = role.get<Dungeons>();
    bool waits = own.reward == dungeon.id, isThrough = own.current == dungeon.id && role.get<Excursion>().isOver();
    if (waits) reward(role, std::exchange(own.reward, 0));
    else if (!isThrough) throw Refused{nothingWaits};
});
// Whoever goes on without it has it all the same.
const OnDeed goesOn([](Role& role, Deed deed, int32_t scene, int32_t) {
    auto& own = role.get<Dungeons>();
    if (deed == Deed::Entered && own.reward && scene != own.reward + 1) reward(role, std::exchange(own.reward, 0));
});

const OnCommand leaves(Events::s_exitfuben, [](Role& role) { role.get<Excursion>().end(); });

// Only whoever is alone there may let it stand still. People may talk before he has arrived.
const OnCommand pause(pauseDungeon, [](Role& role, int32_t runs) {
    auto place = role.get<Dungeons>().current ? role.get<Excursion>().place() : nullptr;
    bool isAlone = place && !any(place->things, [&](const auto& thing) {
                       auto* player = thing->template as<Player>();
                       return player && &player->role != &role;
                   });
    if (isAlone) place->isPaused = !runs;
});

const OnCommand sweep(Events::s_saodang, [](Role& role, const DungeonId& dungeon) {
    checkEntry(role, dungeon.id);
    auto& own = role.get<Dungeons>();
    if (!valueIn(own.cleared, dungeon.id)) throw Refused{notCleared};
    pay(role, dungeon.id);
    ++own.of(dungeon.id).runs;
    role.get<Excursion>().earn(dungeon.id);
    reward(role, dungeon.id);
});

const OnCommand buy(buyDungeonRuns, [](Role& role, int32_t id, Count count) {
    const Value& row = rowOf(id);
    DungeonRuns& today = role.get<Dungeons>().of(id);
    if (today.bought + count > row["buy_times"][role.record.tequanLvl].i()) throw Refused{noneLeft};
    role.get<Bag>().spend(row["saodang"][0].i(), row["saodang"][1].i() * count);
    today.bought += count;
    return DungeonId{id, count};
});

const OnCommand records(Events::up_cailiaofubens, [](Role& role) {
    std::vector<DungeonRecord> all;
    auto& own = role.get<Dungeons>();
    for (const Value::Field& row : table("duplicate").fields()) {
        int32_t id = row.key.i();
        int32_t waits = id == MAP_FENGMO ? defenceState(role).buynum : own.reward == id;
        all.push_back({id, own.of(id).runs, waits, valueIn(own.cleared, id), own.of(id).bought});
    }
    return all;
});
const OnCommand record(Events::s_getfubennum, [](Role& role, Known<"duplicate"> id) {
    if (id == MAP_FENGMO) return defenceState(role);
    auto& own = role.get<Dungeons>();
    return DungeonState{id, own.of(id).runs, own.of(id).bought, 0, valueIn(own.cleared, id), 0, 0};
});

}  // namespace dungeons

void demo::Dungeons::count(int32_t id) {
    DungeonRuns &run = ofRun(id), &now = of(id);
    bool wasBought = ++run.runs > table("duplicate")[id].i("times");
    if (wasBought && &run != &now && now.bought) --now.bought;  // it was still left when the day began
}
demo::DungeonRuns demo::Dungeons::left(int32_t id, const DungeonRuns& last) const {
    return {.bought = std::clamp(table("duplicate")[id].i("times") + last.bought - last.runs, 0, last.bought)};
}

DupVo::Award demo::awardOf(Role& role, int32_t id) {
    return DupVo(id).cailaifuben(role.record.lvl, role.get<Player>().look.nhlvl, role.server.day());
}
