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

std::string dayName(const ShownRow& day) { return "第" + std::to_string(day.place + 1) + "天"; }

struct XinChongZhiQianDaoListItem : chongzhi_qiandao_listUI {
    void dataSource(const ShownRow& day) {
        lab_tian.text(dayName(day));
        gray(day.isDone());
        showIf(day.data.i("special_condition") == 1, chaozhi);
    }
};

// A calendar for the days on which the player recharges.
class XinChongZhiQianDaoView : public chongzhi_qiandaoUI, public ActivityRowsPanel {
public:
    XinChongZhiQianDaoView() {
        awards_.y(jiangli.y());
        awards_.targetObj(lab_day.x(), lab_day.width());
        list_day.selectHandler(then(&XinChongZhiQianDaoView::showDay));
        click(btn_lq, [this] {
            auto* day = list_day.selectedItem<ShownRow>();
            if (day && day->isDue()) day->claim();
            else MoneyUtil::chongzhi();
        });
    }

    void startOver() override { list_day.selectedIndex(-1); }

private:
    void redraw() override {
        tiaojian.text(info().s("activity_desc"));
        std::vector<ShownRow> days = rows();
        if (days.empty()) return;
        int open = indexOf(days, false, &ShownRow::isDone);
        list_day.array<XinChongZhiQianDaoListItem>(std::move(days));
        list_day.keep(std::max(open, 0));
    }
    void showDay(int index) {
        auto* day = list_day.getItem<ShownRow>(index);
        if (!day) return;
        lab_day.text(dayName(*day));
        lab_need.text("当日充值" + day->data["get_condition1"].s() + "元宝可领");
        setAwaditem(awards_, day->data["award_items"], day->data["award_num"]);
        btn_lq.label(day->isDue() ? language(Texts::claim) : "前往充值");
        ObjFilterUtil::showEffect(btn_lq, day->isDue());
        showIf(day->isDone(), yilingqu);
        showIf(!day->isDone(), btn_lq);
    }

    BaseBoxpanel& awards_ = add<BaseBoxpanel>(3, 2);
};
const ActivityKind<XinChongZhiQianDaoView> xinChongZhiQianDaoView(62);
const OfferRow<XinChongZhiQianDaoListItem, ShownRow> dayRow;

}  // namespace
