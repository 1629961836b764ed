// Dungeons (副本): scenes that are created for one player, who has to kill all monsters in them in a certain time. Each
// dungeon can be entered some times a day. Those with rules of their own are rows of OnDungeon.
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
    noReward = -2104,
    alreadyInside = -2105,
    noPrivilege = -3610
};

// The row of the dungeon in the table. Refuses a number that isn't a dungeon.
const Value& rowOf(int32_t id) {
    const Value& row = table("duplicate")[id];
    if (row.isNull()) throw Refused{noReward};
    return row;
}

// Refuses a player who can't enter the dungeon: his level or his privileges are too low, or he has no entries left
// today.
void checkEntry(Role& role, int32_t id) {
    const Value& row = rowOf(id);
    DungeonRuns& today = role.get<Dungeons>().of(id);
    if (role.record.lvl < row.i("level")) throw Refused{tooLow};
    bool hasPrivileges = role.record.vip >= row.i("vip_level") && role.record.tequanLvl >= row.i("tq_level");
    if (!hasPrivileges) throw Refused{noPrivilege};
    // Dungeons whose entry costs an item can be entered any number of times, except those of personal bosses.
    bool isPaidEachTime = row.i("item") && !GameStatic::isPersonalBoss(id);
    if (isPaidEachTime) return;
    if (today.runs >= row.i("times") + today.bought) throw Refused{noneLeft};
}
// Takes the boss scrolls and the items that the entry costs, or none of them if the player has too few.
void payEntry(Role& role, int32_t id) {
    constexpr int32_t bossScroll = 18;
    const Value& row = rowOf(id);
    int32_t item = row.i("item"), itemCount = row.i("item_num"), scrollCount = table("script")[id].i("xiangmo");
    auto& excursion = role.get<Excursion>();
    role.get<Bag>().mustHave(item, itemCount);
    if (!excursion.pay(id, bossScroll, scrollCount)) throw Refused{Texts::mayNotGo};
    excursion.pay(id, item, itemCount);
}

void reward(Role& role, int32_t id) {
    auto award = awardOf(role, id);
    role.get<Bag>().reward(award.items, award.counts);
}

// How many monsters and bosses are alive in the scene.
DungeonTargets targetsIn(const Scene& scene) {
    DungeonTargets targets{};
    for (const auto& thing : scene.things) {
        auto* monster = thing->as<Monster>();
        if (!monster || monster->hp <= 0) continue;
        if (monster->row.i("boss")) ++targets.bosses;
        else ++targets.monsters;
    }
    return targets;
}

// True for dungeons whose reward the player gets without claiming it.
bool isRewardedAtOnce(int32_t id) { return has(ExitFubenArr, id) || has(teskelmapId, id); }

// Ends the run without a reward. If its boss was killed, the run counts, because the player has got the boss's items.
void abandonRun(Role& role) {
    auto& dungeons = role.get<Dungeons>();
    if (dungeons.hasLoot) dungeons.count(dungeons.current);
    dungeons.hasLoot = false;
    dungeons.current = 0;
}

void failRun(Role& role, Scene& place) {
    auto& excursion = role.get<Excursion>();
    if (!excursion.isIn(place) || excursion.isOver()) return;
    abandonRun(role);
    excursion.finish(dungeonFailed);
}
void leadOut(Role& role, Scene& place) {
    bool hasReward = role.get<Dungeons>().reward > 0;
    if (role.get<Excursion>().isIn(place) && !hasReward) role.get<Excursion>().end();
}
// Sets the timers for the end of a run: a player who hasn't killed all monsters in time has failed, and is led out half
// a minute later.
void limitTime(Role& role, Scene& place) {
    constexpr int64_t leavingTime = 30'000;
    int32_t dungeon = place.id / 100 * 100;
    int64_t limit = DupVo::limitOf(dungeon) * int64_t{1000};
    if (!limit) return;
    role.server.after(limit, role, place, failRun);
    role.server.after(limit + leavingTime, role, place, leadOut);
}

// The special rules of the dungeon in which the player is, or null.
const DungeonRules* rulesOf(const Dungeons& dungeons) { return OnDungeon::find(dungeons.current); }

// Sends the state of the run to a client that was started again.
void tell(Role& role) {
    const DungeonRules* rules = rulesOf(role.get<Dungeons>());
    role.send(newDungeonTargets, targetsIn(*role.get<Excursion>().place()));
    if (rules && rules->venue.tell) rules->venue.tell(role);
}
void leave(Role& role) {
    const DungeonRules* rules = rulesOf(role.get<Dungeons>());
    abandonRun(role);
    if (rules && rules->venue.left) rules->venue.left(role);
}
const Venue venue{tell, leave};

// Returns the scene of a dungeon for the player. In some dungeons he joins other players who are there already.
// Otherwise the scene is created for him.
std::shared_ptr<Scene> openScene(Role& role, int32_t id) {
    const DungeonRules* rules = OnDungeon::find(id);
    auto joined = rules && rules->join ? rules->join(role) : nullptr;
    if (joined) return joined;
    int32_t firstScene = id + 1;
    std::shared_ptr<Scene> created = role.server.world.copy(firstScene);
    if (rules) rules->begin(role, *created);
    return created;
}

// Brings the player into a dungeon. Its first scene has the id of the dungeon plus 1.
const OnCommand enter(enterDungeon, [](Role& role, int32_t id) {
    if (role.record.sceneId - 1 == id) throw Refused{alreadyInside};
    checkEntry(role, id);
    payEntry(role, id);
    role.get<Excursion>().leave();  // ends a run in another dungeon first, because both have the same state
    std::shared_ptr<Scene> place = openScene(role, id);
    role.send(newDungeonTargets, targetsIn(*place));
    role.get<Excursion>().begin(venue, place);
    role.get<Dungeons>().current = id;
    bool hasOwnRules = OnDungeon::find(id);
    if (!hasOwnRules) limitTime(role, *place);
});

// Gives the player the reward that he hasn't claimed yet.
void giveReward(Role& role) {
    int32_t& dungeon = role.get<Dungeons>().reward;
    int32_t rewarded = dungeon;
    dungeon = 0;
    reward(role, rewarded);
}

// Counts a run in which all monsters are dead, and offers its reward.
void finishRun(Role& role) {
    auto& dungeons = role.get<Dungeons>();
    dungeons.hasLoot = false;
    dungeons.count(dungeons.current);
    dungeons.cleared[dungeons.current] = 1;
    dungeons.reward = dungeons.current;
    role.get<Excursion>().finish(dungeonEnded, dungeons.reward);
    if (isRewardedAtOnce(dungeons.current)) giveReward(role);
}

// Finishes the run when the player has killed the last monster. Dungeons with their own rules decide that themselves.
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    auto& dungeons = role.get<Dungeons>();
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Killed || !dungeons.current || !scene) return;
    bool isRunning = scene->id == dungeons.current + 1 && !dungeons.reward;
    if (!isRunning || rulesOf(dungeons)) return;
    DungeonTargets targets = targetsIn(*scene);
    bool isAnyAlive = targets.monsters + targets.bosses > 0;
    if (!isAnyAlive) finishRun(role);
    else if (table("robot")[monster].i("boss")) dungeons.hasLoot = true;
});

// Claims the reward of a finished run. A client that has lost the answer claims it again, which isn't refused as long
// as the player is in the dungeon. Otherwise the client wouldn't lead him out.
const OnCommand claim(Events::s_getfubenawad, [](Role& role, const DungeonId& dungeon) {
    auto& dungeons = role.get<Dungeons>();
    if (dungeons.reward == dungeon.id) return giveReward(role);
    bool isFinished = dungeons.current == dungeon.id && role.get<Excursion>().isOver();
    if (!isFinished) throw Refused{noReward};
});
// A player who leaves the dungeon without claiming his reward gets it in the next scene.
const OnDeed rewardElsewhere([](Role& role, Deed deed, int32_t scene, int32_t) {
    int32_t dungeon = role.get<Dungeons>().reward;
    if (deed == Deed::Entered && dungeon && scene != dungeon + 1) giveReward(role);
});

const OnCommand leaves(Events::s_exitfuben, [](Role& role) { role.get<Excursion>().end(); });

// Stops or continues the monsters while the player reads a dialogue of the story. That works only if he is alone in the
// dungeon. The client may send this command before the player has arrived.
const OnCommand pause(pauseDungeon, [](Role& role, int32_t isRunning) {
    auto place = role.get<Dungeons>().current ? role.get<Excursion>().place() : nullptr;
    if (!place) return;
    bool isAnyOtherThere = any(place->things, [&](const auto& thing) {
        auto* player = thing->template as<Player>();
        return player && &player->role != &role;
    });
    if (!isAnyOtherThere) place->isPaused = !isRunning;
});

// Sweeps a dungeon: the player gets its reward without a fight. He must have cleared it before. The entry has the same
// price as usual, and counts for the limit of the day.
const OnCommand sweep(Events::s_saodang, [](Role& role, const DungeonId& dungeon) {
    checkEntry(role, dungeon.id);
    auto& dungeons = role.get<Dungeons>();
    if (!valueIn(dungeons.cleared, dungeon.id)) throw Refused{notCleared};
    payEntry(role, dungeon.id);
    ++dungeons.of(dungeon.id).runs;
    role.get<Excursion>().earn(dungeon.id);
    reward(role, dungeon.id);
});

// Buys more entries for today. How many can be bought depends on the player's privilege.
const OnCommand buy(buyDungeonRuns, [](Role& role, int32_t id, Count count) {
    const Value &row = rowOf(id), &price = row["saodang"];
    DungeonRuns& today = role.get<Dungeons>().of(id);
    int32_t mostBought = row["buy_times"][role.record.tequanLvl].i();
    if (today.bought + count > mostBought) throw Refused{noneLeft};
    role.get<Bag>().spend(price[0].i(), price[1].i() * count);
    today.bought += count;
    return DungeonId{id, count};
});

const OnCommand records(Events::up_cailiaofubens, [](Role& role) {
    std::vector<DungeonRecord> answer;
    auto& dungeons = role.get<Dungeons>();
    for (const Value::Field& row : table("duplicate").fields()) {
        int32_t id = row.key.i();
        // For the seal of the demons `buynum` is 1 if the player can claim a reward.
        int32_t hasReward = id == MAP_FENGMO ? defenceState(role).buynum : dungeons.reward == id;
        const DungeonRuns& today = dungeons.of(id);
        answer.push_back({id, today.runs, hasReward, valueIn(dungeons.cleared, id), today.bought});
    }
    return answer;
});
const OnCommand record(Events::s_getfubennum, [](Role& role, Known<"duplicate"> id) {
    if (id == MAP_FENGMO) return defenceState(role);
    auto& dungeons = role.get<Dungeons>();
    const DungeonRuns& today = dungeons.of(id);
    return DungeonState{id, today.runs, today.bought, 0, valueIn(dungeons.cleared, id), 0, 0};
});

}  // namespace dungeons

void demo::Dungeons::count(int32_t id) {
    // `run` has the counters of the day on which the player has entered the dungeon.
    DungeonRuns &run = ofRun(id), &today = of(id);
    ++run.runs;
    // A run that has begun before midnight counts for yesterday. If it has used a bought entry, that entry was still
    // taken over into today, so it is removed here.
    bool wasBought = run.runs > table("duplicate")[id].i("times"), isOfYesterday = &run != &today;
    if (wasBought && isOfYesterday && today.bought) --today.bought;
}
demo::DungeonRuns demo::Dungeons::left(int32_t id, const DungeonRuns& last) const {
    int32_t unusedEntries = table("duplicate")[id].i("times") + last.bought - last.runs;
    return {.bought = std::clamp(unusedEntries, 0, last.bought)};
}

DupVo::Award demo::awardOf(Role& role, int32_t id) {
    return DupVo(id).cailaifuben(role.record.lvl, role.get<Player>().look.nhlvl, role.server.day());
}
