#include "Companion.h"

#include "base/lists.h"
#include "combat/messages.h"
#include "Fighter.h"
#include "Server.h"
#include "world/entities/messages.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace demo {

Companion::Companion(Role& owner) : Living(record, 250), owner(owner) {
    record.ownerId = owner.record.id;
    record.lvl = owner.record.lvl;
    record.gender = owner.record.gender;
}

void Companion::enter(Role& viewer) const {
    PetEnters seen = record;
    seen.ownerName = owner.record.nickname;
    viewer.send(petCame, seen);
}

void Companion::fall(Living&) {
    constexpr int64_t shownDead = 3000;
    scene->server.after(shownDead, *this, vanish);
}

// Fights the enemies of the player, and otherwise returns to its place beside him. If it is too far away from him, it
// is moved to him at once.
void Companion::live() {
    constexpr int farthest = 9;  // cells
    constexpr int pause = 250;   // milliseconds until it looks around again
    Player& player = owner.get<Player>();
    if (hp <= 0) return;
    if (player.hp <= 0) return scene->leave(*this);
    if (!Scene::isNear(cell(), player.cell(), farthest)) return scene->place(*this, scene->openNear(player.cell()));
    if (Monster* foe = findFoe()) {
        fight(*foe);
    } else {
        recover();
        Cell place = home(player);
        if (!Scene::isNear(cell(), place, 1)) scene->walk(*this, stepTo(*scene, cell(), place));
    }
    busyUntil = std::max(busyUntil, scene->server.now() + pause);
}

// The nearest monster that fights the player or one of his companions. A companion that doesn't help only looks for
// monsters that fight itself.
Monster* Companion::findFoe() {
    Monster* nearest = nullptr;
    auto distance = [&](const Monster& monster) { return std::hypot(monster.px - px, monster.py - py); };
    constexpr int sight = 8;
    for (Monster* monster : scene->near<Monster>(cell(), sight)) {
        auto target = scene->find<Living>(monster->foe);
        bool isOurFoe = target == this || (helps() && target && target->master() == master());
        if (monster->hp <= 0 || !isOurFoe) continue;
        if (!nearest || distance(*monster) < distance(*nearest)) nearest = monster;
    }
    return nearest;
}

void Companion::fight(Living& foe) {
    constexpr int pause = 1400, untilHit = 350;  // milliseconds
    if (!Scene::isNear(cell(), foe.cell(), blow().reach)) return scene->walk(*this, stepTo(*scene, cell(), foe.cell()));
    if (auto aside = stepAside(foe); !aside.empty()) return scene->walk(*this, aside);
    face(*this, foe.cell());
    busyUntil = scene->server.now() + pause;
    scene->sendNear(*this, somebodyStruck, ThingAttacks{id, blow().skill, 0, {foe.px, foe.py}, dir, 0, {foe.id}});
    scene->server.after(untilHit, *this, foe, [](Companion& companion, Living& foe) {
        bool areTogether = companion.scene && companion.scene == foe.scene;
        if (areTogether && companion.hp > 0 && foe.hp > 0) strike(companion, foe);
    });
}

// Whether the player or another companion of his stands in the same row close by. Then the names above their heads
// would overlap.
bool Companion::isInTheirRow(Cell at) {
    constexpr int nameWidth = 2;
    return any(scene->near<Living>(at, nameWidth),
               [&](Living* other) { return other != this && other->py == at.y && other->master() == master(); });
}

// A step to a cell where the names don't overlap and the enemy is still in reach. Empty if no step is needed or
// possible.
std::vector<Cell> Companion::stepAside(const Living& foe) {
    if (!isInTheirRow(cell())) return {};
    for (Cell step : MapUtil::STEPS) {
        Cell next{px + step.x, py + step.y};
        bool reachesFoe = Scene::isNear(next, foe.cell(), blow().reach);
        if (reachesFoe && isFree(*scene, next) && !isInTheirRow(next)) return {next};
    }
    return {};
}

void Companion::recover() {
    constexpr int64_t secondsToHeal = 50;  // from 0 to full life
    int64_t now = scene->server.now();
    if (hp >= maxhp || now < healsAt_) return;
    healsAt_ = now + 1000;
    int64_t healed = std::max<int64_t>(1, maxhp / secondsToHeal);
    hurt(*this, -healed, Hurt::Silent, *this);
}

}  // namespace demo
