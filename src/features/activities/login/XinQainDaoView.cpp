#include "fuli_qiandao_new_listUI.h"
#include "fuli_qiandao_newUI.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

struct SignIn {
    Value row;
    int32_t index, state, today, hid, ptype;
};

struct QianDaoListItem : fuli_qiandao_new_listUI {
    SignIn day{};
    QianDaoListItem() {
        click(btn_qd, &QianDaoListItem::claim);
        click(btn_bq, &QianDaoListItem::makeUp);
    }
    void dataSource(const SignIn& shown) {
        day = shown;
        bool isDue = day.state == XinHuoDong::Claimable, isLate = day.index + 1 < day.today;
        lab_tian.text("第" + std::to_string(day.index + 1) + "天");
        img_wp.show(day.row["award_items"][0].i(), day.row["award_num"][0].d());
        showIf(!isDue, lab_tian);
        showIf(isDue && isLate, btn_bq);
        showIf(isDue && !isLate, btn_qd);
        showIf(day.state == XinHuoDong::Taken, ylq);
        int32_t vip = day.row.i("vip_lvl");
        showIf(vip > 0, clip_vip);
        clip_vip.index(vip - 1);
        ObjFilterUtil::showEffect(btn_qd, isDue && !isLate);
    }
    void claim() { All::sendDatas(day.hid, day.index, day.ptype); }
    // Privileges bring some days that can be made up for nothing.
    void makeUp() {
        int32_t used = session<All>().special(All::MakeUps);
        double price = day.row.d("consume_num");
        if (used < session<UserData>().getCurrTeQuan().i("buqian")) return claim();
        if (!MoneyUtil::haveMoenyByType(price, day.row.i("consume_item"))) return;
        MessageAlert(language(10243, price), {All::sendDatas, day.hid, day.index, day.ptype}, {.cancel = true});
    }
};

// A calendar: each day that the player comes brings something.
struct XinQainDaoView : fuli_qiandao_newUI, ActivityPanel {
    int32_t type = 0;

    void setDate(int32_t hid, int32_t ptype) override {
        const auto& all = session<All>();
        const XinHuoDong* activity = all.getAwartdBySounInd(hid);
        const Value& rows = All::getQianDaoVo(all.special(All::SignInCycle, 1));
        if (!activity || !rows.size()) return;
        type = ptype;
        int32_t today = all.special(All::SignInDay, 1);
        std::vector<SignIn> days;
        for (const Value& row : rows.items()) {
            auto index = static_cast<int32_t>(days.size());
            days.push_back({row, index, activity->stateOf(index), today, hid, ptype});
        }
        list_jiangli.array<QianDaoListItem>(std::move(days));
        list_jiangli.scrollTo(today - 1);
    }
    void returnAward(int32_t hid, int32_t, bool) override { setDate(hid, type); }
};
const Registered<XinQainDaoView> xinQainDaoView;

// Earlier days can wait: only today's makes the player look.
const ActivityRule rule(All::qiandaoId, [] {
    const auto& all = session<All>();
    const XinHuoDong* activity = all.getAwartdBySounInd(All::qiandaoId);
    return activity && activity->stateOf(all.special(All::SignInDay, 1) - 1) == XinHuoDong::Claimable;
});

}  // namespace
