#include "fuli_qiandao_new_listUI.h"
#include "fuli_qiandao_newUI.h"
#include "gamedata/UserData.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "velm/ObjFilterUtil.h"

namespace {

using All = XinHuoDongGanS;

// The present day of the calendar, from 1.
int32_t today() { return session<All>().special(All::SignInDay, 1); }

// A day of the calendar.
struct QianDaoListItem : fuli_qiandao_new_listUI {
    ShownRow day;
    QianDaoListItem() {
        click(signInButton, [this] { day.claim(); });
        click(makeUpButton, &QianDaoListItem::makeUp);
    }
    // Shows the reward, and the button for today or for a past day if the player can claim it.
    void dataSource(const ShownRow& shownDay) {
        day = shownDay;
        int32_t number = day.place + 1;
        bool isClaimable = day.isDue(), isPast = number < today();
        dayLabel.text("第" + std::to_string(number) + "天");
        rewardSlot.show(day.data.i("award_items"), day.data.d("award_num"));
        showIf(!isClaimable, dayLabel);
        showIf(isClaimable && isPast, makeUpButton);
        showIf(isClaimable && !isPast, signInButton);
        showIf(day.isDone(), claimedImage);
        int32_t doublingPrivilege = day.data.i("vip_lvl");  // players with this privilege get twice the reward
        showIf(doublingPrivilege > 0, privilegeClip);
        privilegeClip.index(doublingPrivilege - 1);
        ObjFilterUtil::showEffect(signInButton, isClaimable && !isPast);
    }
    // Claims the reward of a past day. The player's privilege allows this for free a few times. After that it costs
    // something.
    void makeUp() {
        int32_t used = session<All>().special(All::MakeUps);
        bool isFree = used < session<UserData>().getCurrTeQuan().i("buqian");
        if (isFree) {
            session<All>().teshu[All::MakeUps] = used + 1;  // until the server's answer has the number
            return day.claim();
        }
        constexpr int32_t askToMakeUp = 10243;
        auto makingUp = [](const ShownRow& day) {
            return day.asking(language(askToMakeUp), {day.data.i("consume_item"), day.data.i("consume_num")});
        };
        MessageAlert({makingUp, day}, {.cancel = true});
    }
};

// The page with the calendar for signing in (签到): the player gets a reward for each day on which he plays.
struct XinQainDaoView : fuli_qiandao_newUI, ActivityRowsPanel {
    void redraw() override {
        All::Rows days;
        for (const Value& row : All::getQianDaoVo(session<All>().special(All::SignInCycle, 1)).items())
            days.push_back({row, static_cast<int32_t>(days.size())});
        dayList.array<QianDaoListItem>(rows(days));
        dayList.scrollTo(today() - 1);
    }
};
const OfferRow<QianDaoListItem, ShownRow> signInRow;
const ActivityKind<XinQainDaoView> xinQainDaoView(13);

// The activity has a red dot only for the reward of today, not for past days.
const ActivityRule signInRule(All::qiandaoId, [] {
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(All::qiandaoId);
    return activity && activity->stateOf(today() - 1) == XinHuoDong::Claimable;
});

}  // namespace
