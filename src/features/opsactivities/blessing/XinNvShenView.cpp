#include "features/opsactivities/blessing/events.h"
#include "features/opsactivities/blessing/messages.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"
#include "script/Offer.h"

namespace {

// Draws for the lucky, while the server's own activities have them.
struct XinNvShenView : ActivityWindow {
    XinNvShenView() : ActivityWindow("女神赐福", XinHuoDongGanS::Goddess, Events::return_nvshengdata) {}
    // The dots of all its pages are seen, and each page asks only for its own.
    void opened() override {
        ActivityWindow::opened();
        SendEvent(Events::send_yijiebaozang_info);
        XinNvSheng_Sever();
        sendYaoShu();
    }
    static void XinNvSheng_Sever() { ask(XinHuoDongGanS::NVShenCiFuId, NvShengVo::Goddess); }
    static void sendYaoShu() { ask(XinHuoDongGanS::YAOQIANSHUId, NvShengVo::Tree); }

private:
    static void ask(int32_t activity, NvShengVo::Type type) {
        if (session<XinHuoDongGanS>().ActivityHave(activity)) SendEvent(Events::send_nvsheng_yaoqianshu_info, type);
    }
};
const Registered<XinNvShenView> nvsheng("nvsheng");
const Offer<&XinNvShenView::XinNvSheng_Sever, &XinNvShenView::sendYaoShu> asksForDraws("XinHuoDongGanS");

}  // namespace
