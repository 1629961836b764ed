#include "features/draws/recharge/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityGroupPage.h"

namespace {

// What those get who recharge again and again: a page of the window of privileges.
class ZanZhuChongzhiView : public ActivityGroupPage {
public:
    ZanZhuChongzhiView() : ActivityGroupPage(XinHuoDongGanS::Sponsor, Events::zanzhuchongzhi_info) {}
    void startOver() override { menu_.clears(); }
    void dataSource(const Value&) override { showGroup(); }
};
const Registered<ZanZhuChongzhiView> zanZhuChongzhiView;

}  // namespace
