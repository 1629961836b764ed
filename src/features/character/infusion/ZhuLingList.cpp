#include "features/character/infusion/ZhuLingList.h"

#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "gamedata/ZhuLingData.h"
#include "screens/texts.h"
#include "zhuling_listUI.h"

namespace {

constexpr int32_t infusedKind = 25, lowest = 3;

struct CiTiaoListItem : zhuling_listUI {
    CiTiaoListItem() { img_1.showTips = false; }
    void dataSource(const ItemDataManager::Item& stone) {
        img_1.data(stone);
        img_1.itemSelect(!stone->conform.empty());
        lab_time1.text(stone->name);
        lab_time1.color(ColorUtil::getStrByColor(stone->color));
        lab_time2.text(session<ZhuLingData>().getZhuLingShowText(stone->id));
    }
    void dataSource(const Value& item) override {  // a script's list
        if (auto stone = session<ItemDataManager>().getVobyseq(item.i("id"))) dataSource(stone);
    }
};

const Registered<ZhuLingList> zhuLingList;

}  // namespace

ZhuLingList::ZhuLingList() {
    tabs_.addBtnArr({&btn_tp2, &btn_tp3, &btn_tp4, &btn_tp5, &btn_tp6});
    tabs_.setselected(0);
    zhuling_list.clickRest = true;
    zhuling_list.selectHandler(then([this](int place) {
        auto* stone = zhuling_list.getItem<ItemDataManager::Item>(place);
        choose_(stone ? *stone : nullptr);
    }));
}

void ZhuLingList::begin() {
    zhuling_list.selectedIndex(-1);
    refresh();
}

void ZhuLingList::refresh() {
    Items stones = session<ItemDataManager>().itemarr();
    int32_t quality = tabs_.index() > 0 ? tabs_.index() + lowest - 1 : 0;
    drop(stones,
         [=](const auto& item) { return !item || item->type != infusedKind || (quality && item->color != quality); });
    showIf(stones.empty(), zuida);
    zhuling_list.array<CiTiaoListItem>(stones);
    if (picksFirst) zhuling_list.keep();
}

void ZhuLingList::tick(const Items& chosen) {
    for (const auto& item : session<ItemDataManager>().itemarr())
        if (item && item->type == infusedKind) item->conform = has(chosen, item) ? "1" : "";
    zhuling_list.refresh();
}

const Value& ZhuLingCost::rowOf(int32_t quality) { return table("zhuling")["info"][std::max(quality, lowest)]; }

void ZhuLingCost::tellOfLack() {
    AlertCode(Texts::itemIsMissing);
    Prompts::showKuaiJie("lingneng");
}
