#include "Bag.h"
#include "Deeds.h"
#include "features/character/stars/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/MoreUtil.h"
#include "Goals.h"
#include "OnCommand.h"
#include "Talents.h"
#include "world/replication/messages.h"

namespace stars {

using namespace demo;

constexpr int32_t pointsChanged = 18, starsChanged = 21;  // what valuesChanged and appearanceChanged are about
constexpr int32_t notYet = -2222, parts[] = {15, 17, 18, 16, 12};

struct Stars {
    static constexpr const char* saved = "stars";
    StarPoints points;
};

int32_t starAt(Role& role, size_t place) {
    const ItemRecord* star = role.get<Bag>().worn(parts[place]);
    return star ? star->cid : 0;
}

void wear(Role& role, int32_t star) {
    role.get<Bag>().grow(star);
    role.send(appearanceChanged, role.record.id, starsChanged, starAt(role, 0), starAt(role, 1), starAt(role, 2),
              starAt(role, 3), starAt(role, 4));
}

void gain(Role& role, int32_t first, int32_t second) {
    StarPoints& points = role.get<Stars>().points;
    for (int32_t& all : points.first) all += first;
    for (int32_t& all : points.second) all += second;
    role.send(valuesChanged, role.record.id, pointsChanged, first, 0, 0, second);
}

const OnCommand info(askStars, [](Role& role) { return role.get<Stars>().points; });

const OnCommand rise(raiseOwnStar, [](Role& role, int32_t star, int32_t place) {
    auto at = static_cast<size_t>(place);
    if (place < 0 || at >= std::size(parts) || starAt(role, at) != star) throw Refused{notYet};
    const Value& row = table("shenlu")[star];
    StarPoints& points = role.get<Stars>().points;
    int32_t level = row.i("lvl");
    if (!row.i("next_id") || role.record.lvl < level) throw Refused{notYet};
    if (points.first[at] < row.i("point") || points.second[at] < row.i("point2")) throw Refused{notYet};
    points.first[at] -= row.i("point");
    points.second[at] -= row.i("point2");
    wear(role, row.i("next_id"));
    role.send(valuesChanged, role.record.id, pointsChanged, 0, 0, 0, 0);
});

const OnGoal first[] = {{10011, wear}, {10012, wear}, {10016, wear}, {10017, wear}, {10020, wear}};

// Talents make the stars shine brighter.
const OnProperty brighter([](Role& role) {
    const Value& talents = table("new_talent")[role.get<Talents>().level]["shenlu"];
    Value sum;
    for (size_t i = 0; i < std::size(parts); ++i) {
        int32_t star = starAt(role, i);
        double share = talents[static_cast<int>(i)][role.record.faction - 1].d() / 100;
        if (!star || share <= 0) continue;
        MoreUtil::addPro(sum, MoreUtil::times(table("item")[star]["property"], share));
    }
    return sum;
});

const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    if (deed == Deed::Killed && row.i("boss")) gain(role, row.i("lvl"), row.i("lvl") / 2);
});
int64_t helps(Role& role, const Value& effect) {
    const StarPoints& points = role.get<Stars>().points;
    Growth::Five stars;
    for (size_t i = 0; i < stars.size(); ++i) stars[i] = starAt(role, i) ? starAt(role, i) : parts[i];
    return Growth::portionsForStars(stars, points.first, points.second, effect.i("value"));
}
const OnUse essence("xingchen", helps, [](Role& role, const Value& effect, int32_t count) {
    gain(role, effect.i("value") * count, effect.i("value") * count / 2);
});

}  // namespace stars
