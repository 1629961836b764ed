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

// Shows the material that inlaying and removing stones costs. A tap on it tells the player where he can get more.
void showMaterial(Basebox& slot) {
    slot.showTips = false;
    slot.show(ZhuLingCost::rowOf(0).i("sub_item"));
    slot.clickHandler(slot.then([] { Prompts::showKuaiJie("lingneng"); }));
}

// The page for an empty place of a holy spirit (圣灵): the player chooses a stone from his bag and inlays it.
struct ZhuLingXiangQian : zhuling_xqUI {
    int32_t place = 0;
    ItemDataManager::Item chosenStone;
    bool hasMaterial = false;

    ZhuLingXiangQian() {
        stoneBag.picksFirst = true;
        stoneBag.chooseHandler(then(&ZhuLingXiangQian::choose));
        click(inlayButton, &ZhuLingXiangQian::inlay);
    }
    void show(int32_t newPlace) {
        showMaterial(materialBox);
        bool isSamePlace = place == newPlace;
        place = newPlace;
        if (isSamePlace) stoneBag.refresh();
        else stoneBag.begin();
    }
    void choose(const ItemDataManager::Item& stone) {
        chosenStone = stone;
        inlayButton.disabled(!stone);
        const Value& cost = ZhuLingCost::rowOf(stone ? stone->color : 0);
        hasMaterial = showShare(materialLabel, heldOf(cost.i("sub_item")), cost.i("up_num"));
        stoneBag.tick({stone});
    }
    void inlay() {
        constexpr int32_t noSpiritHere = 180199;
        if (!hasMaterial) return ZhuLingCost::tellOfLack();
        if (!chosenStone) return;
        if (!session<ShengLingControl>().levelOf(place)) return alertLanguage(noSpiritHere);
        SendEvent(Events::s_zhulingxq, place, *chosenStone);
    }
};

// The page for a place that has a stone, which the player can remove here.
struct ZhuLingXieXia : zhuling_xxUI {
    int32_t seq = 0;

    ZhuLingXieXia() {
        click(removeButton, [this] { session<ShengLingControl>().s_xiexia(seq); });
    }
    void show(const ItemDataManager::Item& stone) {
        seq = stone->id;
        showMaterial(materialBox);
        stoneView.setData(stone);
        const Value& cost = ZhuLingCost::rowOf(stone->color);
        showShare(materialLabel, heldOf(cost.i("sub_item")), cost.i("down_num"));
    }
};

// Shows a place for a stone, with the page that fits it.
struct ZhuLingView : UIBase3D {
    ZhuLingXiangQian& emptyPage = add<ZhuLingXiangQian>();
    ZhuLingXieXia& stonePage = add<ZhuLingXieXia>();

    void dataSource(const Value& place) override {
        auto stone = session<ItemDataManager>().getVobyseq(SequenceUtil::sZhenbao + place.i());
        showIf(!stone, emptyPage);
        showIf(stone != nullptr, stonePage);
        if (stone) stonePage.show(stone);
        else emptyPage.show(place.i());
    }
};

const Registered<ZhuLingView> zhuLingView;
const OfferMember chosenHere("selectHander", [](ZhuLingView& view, Basebox* slot) {
    if (slot) view.dataSource(slot->index);
});

}  // namespace
