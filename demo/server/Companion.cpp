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
    constexpr int64_t seen = 3000;
    scene->server.after(seen, *this, vanish);
}

void Companion::live() {
    constexpr int farthest = 9, pace = 250;
    Player& player = owner.get<Player>();
    if (hp <= 0) return;
    if (player.hp <= 0) return scene->leave(*this);
    if (!Scene::isNear(cell(), player.cell(), farthest)) return scene->place(*this, scene->openNear(player.cell()));
    if (Monster* foe = findFoe()) {
        fight(*foe);
    } else {
        recover();
        if (!Scene::isNear(cell(), home(player), 1)) scene->walk(*this, stepTo(*scene, cell(), home(player)));
    }
    busyUntil = std::max(busyUntil, scene->server.now() + pace);
}

// Whoever fights the player or one of his companions.
Monster* Companion::findFoe() {
    Monster* nearest = nullptr;
    auto distance = [&](const Monster& monster) { return std::hypot(monster.px - px, monster.py - py); };
    for (Monster* monster : scene->near<Monster>(cell(), 8)) {
        auto hunted = scene->find<Living>(monster->foe);
        bool isFoe = hunted == this || (helps() && hunted && hunted->master() == master());
        if (monster->hp > 0 && isFoe && (!nearest || distance(*monster) < distance(*nearest))) nearest = monster;
    }
    return nearest;
}

void Companion::fight(Living& foe) {
    constexpr int pause = 1400, prepare = 350;
    if (!Scene::isNear(cell(), foe.cell(), blow().reach)) return scene->walk(*this, stepTo(*scene, cell(), foe.cell()));
    if (auto aside = stepAside(foe); !aside.empty()) return scene->walk(*this, aside);
    face(*this, foe.cell());
    busyUntil = scene->server.now() + pause;
    scene->sendNear(*this, somebodyStruck, ThingAttacks{id, blow().skill, 0, {foe.px, foe.py}, dir, 0, {foe.id}});
    scene->server.after(prepare, *this, foe, [](Companion& companion, Living& foe) {
        bool isThere = companion.scene && companion.scene == foe.scene;
        if (isThere && companion.hp > 0 && foe.hp > 0) strike(companion, foe);
    });
}

// In one row with his player, or with another one who follows him, the names over their heads lie on each other.
bool Companion::isInTheirRow(Cell at) {
    constexpr int nameWidth = 2;
    return any(scene->near<Living>(at, nameWidth),
               [&](Living* other) { return other != this && other->py == at.y && other->master() == master(); });
}

std::vector<Cell> Companion::stepAside(const Living& foe) {
    if (!isInTheirRow(cell())) return {};
    for (Cell step : MapUtil::STEPS) {
        Cell next{px + step.x, py + step.y};
        if (isFree(*scene, next) && Scene::isNear(next, foe.cell(), blow().reach) && !isInTheirRow(next)) return {next};
    }
    return {};
}

void Companion::recover() {
    constexpr int64_t share = 50;
    int64_t now = scene->server.now();
    if (hp >= maxhp || now < healsAt_) return;
    healsAt_ = now + 1000;
    hurt(*this, -std::max<int64_t>(1, maxhp / share), Hurt::Silent, *this);
}

}  // namespace demo
