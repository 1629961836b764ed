// Skills with rules of their own: what burns, charges, pulls, blinks and comes when it is called.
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

constexpr int32_t moved = 3;  // what the push valuesChanged is about

void put(Living& who, Cell to) {
    who.px = static_cast<int16_t>(to.x);
    who.py = static_cast<int16_t>(to.y);
}

// Everybody near sees him fly, or blink, to where he is now.
void tellMove(Living& who, bool isCharge, const AttackGo& go) {
    who.scene->sendNear(who, valuesChanged, who.id, moved, int32_t{isCharge}, 0, int32_t{go.dir}, int32_t{who.px},
                        int32_t{who.py}, 1, go.skillId);
}

bool reaches(const Player& player, const AttackGo& go, Cell cell) {
    constexpr int slack = 2;
    return Scene::isNear(player.cell(), cell, table("skill")[go.skillId]["limit"].i("distance") + slack);
}
// Where a finger wanted it, if that isn't too far away.
Cell aimed(const Player& player, const AttackGo& go) {
    Cell cell{go.targetPoint.x, go.targetPoint.y};
    return reaches(player, go, cell) ? cell : player.cell();
}

bool isOnHisSide(Role& role, Role& other) {
    if (MapUtil::isLongcheng(role.record.sceneId)) return sideOf(role.record.id) == sideOf(other.record.id);
    auto team = Team::of(role);
    auto battle = Battle::of(role);
    int64_t guild = role.record.familyId;
    int32_t camp = battle && battle->rules.campOf ? battle->fighter(role).camp : 0;
    return (team && has(team->members, other.record.id)) || (guild && other.record.familyId == guild) ||
           (camp && battle->fighter(other).camp == camp);
}
// By his own choice, or because one fights there for nothing else.
bool isAgainstAll(const Role& role) {
    static const SceneRule always{Map_1v1,   Map_Saiji,   MAP_DUOBAO, MAP_ZHENGFENG, {MAP_SHALU_MIN, MAP_SHALU_MAX},
                                  MAP_BRAWL, MAP_BENZHEN, Map_LCZC,   MAP_LONGCHENG};
    constexpr int32_t everybody = 1;
    int32_t scene = role.record.sceneId;
    return always(scene) || (role.record.fightState == everybody && scene != Map_QUNMO);
}
// Monsters, and whom his client has named. Where he fights everybody also others, but for those on his side.
bool isMeant(Player& player, Living& other, const AttackGo& go) {
    if (other.as<Monster>() || has(go.targets, other.id)) return true;
    auto owner = other.master();
    return owner && owner != &player && isAgainstAll(player.role) && !isOnHisSide(player.role, owner->role);
}
std::vector<Living*> foesAt(Player& player, const AttackGo& go, Cell cell) {
    std::vector<Living*> all = player.scene->near<Living>(cell, 0);
    std::erase_if(all,
                  [&](Living* one) { return one->hp <= 0 || !isMeant(player, *one, go) || !mayStrike(player, *one); });
    return all;
}

// As far as nothing stands in the way; who does is pushed a cell ahead.
const OnSpell charge(SkillConst::ChongZhuang, [](Player& player, const AttackGo& go, double power) {
    constexpr int farthest = 4;
    Scene& scene = *player.scene;
    Cell step = MapUtil::STEPS[std::clamp<int>(go.dir, 1, 8)], at = player.cell();
    auto next = [&](Cell cell) { return Cell{cell.x + step.x, cell.y + step.y}; };
    std::set<Living*> pushed;
    for (int way = 0; way < farthest && scene.isOpen(next(at)); ++way) {
        auto ahead = foesAt(player, go, next(at));
        if (!ahead.empty() && !isFree(scene, next(next(at)))) break;
        for (Living* foe : ahead) {
            put(*foe, next(next(at)));
            pushed.insert(foe);
        }
        at = next(at);
    }
    put(player, at);
    tellMove(player, true, go);
    for (Living* foe : pushed) {
        tellMove(*foe, false, go);
        strike(player, *foe, power);
    }
});

// Whoever is reached stands before the player.
const OnSpell pull(SkillConst::QinNaShou, [](Player& player, const AttackGo& go, double power) {
    Cell step = MapUtil::STEPS[std::clamp<int>(go.dir, 1, 8)];
    for (int64_t id : go.targets)
        if (auto target = player.scene->find<Living>(id);
            target && target->hp > 0 && reaches(player, go, target->cell()) && mayStrike(player, *target)) {
            Cell before{player.px + step.x, player.py + step.y};
            if (isFree(*player.scene, before)) {
                put(*target, before);
                tellMove(*target, false, go);
            }
            return strike(player, *target, power);
        }
});

const OnSpell blink(SkillConst::SHUNYI, [](Player& player, const AttackGo& go, double) {
    put(player, player.scene->openNear(aimed(player, go)));
    tellMove(player, false, go);
});

struct FireState {
    FireRises record;
};
// Burns whoever stands in it, once a second.
class Fire : FireState, public Thing {
public:
    Fire(int64_t id, Cell cell, Player& by, const AttackGo& go, double power)
        : FireState{{id, static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)}},
          Thing(record),
          by_(by.id),
          go_(go),
          power_(power) {}
    void enter(Role& viewer) const override { viewer.send(fireRose, record); }

    void burn() {
        constexpr int64_t pause = 1000;
        auto mage = scene ? scene->find<Player>(by_) : nullptr;
        if (!scene) return;
        if (!mage || !left_--) return scene->leave(*this);
        for (Living* foe : foesAt(*mage, go_, cell())) strike(*mage, *foe, power_);
        scene->server.after(pause, *this, [](Fire& fire) { fire.burn(); });
    }

private:
    const int64_t by_;
    const AttackGo go_;
    const double power_;
    int left_ = 8;  // seconds
};

const OnSpell wall(SkillConst::HUOQIANG, [](Player& player, const AttackGo& go, double power) {
    constexpr Cell shape[] = {{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    constexpr double share = .5;  // of a blow, each second
    Scene& scene = *player.scene;
    Cell middle = aimed(player, go);
    for (Cell part : shape)
        if (Cell cell{middle.x + part.x, middle.y + part.y}; scene.isOpen(cell))
            scene.add<Fire>(scene.server.newId(), cell, player, go, power * share).burn();
});

// The Taoist's own creature. It stays in the scene where it was called.
class Creature : public Companion {
public:
    Creature(Role& owner, int32_t cid, double power) : Companion(owner), power_(power) {
        constexpr int64_t first = 39'000'000'000;  // larger ids are heroes
        record.id = first + owner.record.id;
        record.sid = cid;
        record.hp = record.maxhp = static_cast<int64_t>(strength()[Strength::Life]);
    }
    void live() override { owner.record.faction == job_ ? Companion::live() : scene->leave(*this); }
    std::vector<double> strength() const override {
        constexpr double ofWarrior = .6;
        std::vector<double> all = grown(1, owner.record.lvl);
        for (double& value : all) value *= ofWarrior * power_;
        return all;
    }

private:
    Blow blow() const override { return {491000001, 1}; }
    Cell home(const Player& player) const override { return {player.px - 2, player.py + 1}; }

    const double power_;
    const int32_t job_ = owner.record.faction;  // nobody of another class has one
};
struct Called {
    static constexpr bool passes = true;
    std::weak_ptr<Thing> creature;
};

const OnSpell summon(SkillConst::ZHAOHUANXIAO, [](Player& player, const AttackGo&, double power) {
    constexpr int32_t skeleton = 500920099;
    auto& called = player.role.get<Called>().creature;
    if (auto before = called.lock()) vanish(*before);
    auto creature = made<Creature>(player.role, skeleton, power);
    Cell at = player.scene->openNear({player.px - 1, player.py + 1});
    creature->px = static_cast<int16_t>(at.x);
    creature->py = static_cast<int16_t>(at.y);
    player.scene->enter(*creature);
    called = creature;
});

}  // namespace spells
