// Stars (星辰): the player has five stars, which he raises with points. Killed bosses and star essences give the
// points. Each star is worn like a piece of equipment, and its next level is another item.
#include "Bag.h"
#include "Deeds.h"
#include "features/character/stars/messages.h"
#include "Fighter.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/MoreUtil.h"
#include "Goals.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "Talents.h"
#include "world/replication/messages.h"

namespace stars {

using namespace demo;

constexpr int32_t pointsChanged = 18;                   // the message valuesChanged reports this kind of change
constexpr int32_t starsChanged = 21;                    // the message appearanceChanged reports this kind of change
constexpr int32_t partOfStar[] = {15, 17, 18, 16, 12};  // the part of the equipment that each star takes

struct Stars {
    static constexpr const char* saved = "stars";
    StarPoints points;
};

// The item of the star at a place from 0 to 4; 0 if the player doesn't have this star yet.
int32_t starAt(Role& role, size_t place) {
    const ItemRecord* star = role.get<Bag>().worn(partOfStar[place]);
    return star ? star->cid : 0;
}

// Gives the player a star, which replaces the previous level of the same star.
void wear(Role& role, int32_t star) {
    role.get<Bag>().grow(star);
    role.send(appearanceChanged, role.record.id, starsChanged, starAt(role, 0), starAt(role, 1), starAt(role, 2),
              starAt(role, 3), starAt(role, 4));
}

// Tells the client that the player's points have changed, and how many of both kinds he has gained. The client shows
// the gain in a text for one of the stars, the first one, and then asks for all points with askStars.
void tellPoints(Role& role, int32_t gainedFirst, int32_t gainedSecond) {
    constexpr int32_t unused = 0, firstStar = 0;
    role.send(valuesChanged, role.record.id, pointsChanged, gainedFirst, unused, firstStar, gainedSecond);
}
// Gives the player points for each of his stars. There are two kinds of points.
void gain(Role& role, int32_t first, int32_t second) {
    StarPoints& points = role.get<Stars>().points;
    for (int32_t& count : points.first) count += first;
    for (int32_t& count : points.second) count += second;
    tellPoints(role, first, second);
}

const OnCommand info(askStars, [](Role& role) { return role.get<Stars>().points; });

// Raises a star by one level, for points of both kinds. The client names the item `star` and its place among the five
// stars.
const OnCommand rise(raiseOwnStar, [](Role& role, int32_t star, int32_t place) {
    auto index = static_cast<size_t>(place);
    bool isOwned = place >= 0 && index < std::size(partOfStar) && starAt(role, index) == star;
    if (!isOwned) throw Refused{Texts::conditionsNotMet};
    const Value& row = table("shenlu")[star];
    StarPoints& points = role.get<Stars>().points;
    int32_t next = row.i("next_id"), neededLevel = row.i("lvl");
    int32_t firstPrice = row.i("point"), secondPrice = row.i("point2");
    if (!next || role.record.lvl < neededLevel) throw Refused{Texts::conditionsNotMet};
    if (points.first[index] < firstPrice || points.second[index] < secondPrice) throw Refused{Texts::conditionsNotMet};
    points.first[index] -= firstPrice;
    points.second[index] -= secondPrice;
    wear(role, next);
    tellPoints(role, 0, 0);
});

// The goals with these numbers each give the player the first level of one star.
const OnGoal firstStars[] = {{10011, wear}, {10012, wear}, {10016, wear}, {10017, wear}, {10020, wear}};

// Talents increase the attributes of the stars by a percentage, which depends on the class.
const OnProperty brighter([](Role& role) {
    const Value& talents = table("new_talent")[role.get<Talents>().level]["shenlu"];
    Value sum;
    for (size_t i = 0; i < std::size(partOfStar); ++i) {
        int32_t star = starAt(role, i);
        double share = talents[static_cast<int>(i)][role.record.faction - 1].d() / 100;
        if (!star || share <= 0) continue;
        MoreUtil::addPro(sum, MoreUtil::times(table("item")[star]["property"], share));
    }
    return sum;
});

const OnDeed fights([](Role& role, Deed deed, int32_t monster, int32_t) {
    const Value& row = table("robot")[monster];
    bool isBoss = deed == Deed::Killed && row.i("boss");
    if (isBoss) gain(role, row.i("lvl"), row.i("lvl") / 2);
});
// The number of essences that the player needs until he has the points for the highest level of all five stars. A star
// that he doesn't have yet is represented by its part of the equipment, which has a row in the table, too.
int64_t usefulEssences(Role& role, const Value& effect) {
    const StarPoints& points = role.get<Stars>().points;
    Growth::Five stars;
    for (size_t i = 0; i < stars.size(); ++i) {
        int32_t star = starAt(role, i);
        stars[i] = star ? star : partOfStar[i];
    }
    return Growth::portionsForStars(stars, points.first, points.second, effect.i("value"));
}
const OnUse essence("xingchen", usefulEssences, [](Role& role, const Value& effect, int32_t count) {
    gain(role, effect.i("value") * count, effect.i("value") * count / 2);
});

}  // namespace stars
