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
    auto numberAt = [&](int part) {
        const Value& entry = vector[part];
        return (entry.kind() == Value::List ? entry[(job ? job : myself().faction) - 1] : entry).d();
    };
    auto multiplied = [&](int part) { return toInt(numberAt(part) * factor); };
    for (int part : {Strength::Life, Strength::Mana})
        if (numberAt(part) != 0) all.push_back({part, numberText(numberAt(part))});
    for (int part = Strength::Attack; part < Strength::Hit; part += 2) {
        bool isAttack = part < Strength::Defence, isOfClass = part == job * 2;
        bool isWanted = !filter || !job || !isAttack || isOfClass;
        int least = multiplied(part), most = multiplied(part + 1);
        if (isWanted && (least || most)) all.push_back({part, pairText(least, most, ranges)});
    }
    for (int part = Strength::Hit; part < Strength::count; ++part) {
        if (numberAt(part) == 0) continue;
        bool isShare = Strength::isShare(part);
        all.push_back({part, isShare ? percent(numberAt(part) * factor) : std::to_string(multiplied(part))});
    }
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
    for (const Attribute& attribute : other)
        if (!findIn(all, attribute.part, &Attribute::part))
            all.push_back({attribute.part, getProNameValue(attribute.part, {})});
    std::ranges::stable_sort(all, {}, &Attribute::part);
    return all;
}
