#include "features/tooltips/suits.h"

#include "features/tooltips/TipRows.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UserData.h"
#include "screens/widgets/Color.h"

std::vector<Suit::Skill> skillsOf(const Value& row, const char* levels) {
    std::vector<Suit::Skill> skills;
    if (int32_t single = row["skill_id"].size() ? 0 : row.i("skill_id"))
        skills.push_back({single, row[levels].size() ? row[levels][0].i() : row.i(levels, 1)});
    for (size_t i = 0; i < row["skill_id"].size(); ++i)
        if (int32_t skill = row["skill_id"].items()[i].i())
            skills.push_back({skill, row[levels][static_cast<int64_t>(i)].i()});
    return skills;
}

std::string missingLevels(int32_t needed, int32_t have) {
    return colored(Color::RED_S, language(1051, needed, have, needed));
}

void addSuit(TipRows& rows, const Suit& suit, int32_t job) {
    if (!suit.missing.empty()) rows.addText(Html::of(suit.missing));
    for (const ItemSuits::Member& member : suit.members)
        rows.addText(colored(member.worn ? Color::GREEN_S : Color::GRAY_S, member.name));
    rows.addProperty(suit.property, job, suit.over);
    for (const Suit::Skill& skill : suit.skills) rows.addSkill(skill.id, skill.level);
}

std::optional<Suit> suitOf(int32_t id, const UsData& player, int32_t sex, size_t set) {
    const Value& row = ItemSuits::row(id);
    if (!id || row.isNull()) return {};
    Suit suit{row.s("taozhuangname"), ItemSuits::members(id, sex, wornBy(player, set)), row["property"],
              skillsOf(row, "skill_lvl")};
    suit.over = ItemSuits::isOver(id, suit.members);
    return suit;
}

std::optional<Suit> getVosuitInfo(const EquipVO& item) {
    auto owner = item.userData.lock();
    const UsData& player = owner ? *owner : myself();
    return suitOf(item.suit, player, item.sex ? item.sex : player.gender, ItemUtil::setOf(item));
}

std::optional<Suit> qilingTaoZhuan(const EquipVO& item) {
    if (!EqConst::isShenZhuang(item.part) || !table("item")[item.cid].i("qilinglvl_max")) return {};
    auto owner = item.userData.lock();
    auto levels = levelsOf(LevelSuits::Awakened, owner ? *owner : myself());
    std::optional<Suit> suit;
    int32_t place = 0;
    for (const LevelSuits::Step& step : LevelSuits::steps(LevelSuits::Awakened)) {
        int32_t have = LevelSuits::counted(LevelSuits::Awakened, step, levels);
        bool isOver = have >= step.needed;
        ++place;
        if (suit && !isOver) continue;
        suit = {step.name, {}, step.property, skillsOf(*step.row, "skill_level"), isOver};
        suit->missing = isOver ? "" : missingLevels(step.needed, have);
        suit->effect = step.row->s("ngeffect_name"), suit->place = place;
    }
    return suit;
}
