#include "base/lists.h"
#include "fuli_zaixianjiangli_listUI.h"
#include "fuli_zaixianjiangliUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

struct Online {
    Value row;
    int32_t index, state, hid, ptype;
};

// The client counts by itself, and the server decides.
int32_t secondsLeft(const Value& row) {
    return row.i("get_condition1") * 60 - session<All>().special(All::OnlineSeconds);
}
bool isDue(const Value& row, int32_t state) {
    return state == XinHuoDong::Claimable || (state == XinHuoDong::NotYet && secondsLeft(row) <= 0);
}

struct zaixianItem : fuli_zaixianjiangli_listUI {
    Online shown{};
    BaseBoxpanel& awards = add<BaseBoxpanel>(5, 1, SlotLook{.autohide = true});

    zaixianItem() {
        awards.setPosition(jiangli.x(), jiangli.y());
        click(but_duihuan, [this] {
            but_duihuan.disabled(true);
            All::sendDatas(shown.hid, shown.index, shown.ptype);
            doFrameOnce(60, [this] { but_duihuan.disabled(false); });
        });
        doLoop(1000, &zaixianItem::showTime);
    }
    void dataSource(const Online& row) {
        shown = row;
        setAwaditem(awards, row.row["award_items"], row.row["award_num"]);
        lab_time.text("在线" + row.row["get_condition1"].s() + "分钟");
        showIf(row.state == XinHuoDong::Taken, yiwangcheng);
        showTime();
    }
    void showTime() {
        int32_t left = secondsLeft(shown.row);
        bool isDue = ::isDue(shown.row, shown.state);
        showIf(isDue, but_duihuan);
        showIf(shown.state == XinHuoDong::NotYet && left > 0, lab_sysj);
        if (lab_sysj.visible()) lab_sysj.text(DateUtil::getPeriodTimes(left));
        ObjFilterUtil::showEffect(but_duihuan, isDue);
    }
};

// Rewards for the time that the player has been there today.
struct XinZaiXianView : fuli_zaixianjiangliUI, ActivityPanel {
    int32_t type = 0;

    void setDate(int32_t hid, int32_t ptype) override {
        const XinHuoDong* activity = session<All>().getAwartdBySounInd(hid);
        if (!activity) return;
        type = ptype;
        std::vector<Online> rows;
        for (const All::Row& row : session<All>().getOtherHDArr(hid))
            rows.push_back({row.row, row.kindex, activity->stateOf(row.kindex), hid, ptype});
        constexpr int places[] = {2, 1, 3};  // what can be taken stands first, and what is done last
        sortBy(rows, [&](const Online& row) { return places[std::clamp(row.state, 0, 2)]; });
        lite_item.array<zaixianItem>(std::move(rows));
    }
    void returnAward(int32_t hid, int32_t, bool) override { setDate(hid, type); }
};
const Registered<XinZaiXianView> xinZaiXianView;
const ActivityRule online(All::zaixian, [] {
    return any(session<All>().getOtherHDArr(All::zaixian),
               [](const All::Row& row) { return isDue(row.row, session<All>().stateOf(All::zaixian, row.kindex)); });
});

}  // namespace
