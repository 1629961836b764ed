#include "features/character/holyspirit/ShengLingControl.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "shengling1UI.h"
#include "velm/ObjFilterUtil.h"

namespace {

// What the spirit of a place gives, and what its next level takes.
struct ShengLingUpgradeView : shengling1UI {
    ShengLingControl& control = session<ShengLingControl>();
    int32_t place = 1;

    ShengLingUpgradeView() {
        click(btn_tp1, &ShengLingUpgradeView::rise);
        shengling_jh.showTips = false;
        click(shengling_jh, [] { Prompts::showKuaiJie("shengling"); });
    }
    void dataSource(const Value& chosen) override {
        place = std::clamp(chosen.i(), 1, ShengLingControl::places);
        int32_t level = control.levelOf(place);
        const Value &row = control.rowOf(level), &next = control.rowOf(level + 1);
        bool isTop = next.isNull();
        lab_name.text(languageList(10116, place));
        showPlace(img_12, img_14, level);
        showPlace(img_13, img_15, level + !isTop);
        btn_shuxing.toolTip(control.getShengLingAddRateDec().markup);
        lab_dj1.text(std::to_string(level) + "级");
        lab_dj2.text(isTop ? "Max" : std::to_string(level + 1) + "级");
        lab_jc1.text(std::to_string(row["add_rate"][place - 1].i()) + "%");
        lab_jc2.text(isTop ? "Max" : std::to_string(next["add_rate"][place - 1].i()) + "%");
        showIf(!isTop, btn_tp1, lab_time5, shengling_jh);
        showIf(isTop, shangxian);
        if (isTop) return;
        shengling_jh.show(next.i("sub_item"));
        bool isPaid = showShare(lab_time5, heldOf(next.i("sub_item")), next["sub_num"][place - 1].i());
        ObjFilterUtil::showEffect(btn_tp1, isPaid);
    }
    // From level ten on there is a frame around it, another one for each ten.
    void showPlace(Image& icon, Image& tier, int32_t level) const {
        constexpr const char* places[] = {"wq", "yf", "tk", "jz", "jz", "sz", "sz", "xl", "yd", "", "xz"};
        icon.skin("png.shengling.zb_" + std::string(places[place - 1]));
        tier.skin(ShengLingControl::tierOf(level));
    }
    void rise() {
        if (control.canRise(place)) control.req_ShengLingUpgrade(place);
        else Prompts::showKuaiJie("shengling");
    }
};

const Registered<ShengLingUpgradeView> shengLingUpgradeView;
const OfferMember chosenHere("selectItem", [](ShengLingUpgradeView& view, Basebox* slot) {
    if (slot) view.dataSource(slot->index);
});

}  // namespace
