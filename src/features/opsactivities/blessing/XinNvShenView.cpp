#include "features/opsactivities/blessing/events.h"
#include "features/opsactivities/blessing/messages.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"
#include "script/Offer.h"

namespace {

// The window of the goddess's blessing (女神赐福). It has all activities with draws that the table "activity_info" has.
struct XinNvShenView : ActivityWindow {
    XinNvShenView() : ActivityWindow("女神赐福", XinHuoDongGanS::Goddess, Events::return_nvshengdata) {}
    // Asks for the state of all pages, whose red dots are visible at once. A page itself asks only for its own state.
    void opened() override {
        ActivityWindow::opened();
        SendEvent(Events::send_yijiebaozang_info);
        XinNvSheng_Sever();
        sendYaoShu();
    }
    // Scripts call these two.
    static void XinNvSheng_Sever() { ask(XinHuoDongGanS::NVShenCiFuId, NvShengVo::Goddess); }
    static void sendYaoShu() { ask(XinHuoDongGanS::YAOQIANSHUId, NvShengVo::Tree); }

private:
    // Asks for the state of the tree or of the goddess, if its activity is running.
    static void ask(int32_t activity, NvShengVo::Type type) {
        if (session<XinHuoDongGanS>().ActivityHave(activity)) SendEvent(Events::send_nvsheng_yaoqianshu_info, type);
    }
};
const Registered<XinNvShenView> nvsheng("nvsheng");
const Offer<&XinNvShenView::XinNvSheng_Sever, &XinNvShenView::sendYaoShu> asksForDraws("XinHuoDongGanS");

}  // namespace
