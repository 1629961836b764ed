#include "features/character/holyspirit/events.h"
#include "features/character/holyspirit/ShengLingControl.h"
#include "features/character/infusion/ZhuLingList.h"
#include "gamedata/Prompts.h"
#include "gamedata/SequenceUtil.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "zhuling_xqUI.h"
#include "zhuling_xxUI.h"

namespace {

constexpr int32_t notRisen = 180199;

// A tap tells where one gets more.
void showMaterial(Basebox& slot) {
    slot.showTips = false;
    slot.show(ZhuLingCost::rowOf(0).i("sub_item"));
    slot.clickHandler(slot.then([] { Prompts::showKuaiJie("lingneng"); }));
}

// The stones that can be put into an empty place.
struct ZhuLingXiangQian : zhuling_xqUI {
    int32_t place = 0;
    ItemDataManager::Item chosen;
    bool isPaid = false;

    ZhuLingXiangQian() {
        beibao.picksFirst = true;
        beibao.chooseHandler(then(&ZhuLingXiangQian::choose));
        click(btn_tp7, &ZhuLingXiangQian::inlay);
    }
    void show(int32_t at) {
        showMaterial(img_ln);
        bool isOther = place != at;
        place = at;
        if (isOther) beibao.begin();
        else beibao.refresh();
    }
    void choose(const ItemDataManager::Item& stone) {
        chosen = stone;
        btn_tp7.disabled(!stone);
        const Value& cost = ZhuLingCost::rowOf(stone ? stone->color : 0);
        isPaid = showShare(lab_time5, heldOf(cost.i("sub_item")), cost.i("up_num"));
        beibao.tick({stone});
    }
    void inlay() {
        if (!isPaid) return ZhuLingCost::tellOfLack();
        if (!chosen) return;
        if (!session<ShengLingControl>().levelOf(place)) return alertLanguage(notRisen);
        SendEvent(Events::s_zhulingxq, place, *chosen);
    }
};

// The stone that is in a place.
struct ZhuLingXieXia : zhuling_xxUI {
    int32_t seq = 0;

    ZhuLingXieXia() {
        click(btn_tp7, [this] { session<ShengLingControl>().s_xiexia(seq); });
    }
    void show(const ItemDataManager::Item& stone) {
        seq = stone->id;
        showMaterial(img_ln);
        tips.setData(stone);
        const Value& cost = ZhuLingCost::rowOf(stone->color);
        showShare(lab_time5, heldOf(cost.i("sub_item")), cost.i("down_num"));
    }
};

struct ZhuLingView : UIBase3D {
    ZhuLingXiangQian& empty = add<ZhuLingXiangQian>();
    ZhuLingXieXia& filled = add<ZhuLingXieXia>();

    void dataSource(const Value& place) override {
        auto stone = session<ItemDataManager>().getVobyseq(SequenceUtil::sZhenbao + place.i());
        showIf(!stone, empty);
        showIf(stone != nullptr, filled);
        stone ? filled.show(stone) : empty.show(place.i());
    }
};

const Registered<ZhuLingView> zhuLingView;
const OfferMember chosenHere("selectHander", [](ZhuLingView& view, Basebox* slot) {
    if (slot) view.dataSource(slot->index);
});

}  // namespace
