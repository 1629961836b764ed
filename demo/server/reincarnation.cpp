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
#include "world/replication/messages.h"

namespace reincarnation {

using namespace demo;

constexpr int32_t reincarnationChanged = 24;  // what the push valuesChanged is about
constexpr int32_t notYet = -2222, firstLevel = 60, pointsPerLevel = 3;

const Value& rowOf(int32_t level) { return table("lunhui")["base"][level]; }

void tell(Role& role) {
    const Reincarnation& now = role.get<Reincarnations>().now;
    role.send(valuesChanged, role.record.id, reincarnationChanged, 0, 0, now.exp, now.level, now.points);
}
void gain(Role& role, int32_t exp) {
    role.get<Reincarnations>().now.exp += exp;
    tell(role);
}

const OnCommand info(Events::send_lunhui_infos, [](Role& role) { return role.get<Reincarnations>().now; });

const OnCommand rise(Events::send_lunhui_uplevel, [](Role& role) {
    Reincarnation& now = role.get<Reincarnations>().now;
    int32_t need = rowOf(now.level).i("exp");
    if (rowOf(now.level + 1).isNull() || now.exp < need) throw Refused{notYet};
    now.exp -= need;
    ++now.level;
    now.points += pointsPerLevel;
    tell(role);
});

void reset(Role& role) {
    Reincarnation& now = role.get<Reincarnations>().now;
    const Value& price = table("lunhui")["point"][1];
    role.get<Bag>().spend(price.i("money_type"), price.i("money_sub"));
    for (Against& job : now.classes) {
        now.points += job.strikes + job.takes;
        job = {};
    }
}

const OnCommand spend(spendReincarnationPoints, [](Role& role, const PointsRequest& wish) {
    if (wish.kind == PointsRequest::Reset) {
        reset(role);
        return tell(role);
    }
    Reincarnation& now = role.get<Reincarnations>().now;
    int64_t sum = 0;
    for (int32_t points : wish.added) sum += points < 0 ? INT32_MAX : points;
    if (sum > now.points) throw Refused{notYet};
    now.points -= static_cast<int32_t>(sum);
    for (size_t i = 0; i < now.classes.size(); ++i) {
        now.classes[i].strikes += wish.added[i];
        now.classes[i].takes += wish.added[i + 3];
    }
    tell(role);
});

// Each point is a hundredth, against players of that class.
const OnBlow between([](Role& role, Damage& damage) {
    auto rival = damage.rivalOf(role);
    if (!rival) return;
    auto job = [](const Role& of) { return static_cast<size_t>(std::clamp(of.record.faction, 1, 3) - 1); };
    int32_t more = rival->get<Reincarnations>().now.classes[job(role)].strikes;
    int32_t less = role.get<Reincarnations>().now.classes[job(*rival)].takes;
    if (more != less) damage.beside = more > less ? Hurt::Weaker : Hurt::Stronger;
    damage.amount = std::max<int64_t>(1, damage.amount * std::max(10, 100 + more - less) / 100);
});

const OnStrength given([](Role& role) -> const Value& {
    return rowOf(role.get<Reincarnations>().now.level)["property"];
});

const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    if (deed == Deed::Killed && row.i("boss") && role.record.lvl >= firstLevel) gain(role, row.i("lvl"));
});
int64_t helps(Role& role, const Value& effect) {
    const Reincarnation& now = role.get<Reincarnations>().now;
    return Growth::portions(Growth::ofReincarnation(now.level) - now.exp, effect.i("value"));
}
const OnUse pill("lunhui", helps,
                 [](Role& role, const Value& effect, int32_t count) { gain(role, effect.i("value") * count); });

const OnLook look([](Role& other, LookedAt& seen) {
    const auto& classes = other.get<Reincarnations>().now.classes;
    for (size_t i = 0; i < classes.size(); ++i) {
        seen.zhi[i][0] = classes[i].strikes;
        seen.zhi[i][1] = classes[i].takes;
    }
});

}  // namespace reincarnation
