#include "features/tooltips/suits.h"

#include "features/tooltips/TipRows.h"
#include "features/tooltips/WornPlace.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/hooks.h"
#include "screens/widgets/attributes.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"

// Reads the skills that a set brings from its row in the table. `levels` is the name of the column with their levels.
// Some rows have a list of skills, and others a single one.
std::vector<Suit::Skill> skillsOf(const Value& row, const char* levels) {
    std::vector<Suit::Skill> skills;
    const Value& ids = row["skill_id"];
    bool isList = ids.size() > 0;
    int32_t singleSkill = isList ? 0 : row.i("skill_id");
    if (singleSkill) {
        int32_t level = row[levels].size() ? row[levels][0].i() : row.i(levels, 1);
        skills.push_back({singleSkill, level});
    }
    for (size_t i = 0; i < ids.size(); ++i) {
        int32_t skill = ids.items()[i].i();
        if (skill) skills.push_back({skill, row[levels][static_cast<int64_t>(i)].i()});
    }
    return skills;
}

std::string missingLevels(int32_t needed, int32_t have) {
    constexpr int32_t levelsAreMissing = 1051;
    return colored(Color::RED_S, language(levelsAreMissing, needed, have, needed));
}

static Html nameOf(const ItemSuits::Member& member) {
    return colored(member.worn ? Color::GREEN_S : Color::GRAY_S, member.name);
}

void addSuit(TipRows& rows, const Suit& suit, int32_t job) {
    if (!suit.missing.empty()) rows.addText(Html::of(suit.missing));
    for (const ItemSuits::Member& member : suit.members) rows.addText(nameOf(member));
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

std::optional<Suit> suitOfItem(const EquipVO& item) {
    auto owner = item.userData.lock();
    const UsData& player = owner ? *owner : myself();
    return suitOf(item.suit, player, item.sex ? item.sex : player.gender, ItemUtil::setOf(item));
}

// Pieces of the divine outfit can be awakened (启灵). Their wearer gets a bonus for the sum of their levels, which
// grows in steps. Returns the highest step that the item's owner has reached. If he hasn't reached any, it is the first
// one.
std::optional<Suit> awakenedSuit(const EquipVO& item) {
    int32_t highestLevel = table("item")[item.cid].i("qilinglvl_max");
    if (!EqConst::isShenZhuang(item.part) || !highestLevel) return {};
    auto owner = item.userData.lock();
    auto levels = levelsOf(LevelSuits::Awakened, owner ? *owner : myself());
    std::optional<Suit> suit;
    for (const LevelSuits::Step& step : LevelSuits::steps(LevelSuits::Awakened)) {
        int32_t have = LevelSuits::counted(LevelSuits::Awakened, step, levels);
        bool isOver = have >= step.needed;
        if (suit && !isOver) continue;
        suit = {step.name, {}, step.property, skillsOf(*step.row, "skill_level"), isOver};
        suit->missing = isOver ? "" : missingLevels(step.needed, have);
        suit->effect = step.row->s("ngeffect_name");
        suit->needed = step.needed;
    }
    return suit;
}

namespace {

// For scripts: a set as a record, with the attributes for a class. `name` and `levels` are the names of the fields with
// the name of the set and the levels of its skills.
Value recordOf(const Value& row, const char* name, const char* levels, int32_t job, bool isOver,
               const std::string& description) {
    return Value::object({{"desc", description},
                          {"pro", getproperArrByFac(row["property"], job)},
                          {"over", isOver},
                          {"skill", row["skill_id"]},
                          {"lvl", row[levels]},
                          {"name", row.s(name)}});
}
// A script can show tips for the equipment of any player. It sets here what this player wears and his gender, before it
// calls setOf().
struct ShownPlayer : Owner {
    std::optional<ItemSuits::AsTold> worn;  // empty if the script hasn't set it
    int32_t sex = 0;                        // 0 for the gender of the player himself
    bool isOther = false;                   // for awakened sets: the levels of the player viewed last count
};
// For scripts: returns the set to which an item belongs, as a record that says which of its pieces are worn. Empty if
// the item belongs to no set. The worn pieces are searched in `worn`, or if the script passes none, in the equipment
// that it has set in ShownPlayer, or if that isn't set either, in the equipment of the item's owner.
std::optional<Value> setOf(Hooks::Item item, int32_t job, bool, std::optional<ItemSuits::AsTold> worn) {
    auto* equip = dynamic_cast<const EquipVO*>(item.get());
    auto suit = equip ? suitOfItem(*equip) : std::nullopt;  // with the equipment of the item's owner
    if (!suit) return {};
    const ShownPlayer& shown = session<ShownPlayer>();
    if (!worn || worn->empty()) worn = shown.worn;
    if (worn) {
        int32_t sexOfWearer = shown.sex ? shown.sex : myself().gender;
        int32_t sex = equip->sex ? equip->sex : sexOfWearer;
        suit->members = ItemSuits::members(equip->suit, sex, *worn);
        suit->over = ItemSuits::isOver(equip->suit, suit->members);
    }
    std::string members;
    for (const ItemSuits::Member& member : suit->members) members += nameOf(member).markup + "\n";
    return recordOf(ItemSuits::row(equip->suit), "taozhuangname", "skill_lvl", job, suit->over, members);
}
// The sum of the levels to which these pieces themselves are awakened.
int32_t QiLingLevel(ItemSuits::AsTold worn) {
    int32_t level = 0;
    for (const auto& piece : worn)
        if (piece && EqConst::isShenZhuang(piece->part)) level += piece->qlvl;
    return level;
}
// The sum of the levels to which the parts of the body are awakened on which these pieces are worn. They are the parts
// of the player himself, or of the player viewed last if a script has set that in ShownPlayer.
int32_t getCurrQiLvl(std::optional<ItemSuits::AsTold> worn) {
    const auto& other = session<LastViewed>().player;
    bool isOther = session<ShownPlayer>().isOther && other;
    const UsData& wearer = isOther ? *other : static_cast<const UsData&>(myself());
    int32_t level = 0;
    for (const auto& piece : worn.value_or(ItemSuits::AsTold()))
        if (piece && EqConst::isShenZhuang(piece->part)) level += awakenedTo(*piece, wearer);
    return level;
}
// The record of an awakened set; empty if there is none with this id. The id is also the sum of levels that it needs.
std::optional<Value> awakenedSet(int32_t id, int32_t have, int32_t job) {
    const Value& row = table("qiling")["taozhuang"][id];
    if (row.isNull()) return {};
    Value set = recordOf(row, "name", "skill_level", job, have >= id, have < id ? missingLevels(id, have) : "");
    set.set("effe", row["ngeffect_name"]);
    set.set("tzid", id);
    return set;
}
const OfferAs setTexts[] = {
    {"TooTipsUtil.getVosuitInfo", setOf, 0, false, nullptr},
    {"TooTipsUtil.tipsEqArr", Told{[]() -> std::optional<ItemSuits::Worn> { return session<ShownPlayer>().worn; }}},
    {"TooTipsUtil.tipsEqArr=", [](std::optional<ItemSuits::AsTold> worn) { session<ShownPlayer>().worn = worn; }},
    {"TooTipsUtil.showSex", Told{[] { return session<ShownPlayer>().sex; }}},
    {"TooTipsUtil.showSex=", [](int32_t sex) { session<ShownPlayer>().sex = sex; }},
    {"TooTipsUtil.getSuitName", [](int32_t id) { return ItemSuits::row(id).s("taozhuangname", "??"); }},
    {"TooTipsUtil.QiLingLevel", QiLingLevel},
    {"TooTipsUtil.IsQiLingTz", [](int32_t id, ItemSuits::AsTold worn) { return QiLingLevel(worn) >= id; }},
    {"TooTipsUtil.HuoquQiLingTaoZhuan",
     [](int32_t id, ItemSuits::AsTold worn, int32_t job) { return awakenedSet(id, QiLingLevel(worn), job); }, 0},
    {"ScriptViewUtil.getCurrQiLvl", getCurrQiLvl, nullptr},
    {"ScriptViewUtil.QiLingLevel", getCurrQiLvl, nullptr},
    {"ScriptViewUtil.IsQiLingTz",
     [](int32_t id, std::optional<ItemSuits::AsTold> worn) { return getCurrQiLvl(worn) >= id; }, nullptr},
    {"ScriptViewUtil.qilingTaoZhuan",
     [](int32_t id, std::optional<ItemSuits::AsTold> worn, int32_t job, bool isOther) {
         session<ShownPlayer>().isOther = isOther;
         return awakenedSet(id, getCurrQiLvl(worn), job);
     },
     nullptr, 0, false},
};

}  // namespace
