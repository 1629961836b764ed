// Special rings (特戒): the player raises the level that all his rings have in common. Each eighth level is a new
// stage, which unlocks another ring. Each ring can also be refined by itself, and gives skills.
#include "Rings.h"
#include "features/forge/skills/events.h"
#include "features/opsactivities/window/messages.h"
#include "world/replication/messages.h"

#include "Bag.h"
#include "base/random.h"
#include "features/forge/skills/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Strength.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnHurt.h"
#include "Operations.h"
#include "screens/texts.h"

namespace rings {

using namespace demo;

constexpr int32_t highestLevel = -1;  // the texts of refusals
constexpr int32_t coins = 4, levelsOfStage = 8;

// The row of the table for a level of a ring. Its levels are counted from 1; a ring that wasn't refined yet has level 0
// and no row.
const Value& refineRow(int32_t id, int32_t level) { return table("tejie_refine")["rafine"][id][level]; }
// The ids of the skills that a ring gives. They are the same at each level, so the table lists them only in the row of
// level 1.
const Value& skillsOf(int32_t id) { return refineRow(id, 1)["skill_id"]; }

struct Rings {
    static constexpr const char* saved = "rings";
    // Adds the rings that the present level has unlocked.
    void unlockRings() {
        for (const Value::Field& field : table("tejie_refine")["rafine"].fields()) {
            int32_t id = field.key.i();
            bool isNew = std::ranges::count(rings, id, &SpecialRing::id) == 0;
            int32_t neededStage = refineRow(id, 1).i("sort");  // only the row of level 1 has this column
            if (isNew && neededStage <= level / levelsOfStage) rings.push_back({id, 0, 0});
        }
    }
    SpecialRing& find(int32_t id) {
        auto ring = std::ranges::find(rings, id, &SpecialRing::id);
        if (ring == rings.end()) throw Refused{Texts::conditionsNotMet};
        return *ring;
    }

    int32_t level = 0;
    std::vector<SpecialRing> rings;
};

const OnCommand record(Events::TEJIE_INFO, [](Role& role) {
    const Rings& ownRings = role.get<Rings>();
    return RingRecord{ownRings.level, ownRings.rings};
});

const OnActivity stages(XinHuoDongGanS::TeJieDaMoId, [](const Role& role, int32_t place, const Value&) {
    return role.get<Rings>().level >= (place + 1) * levelsOfStage;
});

// Raises the common level of the rings, and tells the activities that reward it.
const OnCommand rise(raiseRing, [](Role& role) {
    Rings& ownRings = role.get<Rings>();
    const Value& next = table("tejie_refine")["shuxing"][ownRings.level + 1];
    if (next.isNull()) throw Refused{highestLevel};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    ++ownRings.level;
    ownRings.unlockRings();
    tellActivity(role, XinHuoDongGanS::TeJieDaMoId);
    for (const Value::Field& row : operations().fields()) {
        int32_t id = row.key.i();
        bool isForRings = row.value.i("type") == ActivityVO::SpecialSkill;
        if (isForRings && !runningOperation(role, id).isNull())
            role.send(newOperationProgress, ActivityProgress{id, ownRings.level, 1});
    }
    return ownRings.level;
});

// Tries to refine a ring by one level. The price is also paid if it fails. Each failure adds luck to the ring, which
// makes the next try more likely to succeed. With `type` the player buys missing items at the price of the mall.
const OnCommand refine(refineRing, [](Role& role, const RefineRing& wanted) {
    SpecialRing& ring = role.get<Rings>().find(wanted.id);
    const Value& next = refineRow(ring.id, ring.lvl + 1);
    Bag& bag = role.get<Bag>();
    if (next.isNull()) throw Refused{highestLevel};
    int32_t price = next.i("copper");
    bag.mustHave(coins, price);
    if (wanted.type) useUp(role, next.i("item_id"), next.i("item_num"));
    else bag.spend(next.i("item_id"), next.i("item_num"));
    bag.spend(coins, price);

    int32_t fullLuck = next.i("up_lucky");
    int32_t& luck = ring.xingyun;
    int32_t drawn = std::uniform_int_distribution(1, fullLuck)(lots());
    bool succeeds = drawn <= luck + fullLuck / 4;
    if (succeeds) {
        ++ring.lvl;
        luck = 0;
        return RingRefined{.ok = 1};
    }
    int32_t addedLuck = std::uniform_int_distribution(fullLuck / 10, fullLuck / 4)(lots());
    luck += addedLuck;
    return RingRefined{.ok = 0, .luck = addedLuck};
});

// The attributes of the level that all rings have in common, and those of each single ring and its skills. The skills
// of a ring have a level even before the ring was refined for the first time, when its own level is 0.
const OnProperty property([](Role& role) {
    const Rings& ownRings = role.get<Rings>();
    int32_t classIndex = role.record.faction - 1;
    std::vector<double> sum(Strength::count);
    addTo(sum, table("tejie_refine")["shuxing"][ownRings.level]["property"]);
    for (const SpecialRing& ring : ownRings.rings) {
        const Value& attributes = refineRow(ring.id, ring.lvl)["property"];
        for (size_t i = 0; i < attributes.size(); ++i) sum[i] += attributes.items()[i][classIndex].d();
        const Value& levelsOfSkills = refineRow(ring.id, std::max(ring.lvl, 1))["skill_lvl"];
        addSkills(sum, skillsOf(ring.id), levelsOfSkills);
    }
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

// Shows the effect of the ring that the player has unlocked last, at one of ten hits. It is only an animation.
const OnHurt shines([](Living&, int64_t, Player& by) {
    constexpr double share = .1;
    constexpr int32_t ringWorked = 17;  // the message valuesChanged reports this kind of change
    const auto& unlocked = by.role.get<Rings>().rings;
    if (unlocked.empty() || chance() >= share) return;
    int32_t skill = skillsOf(unlocked.back().id)[0].i();
    by.tell(valuesChanged, by.id, ringWorked, skill);
});

}  // namespace rings

int32_t demo::ringLevel(const Role& role) { return role.get<rings::Rings>().level; }
