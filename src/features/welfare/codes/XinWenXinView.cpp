#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityPanel.h"
#include "screens/widgets/AddTishi.h"
#include "script/session.h"
#include "wenxintixingUI.h"

namespace {

using All = XinHuoDongGanS;

bool isTaken(int32_t hid) {
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(hid);
    return !activity || (activity->stateOf(0) && activity->countOf(0));
}

// Advice for a pleasant game, and something for whoever has read it.
struct XinWenXinView : wenxintixingUI, ActivityPanel {
    int32_t activity = 0, type = 0;

    XinWenXinView() {
        click(jiangli, [this] {
            if (isTaken(activity)) AlertCode(10143);
            else All::sendDatas(activity, 0, type);
        });
    }
    void setDate(int32_t hid, int32_t ptype) override {
        activity = hid;
        type = ptype;
        showTishi(jiangli, !isTaken(hid), jiangli.width() - 26, 2);
    }
    void returnAward(int32_t hid, int32_t, bool) override { setDate(hid, type); }
};
const ActivityKind<XinWenXinView> xinWenXinView(53);
const ActivityRule codesRule(All::WenXinTishiId, [] { return !isTaken(All::WenXinTishiId); });

}  // namespace
