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
    for (Cell step : steps)
        if (Cell next{from.x + step.x, from.y + step.y}; isFree(scene, next)) return {next};
    return {};
}

namespace fights {

constexpr int32_t playerDead = -1372, notNow = -1373;
constexpr int32_t monstersBlow = 491000001, heal = 431000004;
constexpr int slack = 2;  // cells that a client may be wrong about those who walk

// What comes of a character's blows: each is struck once.
struct Blow {
    static constexpr bool passes = true;
    std::set<int32_t> begun;  // skills that haven't hit yet; something may fly while he strikes again
    int32_t burning = 0;      // what he has put on his blade for the next one
    Pace luck;                // his client draws which ones are special
};

// Everybody near sees it, and he himself has seen it already.
void showAttack(const Living& attacker, const AttackGo& go) {
    ThingAttacks shown{attacker.id, go.skillId, go.skillLvl, go.targetPoint, go.dir, go.skillLvl == 1, go.targets};
    for (Player* viewer : attacker.scene->viewers(attacker))
        if (viewer != &attacker) viewer->role.send(somebodyStruck, shown);
}

double powerOf(Role& role, int32_t skill) {
    bool isCombo = skill == SkillConst::ZhenBaoSkill || !table("hj_skill")[skill].isNull();
    int32_t level = isCombo ? comboLevel(role) : role.get<Skills>().level(skill);
    double more = isCombo ? role.get<Skills>().ofCombos("other") / 100. : 0;
    return table("skill_prop")[skill][level - 1].d("power", 100) / 100 * (1 + more);
}
// No more often than the quickest would have it by luck.
bool isSpecial(Role& role, const AttackGo& go) {
    constexpr int64_t heldUp = 10'000;
    int32_t level = go.skillLvl == SkillConst::Special ? role.get<Skills>().level(SkillConst::GONGSHA) : 0;
    int32_t percent = table("skill_prop")[SkillConst::GONGSHA][level - 1]["per_attack"][0].i();
    return percent && role.get<Blow>().luck.allows(role.server.now(), SkillConst::Attacktimer * 100 / percent, heldUp);
}
// What burns on his blade makes a blow stronger.
double powerOf(Role& role, const AttackGo& go, int32_t burning) {
    constexpr double special = 1.5;
    double more = burning ? powerOf(role, burning) : isSpecial(role, go) ? special : 1;
    return powerOf(role, go.skillId) * more;
}

int64_t healing(const Player& player, double power) {
    return std::max<int64_t>(10, static_cast<int64_t>(player.strength()[6] * power));
}
// Of the state that a skill brings, in per cent.
int32_t strengthOf(Role& role, int32_t skill) {
    return table("skill_prop")[skill][role.get<Skills>().level(skill) - 1].i("value");
}

void reach(Player& player, const AttackGo& go) {
    Role& role = player.role;
    int32_t burning = go.skillLvl > SkillConst::Special ? std::exchange(role.get<Blow>().burning, 0) : 0;
    const Value& limit = table("skill")[burning ? burning : go.skillId]["limit"];
    int distance = limit.i("distance") + limit.i("range") + slack;
    double power = powerOf(role, go, burning);
    role.get<Skills>().practise(go.skillId, 10);
    auto* spell = OnSpell::find(go.skillId);
    if (!spell) spell = OnSpell::find(go.skillId - SkillConst::secret);
    if (spell) return (*spell)(player, go, power);
    int32_t left = std::max(limit.i("object"), 1);
    std::set<int64_t> struck;  // whoever is named twice is struck once
    for (int64_t id : go.targets) {
        auto target = struck.insert(id).second ? player.scene->find<Living>(id) : nullptr;
        if (!target || target->hp <= 0 || !Scene::isNear(player.cell(), target->cell(), distance)) continue;
        bool isGood = SkillUtil::doesGood(go.skillId);
        if ((!isGood && !mayStrike(player, *target)) || !left--) continue;
        if (!isGood) strike(player, *target, power);
        else if (go.skillId == heal) hurt(*target, -healing(player, power), Hurt::Plain, player);
        for (const Value& state : table("skill")[go.skillId]["effect"].items())
            affect(*target, state.i(), strengthOf(role, go.skillId), table("state")[state.i()].i("last"), player);
    }
}

const OnCommand begin(beginBlow, [](Role& role, const AttackGo& go) {
    Player& player = role.get<Player>();
    if (!player.scene) throw Refused{notNow};
    if (player.hp <= 0) throw Refused{playerDead};
    auto chosen = go.targets.empty() ? nullptr : player.scene->find<Living>(go.targets[0]);
    if (int32_t why = chosen ? chosen->whyEnough(player) : 0) throw Refused{why};
    role.get<Skills>().use(go.skillId);
    player.dir = go.dir;
    showAttack(player, go);
    if (has(SkillConst::noSendarr, go.skillId)) reach(player, go);
    else role.get<Blow>().begun.insert(go.skillId);
});

const OnCommand hit(landBlow, [](Role& role, const AttackGo& go) {
    Player& player = role.get<Player>();
    if (role.get<Blow>().begun.erase(go.skillId) && player.scene && player.hp > 0) reach(player, go);
    return int64_t{0};  // nobody is taken out of the scene before his death was seen
});

const OnCommand buff(useBuff, [](Role& role, int32_t id) {
    if (!has(SkillConst::BUFFAttack, id)) throw Refused{notNow};
    role.get<Skills>().use(id);
    role.get<Blow>().burning = id;
    return id;
});

// Each one that he has paid for makes the next one dearer, until midnight.
struct Revivals {
    static constexpr const char* saved = "revivals";
    explicit Revivals(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day); }
    void beginDay() {
        if (!role.server.updateDay(day) || role.record.resvenum >= 0) return;
        role.record.resvenum = 0;
        role.send(freeRevivalsChanged, role.record.resvenum);
    }
    Role& role;
    int32_t day = 0;
};
const OnDeed comes([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered) role.get<Revivals>().beginDay();
});

// Dungeons and battles go on where one fell; only in the open world that has its price.
const OnCommand revive(Events::player_fuhuo, [](Role& role, int32_t onTheSpot) {
    constexpr int32_t firstDungeon = 20000;
    constexpr Cell square{20, 20};
    Player& player = role.get<Player>();
    PlayerRecord& record = role.record;
    bool isOut = onTheSpot && record.sceneId == MAP_ZHENGFENG;  // who falls in the contest
    if (record.hp > 0 || !player.scene || isOut) throw Refused{notNow};
    role.get<Revivals>().beginDay();
    const Value& price = table("fight_sundry")[3];
    bool isCounted = onTheSpot && player.scene->id < firstDungeon;
    int32_t cost = record.resvenum > 0 ? 0 : price.i("gold") - record.resvenum * price.i("add_gold");
    if (isCounted) role.get<Bag>().spendIngots(cost);
    if (isCounted) --record.resvenum;
    role.send(freeRevivalsChanged, record.resvenum);
    record.hp = record.maxhp;
    record.mp = record.maxmp;
    auto scene = onTheSpot ? player.scene->shared_from_this() : role.server.world.scene(MAP_VILLAGE);
    return Revived{player.put(scene, onTheSpot ? player.cell() : square), record.hp, record.mp, record.NeiGong};
});

// Some bosses curse whom they strike: he is weak for a while, or looks like something else.
void curse(const Monster& boss, Living& foe) {
    constexpr int32_t changed = 31, weak = 52, percent = 20, seconds = 8;
    constexpr float often = .1f;
    if (boss.row.i("boss") && chance() < often)
        affect(foe, boss.row.s("jid") == "skeleton_mage_boss" ? changed : weak, percent, seconds, boss);
}

void fightBack(Monster& monster) {
    constexpr int leash = 14, pause = 1600, prepare = 350;
    Scene& scene = *monster.scene;
    auto foe = scene.find<Living>(monster.foe);
    if (!foe || foe->hp <= 0 || !Scene::isNear(foe->cell(), monster.home, leash)) {
        monster.foe = 0;
        monster.act = Monster::wander;
        return scene.walk(monster, stepTo(scene, monster.cell(), monster.home));
    }
    if (!Scene::isNear(monster.cell(), foe->cell(), 1)) {
        scene.walk(monster, stepTo(scene, monster.cell(), foe->cell()));
        monster.busyUntil = std::max(monster.busyUntil, scene.server.now() + 100);
        return;
    }
    face(monster, foe->cell());
    monster.busyUntil = scene.server.now() + pause;
    AttackGo go{monstersBlow, 0, {foe->px, foe->py}, {monster.px, monster.py}, monster.dir, {foe->id}};
    scene.sendNear(monster, somebodyStruck,
                   ThingAttacks{monster.id, go.skillId, 0, go.targetPoint, go.dir, 0, go.targets});
    scene.server.after(prepare, monster, *foe, [](Monster& monster, Living& foe) {
        bool isThere = monster.scene && monster.scene == foe.scene && monster.foe == foe.id;
        if (!isThere || monster.hp <= 0 || !Scene::isNear(monster.cell(), foe.cell(), 1 + slack)) return;
        strike(monster, foe);
        curse(monster, foe);
    });
}

}  // namespace fights

void provoke(Living& target, const Living& attacker) {
    auto* monster = target.as<Monster>();
    if (!monster || monster->foe || monster->hp <= 0 || &target == &attacker) return;
    monster->foe = attacker.id;
    monster->act = fights::fightBack;
    monster->busyUntil = std::min(monster->busyUntil, monster->scene->server.now() + 300);
}

// How long it stays away, in seconds. Some come at their hours only.
static int32_t awayFor(const Monster& monster) {
    constexpr int32_t back = 12, backBoss = 60, day = 86400, zone = 8 * 3600;
    const Value& hours = table("elite")[monster.record.cid]["interval"];
    bool isBoss = monster.row.i("boss"), isForToday = isBoss && isRing(monster.scene->id);
    if (!hours.size() && !isForToday) return isBoss ? backBoss : back;
    int32_t now = (monster.scene->server.seconds() + zone) % day, next = day - (hours.size() ? 0 : now);
    for (const Value& hour : hours.items()) {
        int32_t at = DateUtil::getTimeMint(hour.i()) * 60;
        next = std::min(next, at > now ? at - now : at + day - now);
    }
    return next;
}

// Those of his team who fight beside him learn as much from it.
static std::vector<Player*> winners(Player& killer, const Monster& fallen) {
    constexpr int beside = 15;
    std::vector<Player*> all{&killer};
    auto team = Team::of(killer.role);
    for (Player* other : fallen.scene->near<Player>(fallen.cell(), beside))
        if (other != &killer && team && has(team->members, other->id)) all.push_back(other);
    return all;
}

void Monster::fall(Living& killer) {
    constexpr int64_t seen = 3000;
    Scene& scene = *this->scene;
    if (scene.refills && !isCalled) scene.spawnLater(static_cast<int32_t>(record.cid), home, awayFor(*this));
    busyUntil = std::numeric_limits<int64_t>::max();
    record.time = scene.server.seconds();
    // Who holds something to dig for lies there for longer.
    int64_t lies = std::max<int64_t>(seen, row.i("isdead") * 1000);
    scene.server.after(lies, *this, vanish);
    if (auto player = killer.master()) {
        std::vector<Player*> all = winners(*player, *this);
        // Common ground is entered for all that one hunts, a place of one's own for its boss.
        if (scene.refills || row.i("boss"))
            for (Player* one : all) one->role.get<Excursion>().earn(scene.id);
        did(player->role, Deed::Killed, record.cid);
        for (Player* one : all)
            if (one != player) did(one->role, Deed::Helped, record.cid);
        dropLoot(*this, record.killer ? record.killer : player->id);
        for (Player* one : all) gainExp(one->role, OnExpRate::raise(one->role, row.i("exp", row.i("lvl") * 10)));
    }
}

}  // namespace demo
