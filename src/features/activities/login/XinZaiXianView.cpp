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

// The seconds that the player still has to be online for a reward.
int32_t secondsLeft(const Value& row) {
    int32_t neededMinutes = row.i("get_condition1");
    return neededMinutes * 60 - session<All>().special(All::OnlineSeconds);
}
// The client counts the time itself, so it can know before the server that the reward can be claimed.
bool isClaimable(const Value& row, int32_t state) {
    return state == XinHuoDong::Claimable || (state == XinHuoDong::NotYet && secondsLeft(row) <= 0);
}

struct zaixianItem : fuli_zaixianjiangli_listUI {
    ShownRow shown;
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 5, 1);

    zaixianItem() {
        click(claimButton, [this] { shown.claim(); });
        doLoop(1000, &zaixianItem::showTime);
    }
    void dataSource(const ShownRow& row) {
        shown = row;
        setAwaditem(rewards, row.data["award_items"], row.data["award_num"]);
        goalLabel.text("在线" + row.data["get_condition1"].s() + "分钟");
        showIf(row.isDone(), claimedImage);
        showTime();
    }
    void showTime() {
        int32_t left = secondsLeft(shown.data);
        bool canClaim = isClaimable(shown.data, shown.state);
        showIf(canClaim, claimButton);
        showIf(shown.state == XinHuoDong::NotYet && left > 0, timeLeftLabel);
        if (timeLeftLabel.visible()) timeLeftLabel.text(DateUtil::getPeriodTimes(left));
        ObjFilterUtil::showEffect(claimButton, canClaim);
    }
};

// The page with rewards for the time that the player is online today.
struct XinZaiXianView : fuli_zaixianjiangliUI, ActivityRowsPanel {
    void redraw() override { rewardList.array<zaixianItem>(rowsByState()); }
};
const OfferRow<zaixianItem, ShownRow> onlineRow;
const ActivityKind<XinZaiXianView> xinZaiXianView(6);
const ActivityRule onlineRule(All::zaixian, [] {
    return any(session<All>().getOtherHDArr(All::zaixian), [](const All::Row& reward) {
        return isClaimable(reward.row, session<All>().stateOf(All::zaixian, reward.kindex));
    });
});

}  // namespace
