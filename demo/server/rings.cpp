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

namespace rings {

using namespace demo;

constexpr int32_t topLevel = -1, asleep = -2222;
constexpr int32_t coins = 4, stepsOfStage = 8;

const Value& refineRow(int32_t id, int32_t level) { return table("tejie_refine")["rafine"][id][level]; }

struct Rings {
    static constexpr const char* saved = "rings";
    // Each stage wakes the next one.
    void wake() {
        for (const Value::Field& field : table("tejie_refine")["rafine"].fields()) {
            int32_t id = field.key.i();
            bool isNew = std::ranges::count(rings, id, &SpecialRing::id) == 0;
            if (isNew && refineRow(id, 1).i("sort") <= level / stepsOfStage) rings.push_back({id, 0, 0});
        }
    }
    SpecialRing& find(int32_t id) {
        auto ring = std::ranges::find(rings, id, &SpecialRing::id);
        if (ring == rings.end()) throw Refused{asleep};
        return *ring;
    }

    int32_t level = 0;
    std::vector<SpecialRing> rings;
};

const OnCommand record(Events::TEJIE_INFO, [](Role& role) {
    const Rings& own = role.get<Rings>();
    return RingRecord{own.level, own.rings};
});

const OnActivity stages(XinHuoDongGanS::TeJieDaMoId, [](const Role& role, int32_t place, const Value&) {
    return role.get<Rings>().level >= (place + 1) * stepsOfStage;
});

const OnCommand rise(raiseRing, [](Role& role) {
    Rings& own = role.get<Rings>();
    const Value& next = table("tejie_refine")["shuxing"][own.level + 1];
    if (next.isNull()) throw Refused{topLevel};
    role.get<Bag>().spend(next.i("sub_item"), next.i("sub_num"));
    ++own.level;
    own.wake();
    tellActivity(role, XinHuoDongGanS::TeJieDaMoId);
    for (const Value::Field& row : operations().fields())
        if (row.value.i("type") == ActivityVO::SpecialSkill && !runningOperation(role, row.key.i()).isNull())
            role.send(newOperationProgress, ActivityProgress{row.key.i(), own.level, 1});
    return own.level;
});

// Full luck never fails.
const OnCommand refine(refineRing, [](Role& role, const RefineRing& wanted) {
    SpecialRing& ring = role.get<Rings>().find(wanted.id);
    const Value& next = refineRow(ring.id, ring.lvl + 1);
    Bag& bag = role.get<Bag>();
    if (next.isNull()) throw Refused{topLevel};
    bag.mustHave(coins, next.i("copper"));
    if (wanted.type) useUp(role, next.i("item_id"), next.i("item_num"));
    else bag.spend(next.i("item_id"), next.i("item_num"));
    bag.spend(coins, next.i("copper"));

    int32_t full = next.i("up_lucky");
    if (std::uniform_int_distribution(1, full)(lots()) <= ring.xingyun + full / 4) {
        ++ring.lvl;
        ring.xingyun = 0;
        return RingRefined{1, 0};
    }
    int32_t luck = std::uniform_int_distribution(full / 10, full / 4)(lots());
    ring.xingyun += luck;
    return RingRefined{0, luck};
});

const OnProperty property([](Role& role) {
    const Rings& own = role.get<Rings>();
    std::vector<double> sum(Strength::count);
    addTo(sum, table("tejie_refine")["shuxing"][own.level]["property"]);
    for (const SpecialRing& ring : own.rings) {
        const Value& refined = refineRow(ring.id, ring.lvl)["property"];
        for (size_t i = 0; i < refined.size(); ++i) sum[i] += refined.items()[i][role.record.faction - 1].d();
        addSkills(sum, refineRow(ring.id, 1)["skill_id"], refineRow(ring.id, std::max(ring.lvl, 1))["skill_lvl"]);
    }
    return Value(std::vector<Value>(sum.begin(), sum.end()));
});

// One blow in ten shows the last one that has woken.
const OnHurt shines([](Living&, int64_t, Player& by) {
    constexpr double share = .1;
    constexpr int32_t ringWorked = 17;
    const auto& woken = by.role.get<Rings>().rings;
    if (!woken.empty() && chance() < share)
        by.tell(valuesChanged, by.id, ringWorked, refineRow(woken.back().id, 1)["skill_id"][0].i());
});

}  // namespace rings

int32_t demo::ringLevel(const Role& role) { return role.get<rings::Rings>().level; }
