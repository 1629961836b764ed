#include "screens/widgets/attributes.h"

#include "base/lists.h"
#include "base/number.h"
#include "base/text.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Strength.h"
#include "gamedata/UserData.h"

namespace {

std::string pairText(int least, int most, bool ranges) {
    if (ranges) return std::to_string(least) + " - " + std::to_string(most);
    return std::to_string(least ? least : most);
}

}  // namespace

std::string shortPercent(double hundredths) { return numberText(hundredths / 100) + "%"; }

std::string percent(double hundredths) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f%%", hundredths / 100);
    return text;
}

Value getproperArrByFac(const Value& vector, int job) { return MoreUtil::forJob(vector, job ? job : myself().faction); }

std::vector<Attribute> getNeedProArr(const Value& vector, int job, bool ranges, bool filter, double factor) {
    std::vector<Attribute> all;
    auto at = [&](int place) {
        const Value& entry = vector[place];
        return (entry.kind() == Value::List ? entry[(job ? job : myself().faction) - 1] : entry).d();
    };
    auto whole = [&](int place) { return toInt(at(place) * factor); };
    for (int place : {Strength::Life, Strength::Mana})
        if (at(place) != 0) all.push_back({place, numberText(at(place))});
    for (int place = Strength::Attack; place < Strength::Hit; place += 2) {
        bool isWanted = !filter || !job || place >= Strength::Defence || place == job * 2;
        int least = whole(place), most = whole(place + 1);
        if (isWanted && (least || most)) all.push_back({place, pairText(least, most, ranges)});
    }
    for (int place = Strength::Hit; place < Strength::count; ++place)
        if (at(place) != 0)
            all.push_back(
                {place, Strength::isShare(place) ? percent(at(place) * factor) : std::to_string(whole(place))});
    return all;
}

std::string attributeName(int part) {
    std::string all = language(101248);
    auto names = split(all, ',');
    return part >= 0 && part < static_cast<int>(names.size()) ? std::string(names[part]) : "";
}

std::string getProNameValue(int part, const std::vector<Attribute>& all) {
    return fieldOf(all, part, &Attribute::part, &Attribute::value,
                   Strength::isShare(part) && part != Strength::MoreDamage ? "0%" : "0");
}

std::vector<Attribute> withThoseOf(std::vector<Attribute> all, const std::vector<Attribute>& other) {
    for (const Attribute& one : other)
        if (!findIn(all, one.part, &Attribute::part)) all.push_back({one.part, getProNameValue(one.part, {})});
    std::ranges::stable_sort(all, {}, &Attribute::part);
    return all;
}
