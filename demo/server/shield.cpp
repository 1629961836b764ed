#include "Bag.h"
#include "Deeds.h"
#include "features/character/shield/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"
#include "Server.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace shield {

using namespace demo;

constexpr int32_t mostChanged = 8, expChanged = 22, forceChanged = 27;  // what the push valuesChanged is about
constexpr int32_t notYet = -2222, firstLevel = 10, restTime = 3000;

struct Shield {
    static constexpr const char* saved = "shield";
    template <class S> void body(S& s) { s(level, exp); }

    int32_t level = 1;
    int64_t exp = 0;
    bool isGrowing = false;  // back to its whole strength
};

const Value& rowOf(const Shield& shield) { return table("shield")[shield.level]; }

ShieldRecord recordOf(Role& role) {
    const Shield& shield = role.get<Shield>();
    PlayerRecord& record = role.record;
    std::vector<double> strength = role.get<Player>().strength();
    double most = rowOf(shield)["max_blood"][record.faction - 1].d() + strength[Strength::InnerForce];
    record.maxNeiGongMP = static_cast<int32_t>(most * (1 + strength[Strength::MoreForce] / 10000));
    record.NeiGong = std::min(record.NeiGong, record.maxNeiGongMP);
    return {shield.level, record.NeiGong, shield.exp, record.maxNeiGongMP};
}

void tellForce(Role& role) {
    Player& player = role.get<Player>();
    if (player.scene) player.tell(valuesChanged, player.id, forceChanged, 0, 0, role.record.NeiGong);
}

// A tenth comes back every few seconds.
void grow(Role& role) {
    PlayerRecord& record = role.record;
    role.get<Shield>().isGrowing = record.NeiGong < record.maxNeiGongMP;
    if (!role.get<Shield>().isGrowing) return;
    role.server.after(restTime, role, [](Role& role) {
        PlayerRecord& record = role.record;
        record.NeiGong = std::min(record.NeiGong + std::max(1, record.maxNeiGongMP / 10), record.maxNeiGongMP);
        tellForce(role);
        grow(role);
    });
}

void learn(Role& role, int32_t gain) {
    int64_t& exp = role.get<Shield>().exp;
    exp += gain;
    role.send(valuesChanged, role.record.id, expChanged, gain, 0, exp);
}

const OnCommand info(askShield, [](Role& role) {
    ShieldRecord record = recordOf(role);
    if (!role.get<Shield>().isGrowing) grow(role);
    return record;
});

// Each class has another one.
const OnWear changed([](Role& role) {
    int32_t before = role.record.maxNeiGongMP;
    recordOf(role);
    const PlayerRecord& now = role.record;
    if (!before || now.maxNeiGongMP == before) return;
    role.get<Player>().tell(valuesChanged, now.id, mostChanged, now.maxhp, now.maxmp, now.maxNeiGongMP);
    if (!role.get<Shield>().isGrowing) grow(role);
});

const OnCommand rise(Events::upLvlShield, [](Role& role) {
    Shield& shield = role.get<Shield>();
    int32_t need = rowOf(shield).i("max_exp");
    if (need <= 0 || shield.exp < need || table("shield")[shield.level + 1].isNull()) throw Refused{notYet};
    shield.exp -= need;
    ++shield.level;
    recordOf(role);
    role.record.NeiGong = role.record.maxNeiGongMP;
});

const OnBlow takes([](Role& role, Damage& damage) {
    PlayerRecord& record = role.record;
    auto taken = std::min<int64_t>(record.NeiGong, damage.amount * rowOf(role.get<Shield>()).i("hurt_rate") / 100);
    if (taken <= 0) return;
    record.NeiGong -= static_cast<int32_t>(taken);
    damage.amount -= taken;
    tellForce(role);
    if (!role.get<Shield>().isGrowing) grow(role);
});

const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && role.record.lvl >= firstLevel)
        learn(role, std::max(1, table("robot")[monster].i("lvl")));
});
int64_t helps(Role& role, const Value& effect) {
    const Shield& shield = role.get<Shield>();
    return Growth::portions(Growth::ofShield(shield.level) - shield.exp, effect.i("value"));
}
const OnUse pill("neigong", helps,
                 [](Role& role, const Value& effect, int32_t count) { learn(role, effect.i("value") * count); });

}  // namespace shield
