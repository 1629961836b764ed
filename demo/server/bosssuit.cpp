// The demon slayer's shield (屠魔之盾): killed bosses bring points, with which the player raises his shield. It reduces
// the damage that he takes from bosses.
#include "Bag.h"
#include "Deeds.h"
#include "features/bosses/messages.h"
#include "features/bosses/suit/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "Goals.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

namespace bosssuit {

using namespace demo;

constexpr int32_t shieldSlot = 10, firstShieldGoal = 10019;

struct BossPoints {
    static constexpr const char* saved = "bosspoints";
    explicit BossPoints(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(points); }

    void change(int32_t difference) {
        constexpr int32_t pointsChanged = 29;  // the kind of value in the message
        points += difference;
        role.send(valuesChanged, role.record.id, pointsChanged, difference, 0, points);
    }

    Role& role;
    int32_t points = 0;
};

// The item id of the shield that the player wears, or 0.
int32_t wornShield(Role& role) {
    const ItemRecord* shield = role.get<Bag>().worn(shieldSlot);
    return shield ? shield->cid : 0;
}

const OnCommand info(Events::s_yongzheinfo, [](Role& role) { return role.get<BossPoints>().points; });

// Replaces the shield by the next better one, and returns its item id.
const OnCommand raise(raiseBossSuit, [](Role& role, int32_t shield) {
    const Value& row = table("boss_point")[shield];
    auto& bossPoints = role.get<BossPoints>();
    int32_t nextShield = row.i("next_id"), price = row.i("point");
    bool hasNext = shield == wornShield(role) && nextShield;
    if (!hasNext || bossPoints.points < price) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().grow(nextShield);
    bossPoints.change(-price);
    return nextShield;
});

// The first shield is the reward for a goal, and is put on at once.
const OnGoal firstShield(firstShieldGoal, [](Role& role, int32_t award) { role.get<Bag>().wearNew(award); });

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    if (deed == Deed::Killed && row.i("boss")) role.get<BossPoints>().change(row.i("lvl"));
});
// Returns how many items with this effect the player can still use. Each brings points for raising his shield, and he
// needs no more than it takes to raise the shield to the highest level.
int64_t usefulCount(Role& role, const Value& effect) {
    int32_t shield = wornShield(role);
    if (!shield) shield = table("goal")[firstShieldGoal].i("award");
    int64_t pointsToHighest = Growth::ofPiece(table("boss_point"), shield, "point");
    return Growth::portions(pointsToHighest - role.get<BossPoints>().points, effect.i("value"));
}
const OnUse pointItem("bossjifen", usefulCount, [](Role& role, const Value& effect, int32_t count) {
    role.get<BossPoints>().change(effect.i("value") * count);
});

// The skill of the shield reduces the damage by bosses by a percentage.
const OnBlow protect([](Role& role, Damage& damage) {
    auto* monster = damage.attacker.as<Monster>();
    if (!monster || !monster->row.i("boss")) return;
    const Value& shield = table("boss_point")[wornShield(role)];
    if (!shield.i("skill_id")) return;
    int32_t level = shield.i("skill_level");
    int32_t percent = table("skill_prop")[shield.s("skill_id")][level - 1].i("value");
    damage.amount -= damage.amount * percent / 100;
});

}  // namespace bosssuit
