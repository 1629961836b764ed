/*
 * Decides which worn pieces can be refined, whether the player holds the material for the next
 * level, and what a level gives. The level rows come from one table, looked up by the cid of a
 * piece. The page, the red dot and the scripts share these rules, so they agree on what can be
 * refined.
 */
#include "features/forge/crafting/DaZaoDatas.h"

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/rowIds.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"

const Value& DaZaoDatas::getjosn() { return table("dazao"); }

std::vector<DaZaoDatas::Equip> DaZaoDatas::getListItem() {
    std::vector<Equip> refinable;
    for (const auto& item : session<ItemDataManager>().EQarr()) {
        auto equip = asEquip(item);
        if (equip && levelsOf(*equip).size()) refinable.push_back(equip);
    }
    return refinable;
}

bool DaZaoDatas::canRefine(const EquipVO& equip) {
    // Rows count from 0, so the present level is the index of the next one: a piece at level 2
    // needs the material in row 2, that of level 3. At the highest level the row is null.
    const Value& nextLevel = levelsOf(equip)[equip.reglvl];
    return !nextLevel.isNull() && isBools(nextLevel.i("sub_item"), nextLevel.i("sub_num"));
}

bool DaZaoDatas::isBools(int32_t material, int32_t amount) {
    return session<ItemDataManager>().getItemDaZaoCid(material) >= amount;
}

int DaZaoDatas::getSeleInde() {
    auto pieces = getListItem();
    auto first = std::ranges::find_if(pieces, [](const Equip& equip) { return canRefine(*equip); });
    // 0 also stands for no match, so it doesn't prove that a piece can be refined.
    return first == pieces.end() ? 0 : static_cast<int>(first - pieces.begin());
}

double DaZaoDatas::getDaZaoNum(int32_t cid, int32_t level) {
    // Level 0 has no row. Level 2 reads row 1, where a rate of 25 gives 0.25.
    return level > 0 ? getjosn()[cid][level - 1].d("shuxing_rate") / 100 : 0;
}

namespace {

const RedDot craftingWaits("zb_zhuzao", 3, [] {
    return any(DaZaoDatas::getListItem(), [](const auto& equip) { return DaZaoDatas::canRefine(*equip); });
});

// For scripts.
const Offer<&DaZaoDatas::getjosn, &DaZaoDatas::getListItem, &DaZaoDatas::isBools, &DaZaoDatas::getSeleInde,
            &DaZaoDatas::getDaZaoNum>
    craftingRules;
const OfferAs moreCraftingRules[] = {
    {"DaZaoDatas.isCanDaZaoBoo", [](int32_t cid) { return DaZaoDatas::getjosn()[cid].size() > 0; }},
    {"DaZaoDatas.dataId", Told{[] { return rowIds(DaZaoDatas::getjosn()); }}},
    {"DaZaoDatas.singleBool", [](DaZaoDatas::Equip equip) { return equip && DaZaoDatas::canRefine(*equip); }},
    {"DaZaoDatas.isdazaoBoo", [] { return RedDot::isOn("zb_zhuzao", 3); }},
    {"DaZaoDatas.getTipsrr",
     [](int32_t cid) {
         constexpr int32_t levelText = 215479, gainText = 215480;
         Value lines = Value::list();
         for (const Value& row : DaZaoDatas::getjosn()[cid].items()) {
             // The line isn't pushed yet, so the first row gets level 1.
             std::string level = language(levelText, lines.size() + 1);
             lines.push(Value::object({{"name", level}, {"value", language(gainText, row.s("shuxing_rate"))}}));
         }
         return lines;
     }},
};

}  // namespace
