#include "fuli_zaixianjiangli_listUI.h"
#include "fuli_zaixianjiangliUI.h"
#include "gamedata/DateUtil.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

// The client counts by itself, and the server decides.
int32_t secondsLeft(const Value& row) {
    return row.i("get_condition1") * 60 - session<All>().special(All::OnlineSeconds);
}
bool isDue(const Value& row, int32_t state) {
    return state == XinHuoDong::Claimable || (state == XinHuoDong::NotYet && secondsLeft(row) <= 0);
}

struct zaixianItem : fuli_zaixianjiangli_listUI {
    ShownRow shown;
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(jiangli, 5, 1);

    zaixianItem() {
        click(but_duihuan, [this] { shown.claim(); });
        doLoop(1000, &zaixianItem::showTime);
    }
    void dataSource(const ShownRow& row) {
        shown = row;
        setAwaditem(awards, row.data["award_items"], row.data["award_num"]);
        lab_time.text("在线" + row.data["get_condition1"].s() + "分钟");
        showIf(row.isDone(), yiwangcheng);
        showTime();
    }
    void showTime() {
        int32_t left = secondsLeft(shown.data);
        bool isDue = ::isDue(shown.data, shown.state);
        showIf(isDue, but_duihuan);
        showIf(shown.state == XinHuoDong::NotYet && left > 0, lab_sysj);
        if (lab_sysj.visible()) lab_sysj.text(DateUtil::getPeriodTimes(left));
        ObjFilterUtil::showEffect(but_duihuan, isDue);
    }
};

// Rewards for the time that the player has been there today.
struct XinZaiXianView : fuli_zaixianjiangliUI, ActivityRowsPanel {
    void redraw() override { lite_item.array<zaixianItem>(rowsByState()); }
};
const OfferRow<zaixianItem, ShownRow> onlineRow;
const ActivityKind<XinZaiXianView> xinZaiXianView(6);
const ActivityRule online(All::zaixian, [] {
    return any(session<All>().getOtherHDArr(All::zaixian),
               [](const All::Row& row) { return isDue(row.row, session<All>().stateOf(All::zaixian, row.kindex)); });
});

}  // namespace
