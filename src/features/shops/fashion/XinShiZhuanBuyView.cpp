#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "huodong_shizhuanggoumaiUI.h"
#include "screens/panels/ActivityRowsPanel.h"

namespace {

// The page of an activity that sells an outfit (时装) for some days. The outfit is for the gender of the player's
// character.
class XinShiZhuanBuyView : public huodong_shizhuanggoumaiUI, public ActivityRowsPanel {
public:
    XinShiZhuanBuyView() { click(buyButton, &XinShiZhuanBuyView::buy); }

private:
    // Shows the outfit that is sold now, its price, and whether the player has bought it.
    void redraw() override {
        auto row = introduce(descriptionLabel, timeLabel);
        if (!row) return;
        offer_ = *row;
        priceLabel.text(offer_.data["consume_num"][0].s());
        nameLabel.text(nameOfOutfit());
        itemSlot.show(outfit());
        outfitPodium.show(std::to_string(outfit()));
        int32_t firstDayAsUsual = offer_.data.i("get_condition1_num");  // before that day the outfit is marked as new
        showIf(DateUtil::kfDayNum() + 1 < firstDayAsUsual, newImage);
        buyButton.disabled(offer_.isDone());
        buyButton.label(offer_.isDone() ? "已购买" : "购买");
    }
    // The catalogue id of the outfit for the player's gender.
    int32_t outfit() const { return offer_.data["award_items"][myself().gender - 1].i(); }
    std::string nameOfOutfit() const { return table("item")[outfit()].s("name"); }

    void buy() {
        if (offer_.data.isNull()) return;
        MessageAlert({askToBuy, offer_, nameOfOutfit()}, {.cancel = true});
    }
    static Asking askToBuy(const ShownRow& offer, const std::string& name) {
        constexpr int32_t question = 170032;
        int32_t currency = offer.data["consume_item"][0].i();
        return offer.asking(language(question, Deal::sum, name), {currency, offer.data["consume_num"][0].d()});
    }

    ShownRow offer_;
};
const ActivityKind<XinShiZhuanBuyView> xinShiZhuanBuyView(45);

}  // namespace
