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

Asking buying(const ShownRow& row) {
    return row.asking(language(Texts::askToBuy, Deal::sum, row.data["award_num"][0].i(),
                               table("item")[row.data["award_items"][0].i()].s("name")),
                      {MoneyUtil::Yuanbao, row.data["consume_num"][0].i(), false});
}

class HFitemBuyItem : public OfferItem {
public:
    void dataSource(const ShownRow& row) {
        const Value& data = row.data;
        showOffer({data["award_items"][0].i(),
                   data["award_num"][0].i(),
                   data["consume_num"][0].i(),
                   data.i("get_condition1"),
                   row.isDone() ? 0 : data.i("personal_limit_num") - row.count,
                   data.i("special_condition_desc"),
                   {buying, row}});
    }
};

// Things that are cheaper for some days after the merge.
class XinHeFuTimeBuyView : public hefu_5UI, public ActivityRowsPanel {
public:
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        introduce(shuoming, time, true);
        left_.start(activityLeft(hid));
    }

private:
    void redraw() override { list_libao.array<HFitemBuyItem>(mergeRows()); }
    Countdown left_{shengyutime, DateUtil::getPeriodTimes2};
};
const OfferRow<HFitemBuyItem, ShownRow> offerRow;
const ActivityKind<XinHeFuTimeBuyView> xinHeFuTimeBuyView(15);

}  // namespace
