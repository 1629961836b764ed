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

// The number in an entry of a table's list of attributes. If the entry is a list with a number for each class of
// players, `job` selects one; 0 stands for the player's own class.
double numberFor(int job, const Value& entry) {
    if (entry.kind() != Value::List) return entry.d();
    int32_t classNumber = job ? job : myself().faction;
    return entry[classNumber - 1].d();
}

}  // namespace

std::string shortPercent(double hundredths) { return numberText(hundredths / 100) + "%"; }

std::string percent(double hundredths) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f%%", hundredths / 100);
    return text;
}

Value getproperArrByFac(const Value& vector, int job) { return MoreUtil::forJob(vector, job ? job : myself().faction); }

// Writes the attributes in a table's list as texts, without those that are 0. The list begins with life and mana. Then
// come pairs with a least and a greatest value: the attack of each class and the defences. The rest are single numbers.
// With `filter` the attacks of other classes than `job` are left out. With `ranges` both numbers of a pair are written.
std::vector<Attribute> getNeedProArr(const Value& vector, int job, bool ranges, bool filter, double factor) {
    std::vector<Attribute> all;
    auto numberAt = [&](int part) { return numberFor(job, vector[part]); };
    auto multiplied = [&](int part) { return toInt(numberAt(part) * factor); };
    for (int part : {Strength::Life, Strength::Mana})
        if (numberAt(part) != 0) all.push_back({part, numberText(numberAt(part))});
    for (int part = Strength::Attack; part < Strength::Hit; part += 2) {
        bool isAttackOfOtherClass = part < Strength::Defence && part != job * 2;  // class 1 has the pair at 2 and 3
        if (filter && job && isAttackOfOtherClass) continue;
        int least = multiplied(part), most = multiplied(part + 1);
        if (least || most) all.push_back({part, pairText(least, most, ranges)});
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
