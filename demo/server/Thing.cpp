#include "base/random.h"
#include "Bosses.h"
#include "combat/events.h"
#include "combat/messages.h"
#include "Drop.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "Plant.h"
#include "Scene.h"
#include "Server.h"

namespace demo {

static constexpr int16_t playerSpeed = 250, monsterSpeed = 100;

Player::Player(Role& role) : Living(role.record, playerSpeed), role(role) {}

void Player::enter(Role& viewer) const {
    const PlayerRecord& record = role.record;
    UserEnters shown = look;
    shown.id = record.id;
    shown.nickname = record.nickname;
    shown.faction = record.faction;
    shown.lvl = record.lvl;
    shown.gender = record.gender;
    shown.chenghao = record.chenghao;
    shown.fightState = record.fightState;
    shown.hp = record.hp;
    shown.maxhp = record.maxhp;
    shown.mp = record.mp;
    shown.maxmp = record.maxmp;
    shown.NeiGong = record.NeiGong;
    shown.maxNeiGongMP = record.maxNeiGongMP;
    shown.weapon = record.weapon;
    shown.clothes = record.clothes;
    shown.fashion = record.fashion;
    shown.wings = record.wings;
    shown.shield = record.shield;
    shown.hat = record.hat;
    shown.mountsid = record.mountsid;
    shown.tejie2 = record.tejie2;
    shown.zhenbao = record.zhenbao;
    shown.qilinglvl = record.qilinglvl;
    shown.spd = spd;
    shown.px = record.px;
    shown.py = record.py;
    shown.dir = record.dir;
    shown.familyId = record.familyId;
    shown.familyName = record.familyName;
    shown.hook = record.hook;
    shown.dartState = record.dartState;
    shown.crime = record.crime;
    shown.vip = record.vip;
    shown.tilte = record.tilte;
    shown.bluelvl = record.bluelvl;
    shown.worldLevel = record.worldLevel;
    shown.tequanLvl = record.tequanLvl;
    viewer.send(userCame, shown);
}

int32_t Player::job() const { return role.record.faction; }

void Player::travel(int32_t scene, Cell to) {
    if (auto found = role.server.world.scene(scene)) travel(found, to);
}

void Player::travel(std::shared_ptr<Scene> to, Cell cell) {
    if (to.get() == scene) return scene->place(*this, to->openNear(cell));
    to->admit(role);
    cell = to->openNear(cell);
    role.send(goToScene, ScenePlace{to->id, static_cast<int16_t>(cell.x), static_cast<int16_t>(cell.y)});
    put(std::move(to), cell);
}

void Player::bring(std::shared_ptr<Scene> to, Cell cell) {
    PlayerRecord& record = role.record;
    if (record.hp > 0) return travel(std::move(to), cell);
    record.hp = record.maxhp;
    role.send(Events::player_fuhuo, Revived{put(std::move(to), cell), record.hp, record.mp, record.NeiGong});
}

// Moves the player to a cell of a scene, and returns his new place. He appears there when his client has loaded the
// scene. If it is another copy of the same scene, his client has nothing to load and only removes the things that it
// shows.
ScenePlace Player::put(std::shared_ptr<Scene> to, Cell cell) {
    bool isSameMap = scene && scene->id == to->id;
    if (isSameMap && scene != to.get())
        for (int64_t id : seen) role.send(thingGone, id);
    if (goal_ != to) packUp();
    // Otherwise he could still be poisoned by a player who isn't allowed to attack him in the new scene.
    bool changesScene = scene && scene != to.get();
    if (changesScene) cure(*this);
    leave();
    cell = to->openNear(cell);
    role.record.sceneId = to->id;
    px = static_cast<int16_t>(cell.x);
    py = static_cast<int16_t>(cell.y);
    goal_ = std::move(to);
    if (isSameMap) arrive();
    return {role.record.sceneId, px, py};
}

static bool isOpenTo(Role& role, const Scene& scene) {
    try {
        scene.admit(role);
        return true;
    } catch (const Refused&) { return false; }
}
void Player::packUp() {
    if (!goal_) return;
    bool canReturn = goal_->refills && isOpenTo(role, *goal_);
    if (!canReturn) takeAlong(role, *goal_);
}

void Player::arrive() {
    leave();
    if (!goal_) goal_ = role.server.world.scene(role.record.sceneId);
    if (goal_) goal_->enter(*this);
}

void Player::stopGathering() {
    if (!scene) return;
    for (const auto& thing : scene->things) {
        auto* plant = thing->as<Plant>();
        if (plant && plant->gatherer == id) plant->gather(*this, "");
    }
}

// If the player has paused the scene with a dialog, it goes on. His companions leave the scene with him.
void Player::leave() {
    if (Scene* left = scene) {
        stopGathering();
        left->isPaused = false;
        for (const auto& thing : std::vector(left->things)) {
            auto* living = thing->as<Living>();
            if (living && living->master() == this) left->leave(*living);
        }
    }
    seen.clear();
}

void Player::lookAt(int64_t id) {
    auto thing = scene ? scene->find(id) : nullptr;
    bool isShown = thing && seen.count(id);
    if (isShown) thing->enter(role);
}

std::string Player::place() const { return Writer().put(ScenePlace{role.record.sceneId, px, py}).bytes; }

// Creates a monster with the full life from its row in the table.
Monster::Monster(int64_t id, int32_t cid, Cell home)
    : Living(record, monsterSpeed), row(table("robot")[cid]), home(home) {
    int64_t life = std::max(row["property"][0].i(), 1);
    record.id = id;
    record.cid = cid;
    record.hp = record.maxhp = life;
    record.px = static_cast<int16_t>(home.x);
    record.py = static_cast<int16_t>(home.y);
    record.dir = static_cast<int8_t>(1 + chance() * 8);
    if (row.i("boss")) record.monstername = std::to_string(starsOf(row));  // the client shows the stars beside the name
}

void Monster::enter(Role& viewer) const { viewer.send(monsterCame, record); }

// Lets a monster walk a few random cells, but not far from its home, and then rest.
void Monster::wander(Monster& monster) {
    constexpr int farthest = 4, longestPath = 3;              // cells
    constexpr float shortestRest = 1500, longestRest = 6000;  // milliseconds
    std::vector<Cell> path;
    Cell end = monster.cell();
    int steps = 1 + static_cast<int>(chance() * longestPath);
    for (int i = 0; i < steps; ++i) {
        Cell next{end.x + static_cast<int>(chance() * 3) - 1, end.y + static_cast<int>(chance() * 3) - 1};
        bool isNearHome = Scene::isNear(next, monster.home, farthest);
        if (next == end || !isNearHome || !monster.scene->isOpen(next)) continue;
        end = next;
        path.push_back(end);
    }
    monster.scene->walk(monster, path);
    monster.busyUntil += static_cast<int64_t>(shortestRest + chance() * (longestRest - shortestRest));
}

}  // namespace demo
