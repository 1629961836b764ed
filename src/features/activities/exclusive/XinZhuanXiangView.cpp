#include "gamedata/XinHuoDongGanS.h"
#include "nvshencifu_diUI.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/panels/ActivityPanel.h"

namespace {

// Activities for the few: a page of the window of artifacts.
class XinZhuanXiangView : public nvshencifu_diUI, public ActivityPanel {
public:
    XinZhuanXiangView() {
        addEvent("return_xinhuodonglist", [this] { menu_.refresh(); });
    }
    void setDate(int32_t hid, int32_t) override {
        menu_.show(XinHuoDongGanS::Exclusive, true);
        showIf(menu_.isEmpty(), zanwu);
        if (hid) menu_.select(hid);
    }
    void returnAward(int32_t, int32_t, bool) override {}
    void clears() override { menu_.clears(); }

private:
    ActivityMenu menu_{btnbox, page, "return_zhuanxiangdata"};
};
const Registered<XinZhuanXiangView> entered;

}  // namespace
