/*
 * Shows one offer of an activity with its bonus, animation and price, and lets the player buy it.
 * Each redraw stores the current row, and the price, the currency and the purchase prompt are all
 * read from that stored copy.
 */
#include "gamedata/Definitions.h"
#include "huodong_expfazhenUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/ClipText.h"

namespace {

// The page of an activity that sells a magic circle. With the circle the player gets more experience from monsters.
class XinExpFaZhengView : public huodong_expfazhenUI, public ActivityRowsPanel {
public:
    XinExpFaZhengView() { click(buyButton, &XinExpFaZhengView::buy); }

private:
    void redraw() override {
        auto row = introduce(descriptionLabel, timeLabel);
        if (!row) return;
        // Must be stored before the lines below, because price() and currency() read it.
        offer_ = *row;
        const Value& buff = table("state")[offer_.data["award_num"].i()];
        // Without a matching state row the previous percentage stays on display.
        if (!buff.isNull()) percent_.text(buff.s("percent"));
        circleAnimation.setSourcedata("effect", offer_.data.s("special_condition_desc"), true);
        priceLabel.text(std::to_string(price()));
        // Currencies count from 1 and the icon's frames from 0, so currency 1 shows frame 0.
        currencyIcon.index(currency() - 1);
        showIf(!offer_.isDone(), priceLabel, currencyIcon, buyButton);
        showIf(offer_.isDone(), boughtImage);
    }
    int32_t currency() const { return offer_.data.i("get_condition1"); }
    int32_t price() const { return offer_.data.i("get_condition1_num"); }
    void buy() { MyAlert({buying, offer_, Price(currency(), price())}); }
    static Asking buying(const ShownRow& offer, const Price& price) {
        constexpr int32_t askToBuyCircle = 215431;
        return offer.asking(language(askToBuyCircle), price);
    }

    // Keeps its last value when a redraw finds no row.
    ShownRow offer_;
    ClipText& percent_ = addOver<ClipText>(percentImage, "png.comp.num.clip_zhanli");
};
const ActivityKind<XinExpFaZhengView> xinExpFaZhengView(38);

}  // namespace
