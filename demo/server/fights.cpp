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

std::vector<Cell> stepTo(const Scene& scene, Cell from, Cell to) {
    auto steps = std::vector<Cell>(std::begin(MapUtil::STEPS) + 1, std::end(MapUtil::STEPS));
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
    int32_t burning = 0;      // the skill that makes the next attack stronger, or 0
    Pace luck;                // limits how often the client can claim a special attack
};

// Shows the attack to the other players nearby. The attacker's own client has shown it already.
void showAttack(const Living& attacker, const AttackGo& go) {
    ThingAttacks shown{attacker.id, go.skillId, go.skillLvl, go.targetPoint, go.dir, go.skillLvl == 1, go.targets};
    for (Player* viewer : attacker.scene->viewers(attacker))
        if (viewer != &attacker) viewer->role.send(somebodyStruck, shown);
}

// The strength of a skill, where 1 is an ordinary attack. The skills that a player uses together with his heroes have a
// level of their own, and become stronger with other skills.
double powerOf(Role& role, int32_t skill) {
    bool isCombo = skill == SkillConst::ZhenBaoSkill || !table("hj_skill")[skill].isNull();
    int32_t level = isCombo ? comboLevel(role) : role.get<Skills>().level(skill);
    double comboBonus = isCombo ? role.get<Skills>().ofCombos("other") / 100. : 0;
    return table("skill_prop")[skill][level - 1].d("power", 100) / 100 * (1 + comboBonus);
}
// True if the attack is a special one, which does more damage. The client decides that by chance. The server refuses
// special attacks that come more often than their probability allows.
bool isSpecial(Role& role, const AttackGo& go) {
    constexpr int64_t luckyTime = 10'000;  // milliseconds for which the client can be luckier than the average
    int32_t level = go.skillLvl == SkillConst::Special ? role.get<Skills>().level(SkillConst::GONGSHA) : 0;
    int32_t chancePercent = table("skill_prop")[SkillConst::GONGSHA][level - 1]["per_attack"][0].i();
    if (!chancePercent) return false;
    int64_t averagePause = SkillConst::Attacktimer * 100 / chancePercent;
    return role.get<Blow>().luck.allows(role.server.now(), averagePause, luckyTime);
}
// The factor for the damage of an attack: the strength of its skill, increased by the skill `burning` that the player
// has prepared for his next attack (0 for none), or else by a special attack.
double powerOf(Role& role, const AttackGo& go, int32_t burning) {
    constexpr double specialFactor = 1.5;
    double factor = 1;
    if (burning) factor = powerOf(role, burning);
    else if (isSpecial(role, go)) factor = specialFactor;
    return powerOf(role, go.skillId) * factor;
}

// How much life the healing skill gives back.
int64_t healing(const Player& player, double power) {
    constexpr size_t healingAttribute = 6;
    constexpr int64_t least = 10;
    return std::max(least, static_cast<int64_t>(player.strength()[healingAttribute] * power));
}
// The strength of the state that a skill brings, in per cent.
int32_t strengthOf(Role& role, int32_t skill) {
    return table("skill_prop")[skill][role.get<Skills>().level(skill) - 1].i("value");
}

// Applies the effects of a skill to a target: damage or healing, and states such as poison.
void apply(Player& player, Living& target, int32_t skill, double power) {
    if (!SkillUtil::doesGood(skill)) strike(player, target, power);
    else if (skill == healingSkill) hurt(target, -healing(player, power), Hurt::Plain, player);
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

// Hits the targets that the client has named. `limit` contains the range of the skill, and its highest number of
// targets.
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

// Carries out a skill at the moment when it hits. Some skills have rules of their own in OnSpell.
void landSkill(Player& player, const AttackGo& go) {
    constexpr int32_t practiceForUse = 10;
    Role& role = player.role;
    int32_t burning = 0;  // the skill that the player has prepared with useBuff, if this attack uses it
    bool usesBurning = go.skillLvl > SkillConst::Special;
    if (usesBurning) burning = std::exchange(role.get<Blow>().burning, 0);
    double power = powerOf(role, go, burning);
    role.get<Skills>().practise(go.skillId, practiceForUse);
    auto* spell = OnSpell::find(go.skillId);
    if (!spell)
        spell = OnSpell::find(go.skillId - SkillConst::secret);  // an improved skill has the rules of the usual one
    if (spell) (*spell)(player, go, power);
    else hitTargets(player, go, table("skill")[burning ? burning : go.skillId]["limit"], power);
}

// Begins an attack. Some skills hit their targets at once. For the others the client sends another command when they
// hit.
const OnCommand begin(beginBlow, [](Role& role, const AttackGo& go) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{notNow};
    if (player.hp <= 0) throw Refused{playerDead};
    auto target = go.targets.empty() ? nullptr : player.scene->find<Living>(go.targets[0]);
    int32_t refusal = target ? target->whyEnough(player) : 0;
    if (refusal) throw Refused{refusal};
    role.get<Skills>().use(go.skillId);
    player.dir = go.dir;
    showAttack(player, go);
    bool hitsAtOnce = has(SkillConst::noSendarr, go.skillId);
    if (hitsAtOnce) landSkill(player, go);
    else role.get<Blow>().begun.insert(go.skillId);
});

// A skill that has begun hits its targets.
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
    role.get<Blow>().burning = id;
    return id;
});

// The price of reviving on the spot rises each time until midnight. `resvenum` is the number of free revivals that the
// player has left, or a negative number: how often he has paid today.
struct Revivals {
    static constexpr const char* saved = "revivals";
    explicit Revivals(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day); }
    void beginDay() {
        if (!role.server.updateDay(day) || role.record.resvenum >= 0) return;
        role.record.resvenum = 0;
        role.send(freeRevivalsChanged, role.record.resvenum);
    }
    // Takes a free revival or ingots.
    void pay() {
        const Value& price = table("fight_sundry")[3];
        int32_t& freeRevivals = role.record.resvenum;
        int32_t cost = freeRevivals > 0 ? 0 : price.i("gold") - freeRevivals * price.i("add_gold");
        role.get<Bag>().spendIngots(cost);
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
    constexpr int32_t firstDungeon = 20000;
    constexpr Cell square{20, 20};
    Player& player = role.get<Player>();
    PlayerRecord& record = role.record;
    bool isOutOfContest = onTheSpot && record.sceneId == MAP_ZHENGFENG;
    if (record.hp > 0 || !player.scene || isOutOfContest) throw Refused{notNow};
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

// Bosses sometimes curse a player whom they hit: he is weak for some seconds, or is turned into something else.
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

void landAttack(Monster& monster, Living& target) {
    bool isStillFighting = monster.scene && monster.scene == target.scene && monster.foe == target.id;
    if (!isStillFighting || monster.hp <= 0) return;
    if (!Scene::isNear(monster.cell(), target.cell(), 1 + tolerance)) return;
    strike(monster, target);
    curse(monster, target);
}
// Shows the attack at once. It hits a moment later, when the client has shown the movement.
void attack(Monster& monster, Living& target) {
    constexpr int pause = 1600, untilHit = 350;
    Scene& scene = *monster.scene;
    face(monster, target.cell());
    monster.busyUntil = scene.server.now() + pause;
    ThingAttacks shown{monster.id, monsterAttack, 0, {target.px, target.py}, monster.dir, 0, {target.id}};
    scene.sendNear(monster, somebodyStruck, shown);
    scene.server.after(untilHit, monster, target, landAttack);
}

// What a monster does while it has an enemy: it follows and attacks him, until he is dead or too far from its home.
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

void provoke(Living& target, const Living& attacker) {
    constexpr int64_t reactionTime = 300;
    auto* monster = target.as<Monster>();
    if (!monster || monster->foe || monster->hp <= 0 || &target == &attacker) return;
    monster->foe = attacker.id;
    monster->act = fights::fightBack;
    monster->busyUntil = std::min(monster->busyUntil, monster->scene->server.now() + reactionTime);
}

// The seconds until a killed monster is alive again. Some bosses come only at certain hours, and those in the ring once
// a day.
static int32_t secondsAway(const Monster& monster) {
    constexpr int32_t usual = 12, usualOfBosses = 60, day = 86400, zone = 8 * 3600;
    const Value& hours = table("elite")[monster.record.cid]["interval"];
    bool isBoss = monster.row.i("boss"), isDaily = isBoss && isRing(monster.scene->id);
    if (!hours.size() && !isDaily) return isBoss ? usualOfBosses : usual;
    int32_t now = (monster.scene->server.seconds() + zone) % day;
    if (!hours.size()) return day - now;
    int32_t untilNext = day;
    for (const Value& hour : hours.items()) {
        int32_t secondOfDay = DateUtil::getTimeMint(hour.i()) * 60;
        int32_t untilHour = secondOfDay > now ? secondOfDay - now : secondOfDay + day - now;
        untilNext = std::min(untilNext, untilHour);
    }
    return untilNext;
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

// Rewards the players who have killed the monster.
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
    int64_t owner = monster.record.killer ? monster.record.killer : killer.id;
    dropLoot(monster, owner);
    int32_t exp = monster.row.i("exp", monster.row.i("lvl") * 10);
    for (Player* winner : winners) gainExp(winner->role, OnExpRate::raise(winner->role, exp));
}

void Monster::fall(Living& killer) {
    constexpr int64_t usualTime = 3000;
    Scene& scene = *this->scene;
    if (scene.refills && !isCalled) scene.spawnLater(static_cast<int32_t>(record.cid), home, secondsAway(*this));
    busyUntil = std::numeric_limits<int64_t>::max();
    record.time = scene.server.seconds();
    // Corpses in which players can dig lie there for longer.
    int64_t diggingTime = row.i("isdead") * 1000;
    scene.server.after(std::max(usualTime, diggingTime), *this, vanish);
    if (auto player = killer.master()) rewardWinners(*this, *player);
}

}  // namespace demo
