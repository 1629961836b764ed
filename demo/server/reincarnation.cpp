// Reincarnation (轮回): killed bosses and pills give experience for reincarnation levels. Each level gives points, with
// which the player increases his damage against one class, or reduces the damage that he takes from it.
#include "Bag.h"
#include "Deeds.h"
#include "features/character/reincarnation/events.h"
#include "features/character/reincarnation/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "OnCommand.h"
#include "OnLook.h"
#include "Reincarnations.h"
#include "screens/texts.h"
#include "world/replication/messages.h"

namespace reincarnation {

using namespace demo;

constexpr int32_t reincarnationChanged = 24;  // the message valuesChanged reports this kind of change
constexpr int32_t firstLevel = 60;            // the level from which bosses give this experience
constexpr int32_t pointsPerLevel = 3;

const Value& rowOf(int32_t level) { return table("lunhui")["base"][level]; }

void tell(Role& role) {
    const Reincarnation& reincarnation = role.get<Reincarnations>().now;
    role.send(valuesChanged, role.record.id, reincarnationChanged, 0, 0, reincarnation.exp, reincarnation.level,
              reincarnation.points);
}
void gain(Role& role, int32_t exp) {
    role.get<Reincarnations>().now.exp += exp;
    tell(role);
}

const OnCommand info(Events::send_lunhui_infos, [](Role& role) { return role.get<Reincarnations>().now; });

const OnCommand rise(Events::send_lunhui_uplevel, [](Role& role) {
    Reincarnation& reincarnation = role.get<Reincarnations>().now;
    int32_t neededExp = rowOf(reincarnation.level).i("exp");
    bool isHighest = rowOf(reincarnation.level + 1).isNull();
    if (isHighest || reincarnation.exp < neededExp) throw Refused{Texts::conditionsNotMet};
    reincarnation.exp -= neededExp;
    ++reincarnation.level;
    reincarnation.points += pointsPerLevel;
    tell(role);
});

// Takes back all spent points, for a price.
void reset(Role& role) {
    Reincarnation& reincarnation = role.get<Reincarnations>().now;
    const Value& price = table("lunhui")["point"][1];
    role.get<Bag>().spend(price.i("money_type"), price.i("money_sub"));
    for (Against& job : reincarnation.classes) {
        reincarnation.points += job.strikes + job.takes;
        job = {};
    }
}

// Spends points, or takes back all of them. `added` contains the points for each class, first for more damage against
// it and then for less damage from it.
const OnCommand spend(spendReincarnationPoints, [](Role& role, const PointsRequest& wish) {
    if (wish.kind == PointsRequest::Reset) {
        reset(role);
        return tell(role);
    }
    Reincarnation& reincarnation = role.get<Reincarnations>().now;
    int64_t wantedPoints = 0;
    // A forged command could contain a negative number. It makes the sum too large, so that the command is refused.
    for (int32_t points : wish.added) wantedPoints += points < 0 ? INT32_MAX : points;
    if (wantedPoints > reincarnation.points) throw Refused{Texts::conditionsNotMet};
    reincarnation.points -= static_cast<int32_t>(wantedPoints);
    size_t classes = reincarnation.classes.size();
    for (size_t i = 0; i < classes; ++i) {
        reincarnation.classes[i].strikes += wish.added[i];
        reincarnation.classes[i].takes += wish.added[i + classes];
    }
    tell(role);
});

// Changes the damage that one player does to another by one percent for each point. The attacker's points against the
// class of his target increase it. The points that the target, `role`, has against the attacker's class reduce it, to
// at least 10 %.
const OnBlow between([](Role& role, Damage& damage) {
    auto attacker = damage.rivalOf(role);
    if (!attacker) return;
    auto indexOfClass = [](const Role& player) {
        return static_cast<size_t>(std::clamp(player.record.faction, 1, 3) - 1);
    };
    int32_t increase = attacker->get<Reincarnations>().now.classes[indexOfClass(role)].strikes;
    int32_t reduction = role.get<Reincarnations>().now.classes[indexOfClass(*attacker)].takes;
    // The text above the target tells whether he is the weaker or the stronger one.
    if (increase != reduction) damage.beside = increase > reduction ? Hurt::Weaker : Hurt::Stronger;
    int32_t percent = std::max(10, 100 + increase - reduction);
    damage.amount = std::max<int64_t>(1, damage.amount * percent / 100);
});

const OnStrength given([](Role& role) -> const Value& {
    return rowOf(role.get<Reincarnations>().now.level)["property"];
});

const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    bool isBoss = deed == Deed::Killed && row.i("boss");
    if (isBoss && role.record.lvl >= firstLevel) gain(role, row.i("lvl"));
});
// The number of pills that the player needs until the next reincarnation level.
int64_t usefulPills(Role& role, const Value& effect) {
    const Reincarnation& reincarnation = role.get<Reincarnations>().now;
    return Growth::portions(Growth::ofReincarnation(reincarnation.level) - reincarnation.exp, effect.i("value"));
}
const OnUse pill("lunhui", usefulPills,
                 [](Role& role, const Value& effect, int32_t count) { gain(role, effect.i("value") * count); });

const OnLook look([](Role& other, LookedAt& seen) {
    const auto& classes = other.get<Reincarnations>().now.classes;
    for (size_t i = 0; i < classes.size(); ++i) {
        seen.zhi[i][0] = classes[i].strikes;
        seen.zhi[i][1] = classes[i].takes;
    }
});

}  // namespace reincarnation
