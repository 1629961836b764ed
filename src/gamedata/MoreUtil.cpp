/*
 * Creates the objects for slots from ids, completes the data of figures in the scene, and
 * calculates with lists of attributes and rewards. The two times() functions do the scaling: the
 * one for lists calls itself for each entry until it reaches plain numbers, which the other one
 * multiplies and rounds down. getAwardNums() combines them with the rate that Period finds for
 * today. Most of the functions work only on their arguments and the tables, but robot() also looks
 * at the scene of the player.
 */
#include "gamedata/MoreUtil.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Period.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"

namespace {

constexpr int32_t currenciesAndPoints = 100;  // ids below stand for money and points

std::shared_ptr<DragVO> currency(int32_t code) {
    constexpr int32_t guildPoints = 8;
    auto vo = std::make_shared<PropsVO>(code);
    if (code == guildPoints) {  // they have neither an icon nor a tooltip
        vo->icon = "";
        return vo;
    }
    vo->icon = std::to_string(code);
    vo->tipstr = languageList(10170, code);
    return vo;
}

}  // namespace

std::shared_ptr<DragVO> MoreUtil::getVobycid(int32_t cid) {
    // Ids of currencies must be sorted out before getItemtype() is asked, which is meant for
    // items.
    if (cid < currenciesAndPoints) return currency(cid);
    switch (ItemConst::getItemtype(cid)) {
        case ItemConst::EQUIP:
        case ItemConst::MOUNTS: return std::make_shared<EquipVO>(cid);
        case ItemConst::PROPS: return std::make_shared<PropsVO>(cid);
        case ItemConst::GEM: return std::make_shared<GemVO>(cid);
        case ItemConst::SKILL: return std::make_shared<SkillVO>(cid);
        default: return nullptr;
    }
}

std::string MoreUtil::jobName(int32_t faction) {
    constexpr int32_t names[] = {10110, 10072, 10073, 10074};  // texts
    bool isClass = faction > 0 && faction < 4;
    // A number outside 1 to 3 gets the text for all classes, which also keeps the index inside the
    // array.
    return language(names[isClass ? faction : 0]);
}

// Fills in the data of a monster, an NPC or a pet from its row in the table "robot".
void MoreUtil::robot(AnData& data, bool isLife) {
    const Value& row = table("robot")[data.cid];
    if (row.isNull()) return;
    constexpr double usualLife = 100;
    // A name that is already set wins over the one in the table, whereas level, kind and boss are
    // overwritten.
    if (data.nickname.empty()) data.nickname = row.s("name");
    data.lvl = row.i("lvl");
    data.npcKind = row.s("kind");
    data.boss = row.i("boss");
    // On this map the present life counts as the full life, so `hp` must be set before the call.
    // Elsewhere the table only fills in a maximum that isn't known yet.
    if (isLife && myself().sceneId == MAP_JIANGSHI) data.maxhp = data.hp;
    else if (isLife && data.maxhp <= 0) data.maxhp = static_cast<int64_t>(row["property"][0].d(usualLife));
    if (int32_t clothes = row.i("yifu_id")) {  // it looks like a player, with clothes, a weapon and wings
        bool isFemale = data.gender == 2;
        int32_t wings = data.winId ? data.winId : row.i("chibang_id");
        // The female version of clothes has the next id, so 500 becomes 501. Wings that the data
        // already has take precedence over those in the row.
        data.personCidArr = {isFemale ? clothes + 1 : clothes, row.i("wuqi_id"), wings};
    }
    // The size in the scene is that of the row whose model it uses, if there is one with a size.
    const Value& model = table("robot")[row.s("jid")];
    const Value& shape = model.i("select_w") ? model : row;
    data.select_w = shape.i("select_w");
    data.select_h = shape.i("select_h");
}

Value MoreUtil::forJob(const Value& property, int32_t job) {
    std::vector<Value> attributes;
    for (const Value& entry : property.items()) {
        bool differsByClass = entry.kind() == Value::List;
        // Classes count from 1, and so `job` must be at least 1. For class 2 the list [10, [5, 6,
        // 7]] becomes [10, 6].
        attributes.push_back(differsByClass ? entry[job - 1] : entry);
    }
    return attributes;
}

int64_t MoreUtil::times(double amount, double factor) {
    constexpr double tiny = 1e-6;  // otherwise 62.9999999 would become 62 instead of 63
    return static_cast<int64_t>(amount * factor + tiny);
}
Value MoreUtil::times(const Value& property, double factor) {
    // Nested lists keep their shape: [10, [5, 6]] times 1.5 is [15, [7, 9]].
    if (property.kind() != Value::List) return times(property.d(), factor);
    std::vector<Value> products;
    for (const Value& entry : property.items()) products.push_back(times(entry, factor));
    return products;
}

void MoreUtil::addPro(Value& base, const Value& more) {
    std::vector<Value> sum(base.items().begin(), base.items().end());
    // The sum is as long as the longer list, with 0 for what `base` lacks: [1, 2] and [3, 0, 5]
    // give [4, 2, 5].
    sum.resize(std::max(sum.size(), more.size()), 0);
    for (size_t i = 0; i < more.size(); ++i)
        if (double number = more.items()[i].d()) sum[i] = sum[i].d() + number;
    base = std::move(sum);
}

int MoreUtil::rankOf(const Value& spans, int32_t place) {
    // Both ends of a span belong to it, and the first match wins. With [[1, 1], [2, 10]] the place
    // 10 gives 1, and 11 gives -1.
    for (int i = 0; i < static_cast<int>(spans.size()); ++i)
        if (spans[i][0].i() <= place && place <= spans[i][1].i()) return i;
    return -1;
}

Value MoreUtil::getAwardNums(const Value& counts, const Value& rates, const Value& days) {
    // Each number is rounded down by itself: a rate of 1.5 turns [2, 3] into [3, 4].
    return times(counts, Period::rate(rates, days, DateUtil::Mydays()));
}
