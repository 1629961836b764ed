/*
 * Lists the infused stones in the bag under five tabs, one for all of them and four for one
 * quality each, and hands the stone of the selected row to the handler that the owner of the list
 * has set. The tick on a stone is kept in the item itself, in `conform`: tick() writes it, and a
 * row reads it whenever it is filled.
 */
#include "features/character/infusion/ZhuLingList.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/ZhuLingData.h"
#include "screens/texts.h"
#include "zhuling_listUI.h"

namespace {

constexpr int32_t infusedStone = 25;  // the type of item
constexpr int32_t lowestQuality = 3;

struct CiTiaoListItem : zhuling_listUI {
    CiTiaoListItem() { stoneBox.showTips = false; }
    void dataSource(const ItemDataManager::Item& stone) {
        stoneBox.data(stone);
        stoneBox.itemSelect(!stone->conform.empty());
        nameLabel.text(stone->name);
        nameLabel.color(ColorUtil::getStrByColor(stone->color));
        entriesLabel.text(session<ZhuLingData>().getZhuLingShowText(stone->id));
    }
    void dataSource(const Value& item) override {  // a row from a script
        // A script's row only needs the id. If no item is found for it, the row stays as it was.
        if (auto stone = session<ItemDataManager>().getVobyseq(item.i("id"))) dataSource(stone);
    }
};

const Registered<ZhuLingList> zhuLingList;

}  // namespace

ZhuLingList::ZhuLingList() {
    tabs_.addBtnArr({&allButton, &fineButton, &epicButton, &legendaryButton, &mythicButton});
    tabs_.setselected(0);
    stoneList.clickRest = true;
    stoneList.selectHandler(then([this](int row) {
        auto* stone = stoneList.getItem<ItemDataManager::Item>(row);
        // The handler must accept null, which it gets when the row has no item.
        choose_(stone ? *stone : nullptr);
    }));
}

void ZhuLingList::begin() {
    stoneList.selectedIndex(-1);
    refresh();
}

// Lists the stones in the bag that belong to the selected tab.
void ZhuLingList::refresh() {
    // The first tab shows all stones, and each of the others the stones of one quality.
    int32_t wantedQuality = tabs_.index() > 0 ? tabs_.index() + lowestQuality - 1 : 0;
    // Tab 1 wants quality 1 + 3 - 1 = 3, and tab 4 wants 6. For tab 0 the value is 0, which turns
    // the test of the quality off.
    auto isHidden = [=](const auto& item) {
        if (!item || item->type != infusedStone) return true;
        return wantedQuality && item->color != wantedQuality;
    };
    Items stones = session<ItemDataManager>().itemarr();
    drop(stones, isHidden);
    showIf(stones.empty(), noStonesLabel);
    stoneList.array<CiTiaoListItem>(stones);
    if (picksFirst) stoneList.keep();
}

void ZhuLingList::tick(const Items& chosen) {
    // This goes through the whole bag and not just the selected tab, so stones that the tab hides
    // lose their old ticks too.
    for (const auto& item : session<ItemDataManager>().itemarr())
        if (item && item->type == infusedStone) item->conform = has(chosen, item) ? "1" : "";
    stoneList.refresh();
}

// Quality 0 leads to row 3, so callers can ask for a price before a stone is chosen.
const Value& ZhuLingCost::rowOf(int32_t quality) { return table("zhuling")["info"][std::max(quality, lowestQuality)]; }

void ZhuLingCost::tellOfLack() {
    AlertCode(Texts::itemIsMissing);
    Prompts::showKuaiJie("lingneng");
}
