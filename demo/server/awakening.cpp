#include "Bag.h"
#include "features/character/outfits/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "OnCommand.h"
#include "OnLook.h"

using namespace demo;

namespace {

constexpr int32_t tooFew = -1403, isTop = -2220;

struct Awakening {
    static constexpr const char* saved = "awakening";
    explicit Awakening(Role&) {}
    template <class S> void body(S& s) { s(levels); }

    std::map<int32_t, int32_t> levels;  // by part
};

std::vector<AwakenedPart> partsOf(Role& role) {
    std::vector<AwakenedPart> parts;
    for (const auto& [part, level] : role.get<Awakening>().levels) parts.push_back({part, level});
    return parts;
}

const OnCommand list(101107, [](Role& role) { return partsOf(role); });

const OnCommand rise(101104, [](Role& role, int32_t part) {
    const ItemRecord* worn = role.get<Bag>().worn(part);
    int32_t level = role.get<Awakening>().levels[part];
    const Value& next = table("qiling")["level"][level + 1];
    if (!worn || next.isNull() || level >= table("item")[worn->cid].i("qilinglvl_max")) throw Refused{isTop};
    if (!role.get<Bag>().remove(next.i("sub_item"), next.i("sub_num"))) throw Refused{tooFew};
    ++role.get<Awakening>().levels[part];
    recount(role);
    role.send(501107, partsOf(role));
});

// What the worn pieces gain, and the set that all levels together make.
const OnProperty property([](Role& role) {
    Value sum = Value::list();
    int32_t total = 0;
    for (const auto& [part, reached] : role.get<Awakening>().levels) {
        const ItemRecord* worn = role.get<Bag>().worn(part);
        if (!worn) continue;
        const Value& item = table("item")[worn->cid];
        int32_t level = std::min(reached, item.i("qilinglvl_max"));
        MoreUtil::addPro(sum, ItemUtil::awakened(item["property"], part, level));
        total += level;
    }
    const Value* set = nullptr;
    for (const Value::Field& row : table("qiling")["taozhuang"].fields())
        if (row.key.i() <= total) set = &row.value;
    if (set) MoreUtil::addPro(sum, (*set)["property"]);
    return sum;
});

const OnLook look([](Role& other, LookedAt& seen) {
    for (const auto& [part, level] : other.get<Awakening>().levels) seen.awakened.push_back({part, level});
});

}  // namespace
