#include "gamedata/Definitions.h"
#include "session/session.h"
#include "world/entities/AnConst.h"
#include "world/entities/Animal.h"
#include "world/entities/AnimalSonudControl.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int lyingTime = 1000;   // milliseconds
constexpr double vanishTime = 2;  // seconds
constexpr int32_t tower = 19900, treasureGrounds[] = {10903, 10904};

// Panels count who is killed where.
void tellOfDeath(const AnData& monster) {
    int32_t here = MapUtil::here();
    if (here == tower) SendEvent("tongtianbossdied");
    if (MapUtil::isDuplicate() && !AnKind::isBoss3(monster.cid))
        SendEvent("fubenAnimalNumChange", AnKind::isBoss(monster.cid));
    if (here == treasureGrounds[0] || here == treasureGrounds[1]) SendEvent("upteshu_dabaomoster", monster.cid);
}

}  // namespace

void Animal::Died() {
    animalMove.dispose();
    anData().attacking = nullptr;
    onTargetDead.send("death of a leader", key.id);
    setAction(AnConst::DIE);
    AnimalSonudControl::play(data().cid, AnimalSonudControl::DIED);
    if (data().kind != AnKind::MONSTER) return;
    tellOfDeath(anData());
    body->chengeTitle({});
    if (table("robot")[data().cid].i("isdead")) data().time = 0;
    else doOnce(lyingTime, [this] { fade(0, {}, vanishTime); });
}
