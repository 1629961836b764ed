#include "Bag.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "OnLook.h"

using namespace demo;

namespace {

constexpr int32_t tooFew = -1403, isTop = -2220, places = 11;

struct HolySpirits {
    static constexpr const char* saved = "holyspirits";
    explicit HolySpirits(Role&) {}
    template <class S> void body(S& s) { s(levels); }

    std::vector<int32_t> levels = std::vector<int32_t>(places);
};

const Value& rowOf(int32_t level) { return table("shengling")["level"][level]; }

const OnCommand list(101146, [](Role& role) { return role.get<HolySpirits>().levels; });

struct Risen {
    int32_t place, level;
};
const OnCommand rise(101147, [](Role& role, int32_t place) {
    if (place < 1 || place > places) throw Refused{isTop};
    int32_t& level = role.get<HolySpirits>().levels[static_cast<size_t>(place - 1)];
    const Value& next = rowOf(level + 1);
    if (next.isNull()) throw Refused{isTop};
    if (!role.get<Bag>().remove(next.i("sub_item"), next["sub_num"][place - 1].i())) throw Refused{tooFew};
    ++level;
    recount(role);
    return Risen{place, level};
});

// A share of what is worn there comes on top.
const OnProperty property([](Role& role) {
    std::vector<Value> sum;
    const auto& levels = role.get<HolySpirits>().levels;
    for (int32_t place = 1; place <= places; ++place) {
        double share = rowOf(levels[static_cast<size_t>(place - 1)])["add_rate"][place - 1].d() / 100;
        const ItemRecord* worn = role.get<Bag>().worn(place);
        if (!worn || share <= 0) continue;
        const Value& all = table("item")[worn->cid]["property"];
        sum.resize(std::max(sum.size(), all.size()), 0);
        for (size_t i = 0; i < all.size(); ++i) sum[i] = sum[i].d() + all.items()[i].d() * share;
    }
    return Value(sum);
});

const OnLook look([](Role& other, LookedAt& seen) {
    const auto& levels = other.get<HolySpirits>().levels;
    for (size_t i = 0; i < std::min(levels.size(), seen.parts.size()); ++i) seen.parts[i].spirit = levels[i];
});

}  // namespace
