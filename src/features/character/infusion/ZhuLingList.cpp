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
    CiTiaoListItem() { img_1.showTips = false; }
    void dataSource(const ItemDataManager::Item& stone) {
        img_1.data(stone);
        img_1.itemSelect(!stone->conform.empty());
        lab_time1.text(stone->name);
        lab_time1.color(ColorUtil::getStrByColor(stone->color));
        lab_time2.text(session<ZhuLingData>().getZhuLingShowText(stone->id));
    }
    void dataSource(const Value& item) override {  // a row from a script
        if (auto stone = session<ItemDataManager>().getVobyseq(item.i("id"))) dataSource(stone);
    }
};

const Registered<ZhuLingList> zhuLingList;

}  // namespace

ZhuLingList::ZhuLingList() {
    tabs_.addBtnArr({&btn_tp2, &btn_tp3, &btn_tp4, &btn_tp5, &btn_tp6});
    tabs_.setselected(0);
    zhuling_list.clickRest = true;
    zhuling_list.selectHandler(then([this](int row) {
        auto* stone = zhuling_list.getItem<ItemDataManager::Item>(row);
        choose_(stone ? *stone : nullptr);
    }));
}

void ZhuLingList::begin() {
    zhuling_list.selectedIndex(-1);
    refresh();
}

void ZhuLingList::refresh() {
    // The first tab shows all stones, and each of the others the stones of one quality.
    int32_t wantedQuality = tabs_.index() > 0 ? tabs_.index() + lowestQuality - 1 : 0;
    auto isHidden = [=](const auto& item) {
        if (!item || item->type != infusedStone) return true;
        return wantedQuality && item->color != wantedQuality;
    };
    Items stones = session<ItemDataManager>().itemarr();
    drop(stones, isHidden);
    showIf(stones.empty(), zuida);
    zhuling_list.array<CiTiaoListItem>(stones);
    if (picksFirst) zhuling_list.keep();
}

void ZhuLingList::tick(const Items& chosen) {
    for (const auto& item : session<ItemDataManager>().itemarr())
        if (item && item->type == infusedStone) item->conform = has(chosen, item) ? "1" : "";
    zhuling_list.refresh();
}

const Value& ZhuLingCost::rowOf(int32_t quality) { return table("zhuling")["info"][std::max(quality, lowestQuality)]; }

void ZhuLingCost::tellOfLack() {
    AlertCode(Texts::itemIsMissing);
    Prompts::showKuaiJie("lingneng");
}
