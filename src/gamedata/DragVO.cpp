/*
 * Fills items and skills from the tables of the game's data, and turns the state of a single item
 * into text and back. The constructors run from base to derived, and each adds the columns that
 * its own type needs. What differs between items of the same kind, such as `reglvl` and
 * `chongzhu`, isn't in the tables; fromString() can restore it.
 */
#include "gamedata/DragVO.h"

#include "base/number.h"
#include "base/text.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/Strength.h"

namespace {

// Adds the attribute `rate` to the list `property`, at the index `place` (see Strength::Place). The table "item" has a
// few attributes in columns of their own.
void addRate(Value& property, int place, const Value& rate) {
    if (!rate.truthy()) return;
    std::vector<Value> attributes(property.items().begin(), property.items().end());
    // Indices that the list doesn't have yet are filled with null: a list of 3 and the place 5
    // give 6 entries. The list never gets shorter.
    attributes.resize(std::max<size_t>(attributes.size(), place + 1));
    attributes[place] = rate;
    property = std::move(attributes);
}

}  // namespace

DragVO::DragVO(int32_t cid, int32_t id) : id(id), cid(cid) {}

PropsVO::PropsVO(int32_t cid, int32_t id) : DragVO(cid, id) {
    const Value& row = table("item")[cid];
    if (row.isNull()) return;
    name = row.s("name");
    des = row.s("des");
    icon = AnCategory::getjid(cid);
    uselvl = row.i("lvl");
    color = row.i("color");
    type = row.i("type");
    part = row.i("part");
    suit = row.i("suit");
    sex = row.i("sex");
    job = row.i("job");
    price = row["price"][0].i();
    batch = row.i("batch");
    lastTime = row.i("last_time");
    item_copper = row.i("item_copper");
    juanxian = row.i("sell_exp");
    jump_name = row["jump_name"];
    jump_list = row["jump_path"];
    huishou = row["hs_item"];
    huishouNum = row["hs_num"];
    // This column is in seconds and is multiplied before the cast to keep fractions: 1.5 gives
    // 1500. The one in the table "skill" is taken over unchanged.
    cool = static_cast<int32_t>(table("prop")[cid]["limit"].d("cool") * 1000);
}

ForgedVO::ForgedVO(int32_t cid, int32_t id) : PropsVO(cid, id) {
    const Value& row = table("item")[cid];
    property = row["property"];
    addRate(property, Strength::MoreLife, row["blood_rate"]);
    addRate(property, Strength::MoreForce, row["neigong_rate"]);
    // fromString() later replaces `regnum`, but `regmaxnum` keeps this value.
    regnum = regmaxnum = row.i("level_num");
    maxzhul = row.i("zhul_num");
    equip_lvl = row.i("equip_lvl");
    jielvl = std::max(equip_lvl, 1);
}

std::string ForgedVO::toString() const {
    std::string text;
    auto add = [&](auto... numbers) { ((text += std::to_string(numbers) + ","), ...); };
    // The seventh number is the count of the pairs that follow. Of `never` the text only tells
    // whether it is set, so fromString() restores it as 0 or 1.
    add(int{bind}, regnum, reglvl, jianding, naijiu, never > 0, chongzhu.size());
    for (const Washed& washed : chongzhu) add(washed.part, washed.value);
    text.pop_back();
    return text;
}

// The text contains numbers separated by ",", in the order in which toString() writes them. The last ones are pairs:
// the number and the value of each additional attribute.
void ForgedVO::fromString(std::string_view state) {
    auto parts = split(state, ',');
    auto number = [&](size_t i) { return i < parts.size() ? toInt(toNumber(parts[i])) : 0; };
    bind = number(0);
    regnum = number(1);
    reglvl = number(2);
    jianding = number(3);
    naijiu = number(4);
    never = number(5);
    chongzhu.clear();
    constexpr size_t firstWashed = 7;
    auto washedCount = static_cast<size_t>(std::max(number(6), 0));
    // Stops at the end of the text even if the count is too large. "1,3,2,0,50,0,1,7,120" has one
    // pair, so `end` is min(9, 7 + 2) and the pair is 7 and 120.
    size_t end = std::min(parts.size(), firstWashed + 2 * washedCount);
    for (size_t i = firstWashed; i < end; i += 2)
        if (!parts[i].empty()) chongzhu.push_back({number(i), number(i + 1)});
}

SkillVO::SkillVO(int32_t id) : DragVO(id, id) {
    const Value& row = table("skill")[cid];
    if (row.isNull()) return;
    const Value& limit = row["limit"];
    icon = std::to_string(cid);
    name = row.s("name");
    huode = row.s("desc");
    use_lvl = row.i("realm_level");
    type = row.i("type");
    attacktype = row.i("attacktype");
    cool = limit.i("cool");
    needmp = limit.i("magic");
    attackDis = limit.i("distance");
    range = limit.i("range");
    num = limit.i("object");
    bufid = row["effect"];
    bufidState = row["effect_child"];
}

// Level 1 is at index 0. The constructor leaves `lvl` at 0, so it has to be set first.
int32_t SkillVO::maxexp() const { return table("skill_prop")[cid][lvl - 1].i("exp"); }

std::string SkillVO::desc() const {
    return table("skill_prop")[cid][lvl - 1].s("desc", table("skill")[cid].s("remark"));
}
