/*
 * Fills the view of one infused stone and keeps a copy of the entries shown, so that a preview can
 * differ from the stone's own entries. Both setters end in setObjData, which redraws everything
 * and clears the selection.
 */
#include "features/character/infusion/CiTiaoTips.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/ZhuLingData.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "zhuling_ctUI.h"

namespace {

struct CiTiaoItem : zhuling_ctUI {
    void dataSource(const Washed& entry) { entryLabel.text(ZhuLingData::textOf(entry, "#00ff00")); }
};

const Registered<CiTiaoTips> ciTiaoTips;
const OfferRow<CiTiaoItem, Washed> entryRow;

}  // namespace

CiTiaoTips::CiTiaoTips() {
    stoneBox.showTips = false;
    setListClick(false);
}

// The captions are updated only here, so showLabType has to be set before. The first entry is
// selected last, because setObjData resets the selection to -1.
void CiTiaoTips::setData(const Item& stone) {
    setObjData(stone, stone ? session<ZhuLingData>().of(stone->id) : std::vector<Washed>());
    showIf(stone && showLabType == Source, sourceImage);
    showIf(stone && showLabType == Target, targetImage);
    if (entryList.selectEnable && !entries_.empty()) select(0);
}

void CiTiaoTips::setListClick(bool on) {
    entryList.selectEnable = on;
    if (!on) select(-1);
}

void CiTiaoTips::setObjData(const Item& stone, const std::vector<Washed>& entries) {
    stone_ = stone;
    entries_ = entries;
    stoneBox.data(stone);
    showIf(!stone, plusImage);
    nameLabel.text(stone ? stone->name : "");
    nameLabel.color(ColorUtil::getStrByColor(stone ? stone->color : 0));
    // An index left from the previous stone could point past the new entries.
    entryList.selectedIndex(-1);
    entryList.array<CiTiaoItem>(entries_);
}

// For scripts.
static const Offer<&CiTiaoTips::setObjData, &CiTiaoTips::setListClick, &CiTiaoTips::setItemClick,
                   &CiTiaoTips::getCiTiaoIndex>
    stoneMembers;
// Setting `tag` loads the stone's own entries, and no value empties the slot. Setting `ProArr`
// keeps the stone and replaces only the entries.
static const OfferProperty stoneProperties[] = {
    {"tag", &CiTiaoTips::stone,
     [](CiTiaoTips& slot, std::optional<CiTiaoTips::Item> stone) { slot.setData(stone.value_or(nullptr)); }},
    {"showLabType", &CiTiaoTips::showLabType},
    {"ProArr", &CiTiaoTips::entries,
     [](CiTiaoTips& slot, std::vector<Washed> entries) { slot.setObjData(slot.stone(), entries); }},
};
