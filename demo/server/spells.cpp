// Skills that do more than damage: the charge, the pull, the teleport, the wall of fire and the summoned creature.
#include "base/lists.h"
#include "Battle.h"
#include "Companion.h"
#include "Crime.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/playerOf.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/Strength.h"
#include "OnSpell.h"
#include "Server.h"
#include "Team.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace spells {

using namespace demo;

constexpr int32_t positionChanged = 3;  // the message valuesChanged reports this kind of change

void moveTo(Living& who, Cell to) {
    who.px = static_cast<int16_t>(to.x);
    who.py = static_cast<int16_t>(to.y);
}

// Tells the players near a figure that a skill has moved it. After a charge their clients show how the figure glides to
// its new cell. After other skills it appears there at once.
void tellMove(Living& who, bool isCharge, const AttackGo& go) {
    who.scene->sendNear(who, valuesChanged, who.id, positionChanged, int32_t{isCharge}, 0, int32_t{go.dir},
                        int32_t{who.px}, int32_t{who.py}, 1, go.skillId);
}

// Whether the cell is within the range of the skill. Two cells more are allowed, because the player and his target may
// have moved since the client sent the command.
bool reaches(const Player& player, const AttackGo& go, Cell cell) {
    constexpr int slack = 2;
    return Scene::isNear(player.cell(), cell, table("skill")[go.skillId]["limit"].i("distance") + slack);
}
// The cell to which the player has aimed the skill, or his own cell if that is out of range.
Cell aimedCell(const Player& player, const AttackGo& go) {
    Cell cell{go.targetPoint.x, go.targetPoint.y};
    return reaches(player, go, cell) ? cell : player.cell();
}

// Whether two players belong together: to the same side of the dragon war, or else to the same team, guild or camp.
bool isOnSameSide(Role& role, Role& other) {
    if (MapUtil::isLongcheng(role.record.sceneId)) return sideOf(role.record.id) == sideOf(other.record.id);
    auto team = Team::of(role);
    bool isTeamMate = team && has(team->members, other.record.id);
    int64_t guild = role.record.familyId;
    bool isGuildMate = guild && other.record.familyId == guild;
    auto battle = Battle::of(role);
    int32_t camp = battle && battle->rules.campOf ? battle->fighter(role).camp : 0;
    bool isOfCamp = camp && battle->fighter(other).camp == camp;
    return isTeamMate || isGuildMate || isOfCamp;
}
// Whether the player attacks all others: in some battle scenes always, elsewhere if he has chosen this fight mode.
bool fightsEverybody(const Role& role) {
    static const SceneRule battles{Map_1v1,   Map_Saiji,   MAP_DUOBAO, MAP_ZHENGFENG, {MAP_SHALU_MIN, MAP_SHALU_MAX},
                                   MAP_BRAWL, MAP_BENZHEN, Map_LCZC,   MAP_LONGCHENG};
    constexpr int32_t everybody = 1;  // a fight mode
    int32_t scene = role.record.sceneId;
    return battles(scene) || (role.record.fightState == everybody && scene != Map_QUNMO);
}
// Whether a skill of the player is directed at this figure: at all monsters, and at the figures that his client has
// named. If he fights everybody, it is also directed at other players and their companions, except those on his side.
bool isTarget(Player& player, Living& other, const AttackGo& go) {
    if (other.as<Monster>() || has(go.targets, other.id)) return true;
    auto owner = other.master();
    bool isOther = owner && owner != &player;
    return isOther && fightsEverybody(player.role) && !isOnSameSide(player.role, owner->role);
}
// The living figures in a cell that the player's skill may strike.
std::vector<Living*> foesAt(Player& player, const AttackGo& go, Cell cell) {
    std::vector<Living*> foes = player.scene->near<Living>(cell, 0);
    std::erase_if(foes, [&](Living* figure) {
        return figure->hp <= 0 || !isTarget(player, *figure, go) || !mayStrike(player, *figure);
    });
    return foes;
}

// The player charges up to four cells forward, until something blocks his way. He pushes foes ahead of him, and each of
// them is struck once.
const OnSpell charge(SkillConst::ChongZhuang, [](Player& player, const AttackGo& go, double power) {
    constexpr int farthest = 4;
    Scene& scene = *player.scene;
    Cell step = MapUtil::STEPS[std::clamp<int>(go.dir, 1, 8)];
    Cell at = player.cell();
    std::set<Living*> pushedFoes;
    for (int i = 0; i < farthest; ++i) {
        Cell next{at.x + step.x, at.y + step.y}, behind{next.x + step.x, next.y + step.y};
        if (!scene.isOpen(next)) break;
        std::vector<Living*> foes = foesAt(player, go, next);
        if (!foes.empty() && !isFree(scene, behind)) break;
        for (Living* foe : foes) {
            moveTo(*foe, behind);
            pushedFoes.insert(foe);
        }
        at = next;
    }
    moveTo(player, at);
    tellMove(player, true, go);
    for (Living* foe : pushedFoes) {
        tellMove(*foe, false, go);
        strike(player, *foe, power);
    }
});

// Pulls the first target within range to the cell in front of the player, and strikes it.
const OnSpell pull(SkillConst::QinNaShou, [](Player& player, const AttackGo& go, double power) {
    Cell step = MapUtil::STEPS[std::clamp<int>(go.dir, 1, 8)];
    for (int64_t id : go.targets) {
        auto target = player.scene->find<Living>(id);
        bool isInRange = target && target->hp > 0 && reaches(player, go, target->cell());
        if (!isInRange || !mayStrike(player, *target)) continue;
        Cell inFront{player.px + step.x, player.py + step.y};
        if (isFree(*player.scene, inFront)) {
            moveTo(*target, inFront);
            tellMove(*target, false, go);
        }
        return strike(player, *target, power);
    }
});

// Teleports the player to the cell at which he has aimed.
const OnSpell blink(SkillConst::SHUNYI, [](Player& player, const AttackGo& go, double) {
    moveTo(player, player.scene->openNear(aimedCell(player, go)));
    tellMove(player, false, go);
});

// The fields of a fire. They are in a base class of their own, because the class Thing needs them when it is created.
struct FireState {
    FireRises record;
};
// A fire of the mage's wall. Each second it strikes the foes in its cell.
class Fire : FireState, public Thing {
public:
    Fire(int64_t id, Cell cell, Player& by, const AttackGo& go, double power)
        : FireState{{id, static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)}},
          Thing(record),
          by_(by.id),
          go_(go),
          power_(power) {}
    void enter(Role& viewer) const override { viewer.send(fireRose, record); }

    // Repeats itself each second, until the fire has burnt down or the mage has left the scene.
    void burn() {
        constexpr int64_t pause = 1000;
        if (!scene) return;
        auto mage = scene->find<Player>(by_);
        if (!mage || secondsLeft_ == 0) return scene->leave(*this);
        --secondsLeft_;
        for (Living* foe : foesAt(*mage, go_, cell())) strike(*mage, *foe, power_);
        scene->server.after(pause, *this, [](Fire& fire) { fire.burn(); });
    }

private:
    const int64_t by_;
    const AttackGo go_;
    const double power_;
    int secondsLeft_ = 8;
};

// Sets fire to the aimed cell and the four cells beside it.
const OnSpell wall(SkillConst::HUOQIANG, [](Player& player, const AttackGo& go, double power) {
    constexpr Cell shape[] = {{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    constexpr double shareOfBlow = .5;  // the damage in each second
    Scene& scene = *player.scene;
    Cell middle = aimedCell(player, go);
    for (Cell part : shape) {
        Cell cell{middle.x + part.x, middle.y + part.y};
        if (!scene.isOpen(cell)) continue;
        scene.add<Fire>(scene.server.newId(), cell, player, go, power * shareOfBlow).burn();
    }
});

// The creature that a Taoist summons to fight for him. It doesn't follow him into other scenes.
class Creature : public Companion {
public:
    Creature(Role& owner, int32_t cid, double power) : Companion(owner), power_(power) {
        constexpr int64_t firstId = 39'000'000'000;  // larger ids than these belong to heroes
        record.id = firstId + owner.record.id;
        record.sid = cid;
        record.hp = record.maxhp = static_cast<int64_t>(strength()[Strength::Life]);
    }
    // The creature vanishes when its owner changes to another class.
    void live() override {
        if (owner.record.faction == job_) Companion::live();
        else scene->leave(*this);
    }
    std::vector<double> strength() const override {
        constexpr int32_t warrior = 1;
        constexpr double shareOfWarrior = .6;  // of the attributes that a warrior of the owner's level has
        std::vector<double> attributes = grown(warrior, owner.record.lvl);
        for (double& value : attributes) value *= shareOfWarrior * power_;
        return attributes;
    }

private:
    Blow blow() const override {
        constexpr int32_t skill = 491000001;
        return {skill, 1};
    }
    Cell home(const Player& player) const override { return {player.px - 2, player.py + 1}; }

    const double power_;
    const int32_t job_ = owner.record.faction;  // the class of the owner when he called the creature
};
struct Called {
    static constexpr bool passes = true;
    std::weak_ptr<Thing> creature;
};

// Summons a skeleton beside the player. The one that he has called before vanishes.
const OnSpell summon(SkillConst::ZHAOHUANXIAO, [](Player& player, const AttackGo&, double power) {
    constexpr int32_t skeleton = 500920099;
    auto& called = player.role.get<Called>().creature;
    if (auto previous = called.lock()) vanish(*previous);
    auto creature = made<Creature>(player.role, skeleton, power);
    Cell at = player.scene->openNear({player.px - 1, player.py + 1});
    creature->px = static_cast<int16_t>(at.x);
    creature->py = static_cast<int16_t>(at.y);
    player.scene->enter(*creature);
    called = creature;
});

}  // namespace spells
