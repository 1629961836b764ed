#include "gamedata/ZhanDouLi.h"

#include "base/number.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Strength.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

namespace {

constexpr int32_t trinket = 10;  // a part

// Returns the attribute with the index `place`. If it is a list, it contains a value for each class.
double at(const Value& property, int place, int32_t job) {
    const Value& number = property[place];
    return number.kind() == Value::List ? number[job - 1].d() : number.d();
}

int32_t ofPart(int32_t part) { return ZhanDouLi::getEqVoValue(wornAt(part).get()); }

int32_t ofEnhancement() {
    Value sum;
    for (const EquptPart& part : session<ItemDataManager>().EquptPartArr)
        if (part.reglvl > 0 && part.part != trinket)
            MoreUtil::addPro(sum, ItemUtil::enhancedProperty(part.part, part.reglvl, myself().faction));
    return ZhanDouLi::eqZhanli(sum);
}

// The power of the ordinary equipment that the player wears with all of his classes. Parts that are a source of their
// own don't count.
int32_t ofEquipment() {
    constexpr size_t last = 51;
    int32_t sum = 0;
    for (size_t set = 0; set < session<UserData>().funArr.size(); ++set) {
        const auto& worn = session<ItemDataManager>().getEQarrByIndex(set);
        for (size_t part = 1; part <= std::min(last, worn.size()); ++part)
            if (part != trinket && (part < 12 || part > 19) && part != 25)
                sum += ZhanDouLi::getEqVoValue(dynamic_cast<const EquipVO*>(worn[part - 1].get()));
    }
    return sum;
}

}  // namespace

int32_t ZhanDouLi::equipZhanDouLi(const Value& property, int32_t job) {
    constexpr double lifePerPoint[] = {0, 1, .45, .6};  // by class
    if (!job) job = myself().faction;
    if (job < 1 || job > 3 || property.size() == 0) return 0;
    double defence = 0;
    for (int place = Strength::Defence; place < Strength::Hit; ++place) defence += at(property, place, job);
    int ownAttack = Strength::Attack + 2 * (job - 1);  // the attributes contain the attack for each class
    double attack = at(property, ownAttack, job) + at(property, ownAttack + 1, job);
    return toInt(at(property, Strength::Life, job) / lifePerPoint[job] + 3 * attack + 5 * defence);
}

// Returns the part of the player's combat power that comes from one source, such as his wings.
int32_t ZhanDouLi::getZhanLiBytype(int32_t source) {
    constexpr int32_t stars[] = {15, 17, 18, 16, 12}, wings = 14, medal = 19;  // parts
    const PlayerData& own = myself();
    auto ofRow = [](const Value& row) { return eqZhanli(row["property"]); };
    bool isStar = source >= Stars && source < Enhancement;  // each of the five stars is a source
    if (isStar) return ofPart(stars[source - Stars]);
    switch (source) {
        case Level: return ofRow(table("title")["level"][own.lvl]);
        case Enhancement: return ofEnhancement();
        case Wings: return ofPart(wings);
        case Trinket: return ofPart(trinket);
        case Medal: return ofPart(medal);
        case Rank: return ofRow(table("title_point")["title"][own.chenghao]);
        case Prestige: return ofRow(table("weiwang")["shuxing"][own.weiMingLvl]);
        case Rings: return ofRow(table("tejie_refine")["shuxing"][session<GameStatic>().tejieLvl]);
        case Equipment: return ofEquipment();
        case Rebirth: return ofRow(table("transmigration")["data_base"][own.trangeLvl]);
        default: break;
    }
    auto power = PowerSource::find(source);
    return power ? (*power)() : 0;
}

// Returns the combat power of a list of attributes: their sum, each multiplied by its weight for this class.
int32_t ZhanDouLi::eqZhanli(const Value& property, int32_t job, double factor) {
    if (!job) job = myself().faction;
    const Value& weights = table("down_level")[job]["property"];
    double sum = 0;
    for (int place = 0; place < Strength::count; ++place) {
        bool isAttack = place >= Strength::Attack && place < Strength::Defence;
        int32_t classOfAttack = place / 2;  // the places 2 and 3 are the attack of class 1, 4 and 5 that of class 2
        bool isOfOtherClass = isAttack && classOfAttack != job;
        if (isOfOtherClass) continue;
        bool isRaised = place >= Strength::Attack;
        double number = std::trunc(at(property, place, job) * (isRaised ? factor : 1));
        if (Strength::isShare(place)) number = std::trunc(number / 100) * 100;  // only whole percents count
        if (number) sum = std::trunc(sum + number * weights[place].d());
    }
    return toInt(sum);
}

namespace {

// Returns the power of attributes that a script has formatted for a window. `shown` is a list of {part, value}. A rate
// is a text such as "12%", and the tables contain it in hundredths of a percent. Decimals are ignored.
int32_t getZhanLiByObj(const Value& shown, int32_t job) {
    const Value& weights = table("down_level")[job ? job : myself().faction]["property"];
    double sum = 0;
    for (const Value& attribute : shown.items()) {
        std::string value = attribute.s("value");
        double number = std::trunc(toNumber(value)) * (value.ends_with('%') ? 100 : 1);
        sum = std::trunc(sum + number * weights[attribute.i("part")].d());
    }
    return toInt(sum);
}

const Offer<&ZhanDouLi::equipZhanDouLi, &ZhanDouLi::getZhanLiBytype> power;
const OfferAs powers[] = {
    {"ZhanDouLi.eqZhanli", &ZhanDouLi::eqZhanli, 0, 1},
    {"ZhanDouLi.getZhanLiByObj", getZhanLiByObj},
    {"ZhanDouLi.getEqVoValue",
     [](std::shared_ptr<const DragVO> piece) {
         return ZhanDouLi::getEqVoValue(dynamic_cast<const EquipVO*>(piece.get()));
     }},
};

}  // namespace
