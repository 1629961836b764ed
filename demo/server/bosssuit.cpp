// Points from bosses, and the shield that they raise.
#include "Bag.h"
#include "Deeds.h"
#include "features/bosses/messages.h"
#include "features/bosses/suit/events.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "Goals.h"
#include "OnCommand.h"
#include "world/replication/messages.h"

namespace bosssuit {

using namespace demo;

constexpr int32_t place = 10, activation = 10019, notEnough = -2222;

struct BossPoints {
    static constexpr const char* saved = "bosspoints";
    explicit BossPoints(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(points); }

    void change(int32_t by) {
        constexpr int32_t pointsChanged = 29;  // what the push valuesChanged is about
        points += by;
        role.send(valuesChanged, role.record.id, pointsChanged, by, 0, points);
    }

    Role& role;
    int32_t points = 0;
};

int32_t worn(Role& role) {
    const ItemRecord* piece = role.get<Bag>().worn(place);
    return piece ? piece->cid : 0;
}

const OnCommand info(Events::s_yongzheinfo, [](Role& role) { return role.get<BossPoints>().points; });

const OnCommand rise(raiseBossSuit, [](Role& role, int32_t id) {
    const Value& row = table("boss_point")[id];
    auto& all = role.get<BossPoints>();
    int32_t next = row.i("next_id");
    if (id != worn(role) || !next || all.points < row.i("point")) throw Refused{notEnough};
    role.get<Bag>().grow(next);
    all.change(-row.i("point"));
    return next;
});

const OnGoal first(activation, [](Role& role, int32_t award) { role.get<Bag>().wearNew(award); });

const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    if (deed == Deed::Killed && row.i("boss")) role.get<BossPoints>().change(row.i("lvl"));
});
int64_t helps(Role& role, const Value& effect) {
    int32_t piece = worn(role) ? worn(role) : table("goal")[activation].i("award");
    int64_t all = Growth::ofPiece(table("boss_point"), piece, "point");
    return Growth::portions(all - role.get<BossPoints>().points, effect.i("value"));
}
const OnUse order("bossjifen", helps, [](Role& role, const Value& effect, int32_t count) {
    role.get<BossPoints>().change(effect.i("value") * count);
});

// The shield's own skill: bosses don't hit that hard.
const OnBlow shield([](Role& role, Damage& damage) {
    auto* monster = damage.attacker.as<Monster>();
    const Value& row = table("boss_point")[worn(role)];
    if (!monster || !monster->row.i("boss") || !row.i("skill_id")) return;
    damage.amount -= damage.amount * table("skill_prop")[row.s("skill_id")][row.i("skill_level") - 1].i("value") / 100;
});

}  // namespace bosssuit
