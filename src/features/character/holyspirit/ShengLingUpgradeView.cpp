#include "features/character/holyspirit/ShengLingControl.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "shengling1UI.h"
#include "velm/ObjFilterUtil.h"

namespace {

// The page in which the player raises the holy spirit of a place. It shows the present bonus, the next one and the
// price.
struct ShengLingUpgradeView : shengling1UI {
    ShengLingControl& control = session<ShengLingControl>();
    int32_t place = 1;

    ShengLingUpgradeView() {
        click(upgradeButton, &ShengLingUpgradeView::rise);
        materialBox.showTips = false;
        click(materialBox, [] { Prompts::showKuaiJie("shengling"); });
    }
    // Shows the holy spirit of a place at its present and its next level.
    void dataSource(const Value& chosenPlace) override {
        constexpr int32_t partNames = 10116;
        place = std::clamp(chosenPlace.i(), 1, ShengLingControl::places);
        partLabel.text(languageList(partNames, place));
        totalBonusButton.toolTip(control.getShengLingAddRateDec().markup);

        int32_t level = control.levelOf(place);
        const Value& nextRow = control.rowOf(level + 1);
        bool isHighest = nextRow.isNull();
        showPlace(currentIcon, currentFrame, level);
        showPlace(nextIcon, nextFrame, isHighest ? level : level + 1);
        levelLabel.text(std::to_string(level) + "级");
        nextLevelLabel.text(isHighest ? "Max" : std::to_string(level + 1) + "级");
        bonusLabel.text(bonusText(control.rowOf(level)));
        nextBonusLabel.text(isHighest ? "Max" : bonusText(nextRow));

        showIf(!isHighest, upgradeButton, materialLabel, materialBox);
        showIf(isHighest, highestLevelImage);
        if (!isHighest) showPrice(nextRow);
    }
    std::string bonusText(const Value& row) const { return std::to_string(row["add_rate"][place - 1].i()) + "%"; }
    void showPrice(const Value& nextRow) {
        int32_t material = nextRow.i("sub_item");
        materialBox.show(material);
        bool hasEnough = showShare(materialLabel, heldOf(material), nextRow["sub_num"][place - 1].i());
        ObjFilterUtil::showEffect(upgradeButton, hasEnough);
    }
    // Shows the picture of the place. From level 10 on it has a frame, which changes every ten levels.
    void showPlace(Image& icon, Image& frame, int32_t level) const {
        // The last part of each picture's name: weapon, clothes, helmet, rings, gloves, necklace, belt, none, shoes.
        constexpr const char* pictures[] = {"wq", "yf", "tk", "jz", "jz", "sz", "sz", "xl", "yd", "", "xz"};
        icon.skin("png.shengling.zb_" + std::string(pictures[place - 1]));
        frame.skin(ShengLingControl::tierOf(level));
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
