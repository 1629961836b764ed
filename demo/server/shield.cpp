// The shield of inner force (内功), which takes a part of the damage that the player suffers. Its force comes back
// slowly. Killed monsters and pills give experience for its levels.
#include "Bag.h"
#include "Deeds.h"
#include "features/character/shield/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/Strength.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Server.h"
#include "world/notices/events.h"
#include "world/replication/messages.h"

namespace shield {

using namespace demo;

constexpr int32_t fullForceChanged = 8, expChanged = 22,
                  forceChanged = 27;   // the message valuesChanged reports these kinds of change
constexpr int32_t firstLevel = 10;     // of a player who can gain experience
constexpr int32_t refillPause = 3000;  // milliseconds

struct Shield {
    static constexpr const char* saved = "shield";
    template <class S> void body(S& s) { s(level, exp); }

    int32_t level = 1;
    int64_t exp = 0;
    bool isRefilling = false;  // the force is coming back, so a timer runs
};

const Value& rowOf(const Shield& shield) { return table("shield")[shield.level]; }

// Computes the full force of the shield from its level, the player's class and his attributes. Returns what the client
// shows about the shield.
ShieldRecord recordOf(Role& role) {
    const Shield& shield = role.get<Shield>();
    PlayerRecord& record = role.record;
    std::vector<double> strength = role.get<Player>().strength();
    double fullForce = rowOf(shield)["max_blood"][record.faction - 1].d() + strength[Strength::InnerForce];
    double increase = strength[Strength::MoreForce] / 10000;  // the attribute is in hundredths of a percent
    record.maxNeiGongMP = static_cast<int32_t>(fullForce * (1 + increase));
    record.NeiGong = std::min(record.NeiGong, record.maxNeiGongMP);
    return {shield.level, record.NeiGong, shield.exp, record.maxNeiGongMP};
}

void tellForce(Role& role) {
    Player& player = role.get<Player>();
    if (player.scene) player.tell(valuesChanged, player.id, forceChanged, 0, 0, role.record.NeiGong);
}

// Restores a tenth of the force every three seconds until the shield is full.
void refill(Role& role) {
    PlayerRecord& record = role.record;
    role.get<Shield>().isRefilling = record.NeiGong < record.maxNeiGongMP;
    if (!role.get<Shield>().isRefilling) return;
    role.server.after(refillPause, role, [](Role& role) {
        PlayerRecord& record = role.record;
        record.NeiGong = std::min(record.NeiGong + std::max(1, record.maxNeiGongMP / 10), record.maxNeiGongMP);
        tellForce(role);
        refill(role);
    });
}

void gainShieldExp(Role& role, int32_t gain) {
    int64_t& exp = role.get<Shield>().exp;
    exp += gain;
    role.send(valuesChanged, role.record.id, expChanged, gain, 0, exp);
}

const OnCommand info(askShield, [](Role& role) {
    ShieldRecord record = recordOf(role);
    if (!role.get<Shield>().isRefilling) refill(role);
    return record;
});

// The full force of the shield depends on the player's class and equipment, so it is computed again when they change.
const OnWear changed([](Role& role) {
    int32_t previousForce = role.record.maxNeiGongMP;  // 0 before it was computed for the first time
    recordOf(role);
    const PlayerRecord& record = role.record;
    if (!previousForce || record.maxNeiGongMP == previousForce) return;
    role.get<Player>().tell(valuesChanged, record.id, fullForceChanged, record.maxhp, record.maxmp,
                            record.maxNeiGongMP);
    if (!role.get<Shield>().isRefilling) refill(role);
});

// Raises the level of the shield, which also refills it.
const OnCommand rise(Events::upLvlShield, [](Role& role) {
    Shield& shield = role.get<Shield>();
    int32_t neededExp = rowOf(shield).i("max_exp");
    bool isHighest = neededExp <= 0 || table("shield")[shield.level + 1].isNull();
    if (isHighest || shield.exp < neededExp) throw Refused{Texts::conditionsNotMet};
    shield.exp -= neededExp;
    ++shield.level;
    recordOf(role);
    role.record.NeiGong = role.record.maxNeiGongMP;
});

// The shield takes a percentage of the damage, as long as it has force.
const OnBlow takes([](Role& role, Damage& damage) {
    PlayerRecord& record = role.record;
    int32_t percent = rowOf(role.get<Shield>()).i("hurt_rate");
    auto taken = std::min<int64_t>(record.NeiGong, damage.amount * percent / 100);
    if (taken <= 0) return;
    record.NeiGong -= static_cast<int32_t>(taken);
    damage.amount -= taken;
    tellForce(role);
    if (!role.get<Shield>().isRefilling) refill(role);
});

const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed == Deed::Killed && role.record.lvl >= firstLevel)
        gainShieldExp(role, std::max(1, table("robot")[monster].i("lvl")));
});
// The number of pills that the player needs until the next level of the shield.
int64_t usefulPills(Role& role, const Value& effect) {
    const Shield& shield = role.get<Shield>();
    return Growth::portions(Growth::ofShield(shield.level) - shield.exp, effect.i("value"));
}
const OnUse pill("neigong", usefulPills, [](Role& role, const Value& effect, int32_t count) {
    gainShieldExp(role, effect.i("value") * count);
});

}  // namespace shield
