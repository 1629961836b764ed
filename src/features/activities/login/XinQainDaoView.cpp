#include "fuli_qiandao_new_listUI.h"
#include "fuli_qiandao_newUI.h"
#include "gamedata/UserData.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

int32_t today() { return session<All>().special(All::SignInDay, 1); }

struct QianDaoListItem : fuli_qiandao_new_listUI {
    ShownRow day;
    QianDaoListItem() {
        click(btn_qd, [this] { day.claim(); });
        click(btn_bq, &QianDaoListItem::makeUp);
    }
    void dataSource(const ShownRow& shown) {
        day = shown;
        bool isDue = day.isDue(), isLate = day.place + 1 < today();
        lab_tian.text("第" + std::to_string(day.place + 1) + "天");
        img_wp.show(day.data.i("award_items"), day.data.d("award_num"));
        showIf(!isDue, lab_tian);
        showIf(isDue && isLate, btn_bq);
        showIf(isDue && !isLate, btn_qd);
        showIf(day.isDone(), ylq);
        int32_t vip = day.data.i("vip_lvl");
        showIf(vip > 0, clip_vip);
        clip_vip.index(vip - 1);
        ObjFilterUtil::showEffect(btn_qd, isDue && !isLate);
    }
    // Privileges bring some days that can be made up for nothing.
    void makeUp() {
        int32_t used = session<All>().special(All::MakeUps);
        if (used < session<UserData>().getCurrTeQuan().i("buqian")) {
            session<All>().teshu[All::MakeUps] = used + 1;  // until the server's answer brings the number
            return day.claim();
        }
        auto makingUp = [](const ShownRow& day) {
            return day.asking(language(10243), {day.data.i("consume_item"), day.data.i("consume_num")});
        };
        MessageAlert({makingUp, day}, {.cancel = true});
    }
};

// A calendar: each day that the player comes brings something.
struct XinQainDaoView : fuli_qiandao_newUI, ActivityRowsPanel {
    void redraw() override {
        All::Rows days;
        for (const Value& row : All::getQianDaoVo(session<All>().special(All::SignInCycle, 1)).items())
            days.push_back({row, static_cast<int32_t>(days.size())});
        list_jiangli.array<QianDaoListItem>(rows(days));
        list_jiangli.scrollTo(today() - 1);
    }
};
const OfferRow<QianDaoListItem, ShownRow> signInRow;
const ActivityKind<XinQainDaoView> xinQainDaoView(13);

// Earlier days can wait: only today's makes the player look.
const ActivityRule rule(All::qiandaoId, [] {
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(All::qiandaoId);
    return activity && activity->stateOf(today() - 1) == XinHuoDong::Claimable;
});

}  // namespace
