#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/widgets/AddTishi.h"
#include "script/session.h"
#include "wenxintixingUI.h"

namespace {

using All = XinHuoDongGanS;

// Whether the player has claimed the reward. Also true when the activity isn't running.
bool isTaken(int32_t hid) {
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(hid);
    return !activity || (activity->stateOf(0) && activity->countOf(0));
}

// The page with advice for the player (温馨提示), and a reward for reading it.
struct XinWenXinView : wenxintixingUI, ActivityPanel {
    int32_t activity = 0, panelType = 0;

    XinWenXinView() {
        constexpr int32_t alreadyClaimedText = 10143;
        click(claimButton, [this] {
            if (isTaken(activity)) AlertCode(alreadyClaimedText);
            else All::sendDatas(activity, 0, panelType);
        });
    }
    void setDate(int32_t hid, int32_t ptype) override {
        activity = hid;
        panelType = ptype;
        showTishi(claimButton, !isTaken(hid), claimButton.width() - 26, 2);
    }
    void returnAward(int32_t hid, int32_t, bool) override { setDate(hid, panelType); }
};
const ActivityKind<XinWenXinView> xinWenXinView(53);
const ActivityRule adviceRule(All::WenXinTishiId, [] { return !isTaken(All::WenXinTishiId); });

}  // namespace
