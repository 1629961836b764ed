#include "features/activities/exclusive/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityGroupPage.h"
#include "screens/panels/ActivityPanel.h"
#include "script/Offer.h"

namespace {

// Activities for the few: a page of the window of artifacts.
class XinZhuanXiangView : public ActivityGroupPage, public ActivityPanel {
public:
    XinZhuanXiangView() : ActivityGroupPage(XinHuoDongGanS::Exclusive, Events::return_zhuanxiangdata) {}
    void setDate(int32_t hid, int32_t) override { showGroup(hid, true); }
    void dataSource(const Value& hid) override { showGroup(hid.i(), true); }  // a window of scripts chooses it
    void clears() override { menu_.clears(); }
};
const Registered<XinZhuanXiangView> xinZhuanXiangView;
const OfferMember clearsPane("cleartPane", &XinZhuanXiangView::clears);

}  // namespace
