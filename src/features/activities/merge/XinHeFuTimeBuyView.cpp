/*
 * Lists items that the player can buy for ingots and counts down the time that the activity has
 * left. Each merge row becomes an offer with its item, amount, prices and remaining purchases. The
 * offer also carries buying together with its row, which makes the question for the purchase.
 */
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "hefu_5UI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/OfferItem.h"
#include "screens/texts.h"
#include "screens/widgets/Countdown.h"

namespace {

// The question before the player buys the item of a row.
Asking buying(const ShownRow& row) {
    int32_t count = row.data["award_num"][0].i(), price = row.data["consume_num"][0].i();
    std::string name = table("item")[row.data["award_items"][0].i()].s("name");
    return row.asking(language(Texts::askToBuy, Deal::sum, count, name), {MoneyUtil::Yuanbao, price, false});
}

class HFitemBuyItem : public OfferItem {
public:
    void dataSource(const ShownRow& row) {
        const Value& data = row.data;
        // The remaining purchases are the personal limit less those already made: a limit of 5 and
        // a count of 2 leave 3. A finished row shows 0 whatever its numbers are.
        showOffer({data["award_items"][0].i(),
                   data["award_num"][0].i(),
                   data["consume_num"][0].i(),
                   data.i("get_condition1"),
                   row.isDone() ? 0 : data.i("personal_limit_num") - row.count,
                   data.i("special_condition_desc"),
                   {buying, row}});
    }
};

// The page with items that are cheaper for some days after the server was merged.
class XinHeFuTimeBuyView : public hefu_5UI, public ActivityRowsPanel {
public:
    // The description and the countdown are set here and not in redraw, so a redraw of the offers
    // doesn't restart the countdown.
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        introduce(descriptionLabel, periodLabel, true);
        timeLeft_.start(activityLeft(hid));
    }

private:
    void redraw() override { offerList.array<HFitemBuyItem>(mergeRows()); }
    Countdown timeLeft_{timeLeftLabel, DateUtil::getPeriodTimes2};
};
const OfferRow<HFitemBuyItem, ShownRow> offerRow;
const ActivityKind<XinHeFuTimeBuyView> xinHeFuTimeBuyView(15);

}  // namespace
