/*
 * Lists the days of the activity and shows the details of the selected one beside a button that
 * claims its reward or leads to buying ingots. redraw() fills the list from the current rows, and
 * the list's select handler passes the chosen index to showDay(). The click handler looks up the
 * selected day again, so it acts on the row that the list holds at that moment.
 */
#include "chongzhi_qiandao_listUI.h"
#include "chongzhi_qiandaoUI.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

// Places count from 0, so place 0 gives 第1天.
std::string dayName(const ShownRow& day) { return "第" + std::to_string(day.place + 1) + "天"; }

struct XinChongZhiQianDaoListItem : chongzhi_qiandao_listUI {
    void dataSource(const ShownRow& day) {
        dayLabel.text(dayName(day));
        gray(day.isDone());
        bool isSpecial = day.data.i("special_condition") == 1;
        showIf(isSpecial, specialImage);
    }
};

// The page with a reward for each day on which the player buys ingots.
class XinChongZhiQianDaoView : public chongzhi_qiandaoUI, public ActivityRowsPanel {
public:
    XinChongZhiQianDaoView() {
        rewards_.y(rewardSlotImage.y());
        rewards_.targetObj(dayLabel.x(), dayLabel.width());
        dayList.selectHandler(then(&XinChongZhiQianDaoView::showDay));
        click(claimButton, [this] {
            auto* day = dayList.selectedItem<ShownRow>();
            // The same test as for the label in showDay(). Without a selected day, the click leads
            // to recharging.
            if (day && day->isDue()) day->claim();
            else MoneyUtil::chongzhi();
        });
    }

    void startOver() override { dayList.selectedIndex(-1); }

private:
    void redraw() override {
        descriptionLabel.text(info().s("activity_desc"));
        std::vector<ShownRow> days = rows();
        if (days.empty()) return;
        // Must be found before the rows are moved into the list. With days 0 and 1 taken it is 2;
        // when all are taken it is negative, and day 0 is used instead.
        int firstOpen = indexOf(days, false, &ShownRow::isDone);
        dayList.array<XinChongZhiQianDaoListItem>(std::move(days));
        dayList.keep(std::max(firstOpen, 0));
    }
    void showDay(int index) {
        auto* day = dayList.getItem<ShownRow>(index);
        // An index without a row leaves the details as they are.
        if (!day) return;
        dayLabel.text(dayName(*day));
        goalLabel.text("当日充值" + day->data["get_condition1"].s() + "元宝可领");
        setAwaditem(rewards_, day->data["award_items"], day->data["award_num"]);
        claimButton.label(day->isDue() ? language(Texts::claim) : "前往充值");
        ObjFilterUtil::showEffect(claimButton, day->isDue());
        showIf(day->isDone(), claimedImage);
        showIf(!day->isDone(), claimButton);
    }

    BaseBoxpanel& rewards_ = add<BaseBoxpanel>(3, 2);
};
const ActivityKind<XinChongZhiQianDaoView> xinChongZhiQianDaoView(62);
const OfferRow<XinChongZhiQianDaoListItem, ShownRow> dayRow;

}  // namespace
