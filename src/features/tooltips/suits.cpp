#include "features/tooltips/suits.h"

#include "features/tooltips/WornPlace.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/UserData.h"

namespace {

// Ordinary members are themselves. Of the others a better one of the same kind counts as well.
bool isSuit(const EquipVO& member, const EquipVO& worn) {
    bool isAsGood = worn.jielvl >= member.jielvl;
    if (member.type == 102 || EqConst::islunhui(member.part))
        return isAsGood && (worn.type == member.type || EqConst::islunhui(worn.part));
    if (member.type == 101) return isAsGood && worn.type == member.type;
    return EqConst::isShenZhuang(member.part) ? isAsGood : worn.cid == member.cid;
}

}  // namespace

std::vector<Suit::Skill> skillsOf(const Value& row, const char* levels) {
    std::vector<Suit::Skill> skills;
    for (size_t i = 0; i < row["skill_id"].size(); ++i)
        if (int32_t skill = row["skill_id"].items()[i].i())
            skills.push_back({skill, row[levels][static_cast<int64_t>(i)].i()});
    return skills;
}

std::optional<Suit> getVosuitInfo(const EquipVO& item) {
    const Value& row = table("suit")[item.suit][0];
    if (!item.suit || row.isNull()) return {};
    auto owner = item.userData.lock();
    const UsData& player = owner ? *owner : myself();
    int32_t sex = item.sex ? item.sex : player.gender;
    Suit suit{row.s("taozhuangname"), {}, row["property"], skillsOf(row, "skill_lvl")};
    int32_t count = 0;
    for (const Value& cid : row["name"].items()) {
        EquipVO member(cid.s());
        if (member.name.empty() || (member.sex && member.sex != sex)) continue;
        auto place = static_cast<size_t>(member.part - 1);
        const EquipVO* worn = place < player.eqvoarr.size() ? player.eqvoarr[place].get() : nullptr;
        bool isThere = worn && isSuit(member, *worn);
        count += isThere;
        suit.members.push_back({member.name, isThere});
    }
    suit.over = count >= row.i("num");
    return suit;
}

std::optional<Suit> qilingTaoZhuan(const EquipVO& item) {
    if (!EqConst::isShenZhuang(item.part) || !table("item")[item.cid].i("qilinglvl_max")) return {};
    auto owner = item.userData.lock();
    auto levels = levelsOf(LevelSuits::Awakened, owner ? *owner : myself());
    std::optional<Suit> suit;
    int32_t place = 0;
    for (const LevelSuits::Step& step : LevelSuits::steps(LevelSuits::Awakened)) {
        bool isOver = LevelSuits::counted(LevelSuits::Awakened, step, levels) >= step.needed;
        ++place;
        if (suit && !isOver) continue;
        suit = {step.name, {}, step.property, skillsOf(*step.row, "skill_level"), isOver, step.row->s("ngeffect_name"),
                place};
    }
    return suit;
}
