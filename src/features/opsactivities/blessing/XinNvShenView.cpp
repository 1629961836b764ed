#include "features/opsactivities/blessing/events.h"
#include "features/opsactivities/blessing/messages.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"
#include "script/session.h"

namespace {

// Draws for the lucky, while the server's own activities have them.
struct XinNvShenView : ActivityWindow {
    XinNvShenView() : ActivityWindow("女神赐福", XinHuoDongGanS::Goddess, Events::return_nvshengdata) {}
    // The dots of all its pages are seen, and each page asks only for its own.
    void opened() override {
        ActivityWindow::opened();
        const auto& all = session<XinHuoDongGanS>();
        SendEvent(Events::send_yijiebaozang_info);
        if (all.ActivityHave(XinHuoDongGanS::NVShenCiFuId))
            SendEvent(Events::send_nvsheng_yaoqianshu_info, NvShengVo::Goddess);
        if (all.ActivityHave(XinHuoDongGanS::YAOQIANSHUId))
            SendEvent(Events::send_nvsheng_yaoqianshu_info, NvShengVo::Tree);
    }
};
const Registered<XinNvShenView> nvsheng("nvsheng");

}  // namespace
