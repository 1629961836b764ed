#include "features/activities/exclusive/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityGroupPage.h"
#include "screens/panels/ActivityPanel.h"
#include "script/Offer.h"

namespace {

// The activities of the group "Exclusive", as a page in the window of the artifacts.
class XinZhuanXiangView : public ActivityGroupPage, public ActivityPanel {
public:
    XinZhuanXiangView() : ActivityGroupPage(XinHuoDongGanS::Exclusive, Events::return_zhuanxiangdata) {}
    void setDate(int32_t hid, int32_t) override { showGroup(hid, true); }
    void dataSource(const Value& hid) override { showGroup(hid.i(), true); }  // called by windows of scripts
    void clears() override { menu_.clears(); }
};
const Registered<XinZhuanXiangView> xinZhuanXiangView;
const OfferMember clearPane("cleartPane", &XinZhuanXiangView::clears);

}  // namespace
