// Fights: what the skills of players do, how monsters fight back, and what a killed monster brings.
#include "Bag.h"
#include "base/lists.h"
#include "base/random.h"
#include "Bosses.h"
#include "combat/events.h"
#include "combat/messages.h"
#include "combat/SkillUtil.h"
#include "Crime.h"
#include "Deeds.h"
#include "Drop.h"
#include "Excursion.h"
#include "Fighter.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "OnCommand.h"
#include "OnSpell.h"
#include "Server.h"
#include "Skills.h"
#include "Team.h"
#include "Wardrobe.h"
#include "world/entities/messages.h"
#include "world/map/MapUtil.h"

namespace demo {

void face(Living& who, Cell target) {
    if (who.cell() != target) who.dir = static_cast<int8_t>(MapUtil::getDirection(who.cell(), target));
}

bool isFree(const Scene& scene, Cell cell) { return scene.isOpen(cell) && scene.near<Living>(cell, 0).empty(); }

// Tries the eight neighbours of `from`, beginning with the one that is nearest to `to`.
std::vector<Cell> stepTo(const Scene& scene, Cell from, Cell to) {
    auto steps = std::vector<Cell>(std::begin(MapUtil::STEPS) + 1, std::end(MapUtil::STEPS));  // the first is no step
    sortBy(steps, [&](Cell step) { return std::hypot(from.x + step.x - to.x, from.y + step.y - to.y); });
    for (Cell step : steps) {
        Cell next{from.x + step.x, from.y + step.y};
        if (isFree(scene, next)) return {next};
    }
    return {};
}

namespace fights {

constexpr int32_t playerDead = -1372, notNow = -1373;
constexpr int32_t monsterAttack = 491000001, healingSkill = 431000004;
constexpr int tolerance = 2;  // cells by which a client may be wrong about the positions of others

// The state of a player's attacks. The client sends two commands for most skills: when they begin, and when they hit.
struct Blow {
    static constexpr bool passes = true;
    std::set<int32_t> begun;  // skills that haven't hit yet. There may be several, because some fly to their target
    int32_t prepared = 0;     // the skill that makes the next attack stronger, see useBuff. 0 for none
    Pace luck;                // limits how often the client can claim a special attack
};

// Shows the attack to the other players nearby. The attacker's own client has shown it already.
void showAttack(const Living& attacker, const AttackGo& go) {
    ThingAttacks shown{attacker.id, go.skillId, go.skillLvl, go.targetPoint, go.dir, go.skillLvl == 1, go.targets};
    for (Player* viewer : attacker.scene->viewers(attacker))
        if (viewer != &attacker) viewer->role.send(somebodyStruck, shown);
}

// Returns the factor by which a skill multiplies the damage: 1 for an ordinary attack, and more for a skill with a
// higher level. Combined skills, which a player uses together with his heroes, all have the same level, and other
// skills can add a bonus.
double powerOf(Role& role, int32_t skill) {
    bool isCombo = skill == SkillConst::ZhenBaoSkill || !table("hj_skill")[skill].isNull();
    int32_t level = isCombo ? comboLevel(role) : role.get<Skills>().level(skill);
    double comboBonus = isCombo ? role.get<Skills>().ofCombos("other") / 100. : 0;
    return table("skill_prop")[skill][level - 1].d("power", 100) / 100 * (1 + comboBonus);
}
// True if the attack is a special one, which does more damage. The client draws by lot which attacks are special, and
// the probability depends on the level of the passive skill GONGSHA. If a client claims special attacks more often than
// that, the server treats them as ordinary ones.
bool isSpecial(Role& role, const AttackGo& go) {
    constexpr int64_t luckyTime = 10'000;  // milliseconds for which the client can be luckier than the average
    if (go.skillLvl != SkillConst::Special) return false;
    int32_t level = role.get<Skills>().level(SkillConst::GONGSHA);
    // A player without the skill has level 0. It has no row, so his chance is 0.
    int32_t chancePercent = table("skill_prop")[SkillConst::GONGSHA][level - 1]["per_attack"][0].i();
    if (!chancePercent) return false;
    int64_t averagePause = SkillConst::Attacktimer * 100 / chancePercent;
    return role.get<Blow>().luck.allows(role.server.now(), averagePause, luckyTime);
}
// Returns the factor by which an attack multiplies the damage: the factor of its skill, times that of the skill
// `prepared`, which the player has used to make this attack stronger. If `prepared` is 0, a special attack counts
// instead.
double attackPower(Role& role, const AttackGo& go, int32_t prepared) {
    constexpr double specialFactor = 1.5;
    double factor = 1;
    if (prepared) factor = powerOf(role, prepared);
    else if (isSpecial(role, go)) factor = specialFactor;
    return powerOf(role, go.skillId) * factor;
}

// Returns how much life the healing skill restores. `power` is the factor for the skill's level.
int64_t healing(const Player& player, double power) {
    constexpr size_t healingAttribute = 6;
    constexpr int64_t least = 10;
    return std::max(least, static_cast<int64_t>(player.strength()[healingAttribute] * power));
}
// The strength of the buffs and debuffs that a skill causes, in percent.
int32_t strengthOf(Role& role, int32_t skill) {
    return table("skill_prop")[skill][role.get<Skills>().level(skill) - 1].i("value");
}

// Applies the effects of a skill to a target: damage or healing, and then the buffs and debuffs that the skill causes,
// such as poison.
void apply(Player& player, Living& target, int32_t skill, double power) {
    if (!SkillUtil::doesGood(skill)) strike(player, target, power);
    else if (skill == healingSkill)
        hurt(target, -healing(player, power), Hurt::Plain, player);  // negative damage heals
    for (const Value& state : table("skill")[skill]["effect"].items()) {
        int32_t seconds = table("state")[state.i()].i("last");
        affect(target, state.i(), strengthOf(player.role, skill), seconds, player);
    }
}

// True if the target is alive and near enough, and can be attacked. Skills that help can be used on everybody.
bool canHit(Player& player, Living& target, int32_t skill, int distance) {
    if (target.hp <= 0 || !Scene::isNear(player.cell(), target.cell(), distance)) return false;
    return SkillUtil::doesGood(skill) || mayStrike(player, target);
}

// Applies a skill to the targets that the client has named, except those that it can't hit. `limit` contains the range
// of the skill, and its highest number of targets.
void hitTargets(Player& player, const AttackGo& go, const Value& limit, double power) {
    int distance = limit.i("distance") + limit.i("range") + tolerance;
    int32_t targetsLeft = std::max(limit.i("object"), 1);
    std::set<int64_t> knownTargets;
    for (int64_t id : go.targets) {
        bool isNamedTwice = !knownTargets.insert(id).second;
        auto target = isNamedTwice ? nullptr : player.scene->find<Living>(id);
        if (!target || !canHit(player, *target, go.skillId, distance)) continue;
        if (targetsLeft == 0) return;
        --targetsLeft;
        apply(player, *target, go.skillId, power);
    }
}

// Returns the skill that the player has prepared with useBuff if this attack uses it up, otherwise 0. The field
// `skillLvl` isn't a level: it is 0 for a plain attack, 1 for a special one, and for an attack that uses up a prepared
// skill it is the number of this skill's buff.
int32_t takePreparedSkill(Role& role, const AttackGo& go) {
    bool usesUpBuff = go.skillLvl > SkillConst::Special;
    if (!usesUpBuff) return 0;
    return std::exchange(role.get<Blow>().prepared, 0);
}

// Carries out a skill at the moment when it hits. Some skills have a function of their own in OnSpell. The others hit
// the targets that the client has named.
void landSkill(Player& player, const AttackGo& go) {
    constexpr int32_t practiceForUse = 10;
    Role& role = player.role;
    int32_t prepared = takePreparedSkill(role, go);
    double power = attackPower(role, go, prepared);
    role.get<Skills>().practise(go.skillId, practiceForUse);
    auto* spell = OnSpell::find(go.skillId);
    if (!spell)
        spell = OnSpell::find(go.skillId - SkillConst::secret);  // an improved skill has the rules of the usual one
    if (spell) return (*spell)(player, go, power);
    int32_t skillWithRange = prepared ? prepared : go.skillId;
    hitTargets(player, go, table("skill")[skillWithRange]["limit"], power);
}

// Begins an attack. Some skills hit their targets at once. For the others the client sends another command when they
// hit.
const OnCommand begin(beginBlow, [](Role& role, const AttackGo& go) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{notNow};
    if (player.hp <= 0) throw Refused{playerDead};
    auto target = go.targets.empty() ? nullptr : player.scene->find<Living>(go.targets[0]);
    int32_t refusal = target ? target->whyEnough(player) : 0;  // such as "you can't rob more carts today"
    if (refusal) throw Refused{refusal};
    role.get<Skills>().use(go.skillId);
    player.dir = go.dir;
    showAttack(player, go);
    bool hitsAtOnce = has(SkillConst::noSendarr, go.skillId);
    if (hitsAtOnce) landSkill(player, go);
    else role.get<Blow>().begun.insert(go.skillId);
});

// The client tells that a skill that has begun hits its targets now.
const OnCommand hit(landBlow, [](Role& role, const AttackGo& go) {
    Player& player = role.get<Player>();
    bool hasBegun = role.get<Blow>().begun.erase(go.skillId) > 0;
    if (hasBegun && player.scene && player.hp > 0) landSkill(player, go);
    // The client removes the thing with the returned id at once. So 0 is returned also for killed targets, which stay
    // visible until the server removes them.
    return int64_t{0};
});

// Prepares a skill that makes the next attack stronger.
const OnCommand buff(useBuff, [](Role& role, int32_t id) {
    if (!has(SkillConst::BUFFAttack, id)) throw Refused{notNow};
    role.get<Skills>().use(id);
    role.get<Blow>().prepared = id;
    return id;
});

// The price of reviving on the spot rises each time until midnight. `resvenum` is the number of free revivals that the
// player has left, or a negative number: how often he has paid today.
struct Revivals {
    static constexpr const char* saved = "revivals";
    explicit Revivals(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day); }
    // Resets the price when a new day has begun. Free revivals that are left stay.
    void beginDay() {
        bool isNewDay = role.server.updateDay(day);
        bool hasPaid = role.record.resvenum < 0;
        if (!isNewDay || !hasPaid) return;
        role.record.resvenum = 0;
        role.send(freeRevivalsChanged, role.record.resvenum);
    }
    // Takes a free revival, or ingots if none is left. The price rises by "add_gold" each time.
    void pay() {
        int32_t& freeRevivals = role.record.resvenum;
        if (freeRevivals <= 0) {
            const Value& price = table("fight_sundry")[3];
            int32_t timesPaid = -freeRevivals;
            role.get<Bag>().spendIngots(price.i("gold") + timesPaid * price.i("add_gold"));
        }
        --freeRevivals;
    }
    Role& role;
    int32_t day = 0;
};
const OnDeed comes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered) role.get<Revivals>().beginDay();
});

// Revives the player in the village, or on the spot. On the spot it costs something in the open world, but not in
// dungeons and battles.
const OnCommand revive(Events::player_fuhuo, [](Role& role, int32_t onTheSpot) {
    constexpr int32_t firstDungeon = 20000;  // dungeons and battles have this scene id or a higher one
    constexpr Cell square{20, 20};
    Player& player = role.get<Player>();
    PlayerRecord& record = role.record;
    // Players can't revive on the spot in the contest of the scene MAP_ZHENGFENG.
    bool isForbidden = onTheSpot && record.sceneId == MAP_ZHENGFENG;
    if (record.hp > 0 || !player.scene || isForbidden) throw Refused{notNow};
    role.get<Revivals>().beginDay();
    bool isPaid = onTheSpot && player.scene->id < firstDungeon;
    if (isPaid) role.get<Revivals>().pay();
    role.send(freeRevivalsChanged, record.resvenum);
    record.hp = record.maxhp;
    record.mp = record.maxmp;
    auto scene = onTheSpot ? player.scene->shared_from_this() : role.server.world.scene(MAP_VILLAGE);
    Cell place = onTheSpot ? player.cell() : square;
    return Revived{player.put(scene, place), record.hp, record.mp, record.NeiGong};
});

// Called when a monster hits. One of ten hits of a boss also curses its target, for eight seconds. The target becomes
// weak, or a boss that is a mage transforms it into another figure. Other monsters never curse.
void curse(const Monster& boss, Living& target) {
    constexpr int32_t transformed = 31, weak = 52, percent = 20, seconds = 8;
    constexpr float probability = .1f;
    if (!boss.row.i("boss") || chance() >= probability) return;
    bool isMage = boss.row.s("jid") == "skeleton_mage_boss";
    affect(target, isMage ? transformed : weak, percent, seconds, boss);
}

// The monster stops fighting and returns to its home.
void giveUp(Monster& monster) {
    monster.foe = 0;
    monster.act = Monster::wander;
    Scene& scene = *monster.scene;
    scene.walk(monster, stepTo(scene, monster.cell(), monster.home));
}

// Called when a monster's attack hits. Does nothing if the fight has ended since the attack began, or if the target has
// moved away.
void landAttack(Monster& monster, Living& target) {
    bool isStillFighting = monster.scene && monster.scene == target.scene && monster.foe == target.id;
    if (!isStillFighting || monster.hp <= 0) return;
    if (!Scene::isNear(monster.cell(), target.cell(), 1 + tolerance)) return;
    strike(monster, target);
    curse(monster, target);
}
// The monster attacks a target beside it. The players nearby see the attack at once. It hits a moment later, when their
// clients have shown the monster's movement.
void attack(Monster& monster, Living& target) {
    constexpr int pause = 1600, untilHit = 350;
    Scene& scene = *monster.scene;
    face(monster, target.cell());
    monster.busyUntil = scene.server.now() + pause;
    ThingAttacks shown{monster.id, monsterAttack, 0, {target.px, target.py}, monster.dir, 0, {target.id}};
    scene.sendNear(monster, somebodyStruck, shown);
    scene.server.after(untilHit, monster, target, landAttack);
}

// Controls a monster that has an enemy. The monster follows and attacks the enemy, until he is dead or too far from the
// monster's home.
void fightBack(Monster& monster) {
    constexpr int farthest = 14;
    constexpr int64_t stepPause = 100;
    Scene& scene = *monster.scene;
    auto enemy = scene.find<Living>(monster.foe);
    bool canFight = enemy && enemy->hp > 0 && Scene::isNear(enemy->cell(), monster.home, farthest);
    if (!canFight) return giveUp(monster);
    if (Scene::isNear(monster.cell(), enemy->cell(), 1)) return attack(monster, *enemy);
    scene.walk(monster, stepTo(scene, monster.cell(), enemy->cell()));
    monster.busyUntil = std::max(monster.busyUntil, scene.server.now() + stepPause);
}

}  // namespace fights

// A monster that has no enemy yet begins to fight the attacker. For players and other figures this does nothing.
void provoke(Living& target, const Living& attacker) {
    constexpr int64_t reactionTime = 300;
    auto* monster = target.as<Monster>();
    if (!monster || monster->foe || monster->hp <= 0 || &target == &attacker) return;
    monster->foe = attacker.id;
    monster->act = fights::fightBack;
    monster->busyUntil = std::min(monster->busyUntil, monster->scene->server.now() + reactionTime);
}

// The seconds from `now` until the next of the given times of day. `now` is the time in seconds since midnight, and
// `times` contains numbers such as 930 for 9:30.
static int32_t secondsUntilNext(const Value& times, int32_t now) {
    constexpr int32_t day = 86400;
    int32_t untilNext = day;
    for (const Value& hhmm : times.items()) {
        int32_t secondOfDay = DateUtil::getTimeMint(hhmm.i()) * 60;
        bool isToday = secondOfDay > now;
        int32_t untilTime = isToday ? secondOfDay - now : secondOfDay + day - now;
        untilNext = std::min(untilNext, untilTime);
    }
    return untilNext;
}

// The seconds until a killed monster comes back. Some monsters have fixed times of day in the table "elite". Without
// them, bosses in the ring come back at midnight, other bosses after a minute, and usual monsters after 12 seconds.
static int32_t secondsAway(const Monster& monster) {
    constexpr int32_t usual = 12, usualOfBosses = 60, day = 86400, zone = 8 * 3600;
    const Value& times = table("elite")[monster.record.cid]["interval"];
    int32_t now = (monster.scene->server.seconds() + zone) % day;  // seconds since midnight
    if (times.size()) return secondsUntilNext(times, now);
    bool isBoss = monster.row.i("boss");
    if (isBoss && isRing(monster.scene->id)) return day - now;
    return isBoss ? usualOfBosses : usual;
}

// The player who has killed the monster, and the members of his team nearby. All of them get its experience.
static std::vector<Player*> winnersOf(Player& killer, const Monster& monster) {
    constexpr int distance = 15;
    std::vector<Player*> winners{&killer};
    auto team = Team::of(killer.role);
    for (Player* player : monster.scene->near<Player>(monster.cell(), distance))
        if (player != &killer && team && has(team->members, player->id)) winners.push_back(player);
    return winners;
}

// Gives loot and experience for a killed monster, and reports the kill to the features that count kills. `killer` is
// the player who has killed it. The members of his team nearby get the same experience.
static void rewardWinners(const Monster& monster, Player& killer) {
    const Scene& scene = *monster.scene;
    auto cid = static_cast<int32_t>(monster.record.cid);
    std::vector<Player*> winners = winnersOf(killer, monster);
    // The price of a scene is refunded unless the player has earned something there. In a public scene any kill counts,
    // in a dungeon only the boss.
    bool isEarned = scene.refills || monster.row.i("boss");
    if (isEarned)
        for (Player* winner : winners) winner->role.get<Excursion>().earn(scene.id);
    did(killer.role, Deed::Killed, cid);
    for (Player* winner : winners)
        if (winner != &killer) did(winner->role, Deed::Helped, cid);
    // The loot belongs to the player whom the monster's record names, or else to the one who has killed it.
    int64_t owner = monster.record.killer ? monster.record.killer : killer.id;
    dropLoot(monster, owner);
    int32_t exp = monster.row.i("exp", monster.row.i("lvl") * 10);
    for (Player* winner : winners) gainExp(winner->role, OnExpRate::raise(winner->role, exp));
}

// Called when the monster was killed. In a public scene it comes back after some time, unless a player has summoned it.
void Monster::fall(Living& killer) {
    constexpr int64_t usualTime = 3000;
    Scene& scene = *this->scene;
    if (scene.refills && !isCalled) scene.spawnLater(static_cast<int32_t>(record.cid), home, secondsAway(*this));
    busyUntil = std::numeric_limits<int64_t>::max();  // it does nothing any more
    record.time = scene.server.seconds();
    // Corpses in which players can dig lie there for longer.
    int64_t diggingTime = row.i("isdead") * 1000;
    scene.server.after(std::max(usualTime, diggingTime), *this, vanish);
    if (auto player = killer.master()) rewardWinners(*this, *player);
}

}  // namespace demo
