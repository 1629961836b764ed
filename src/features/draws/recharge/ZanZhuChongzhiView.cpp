#include "features/draws/recharge/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityGroupPage.h"

namespace {

// A page in the window of privileges, with the activities for players who buy ingots again and again.
class ZanZhuChongzhiView : public ActivityGroupPage {
public:
    ZanZhuChongzhiView() : ActivityGroupPage(XinHuoDongGanS::Sponsor, Events::zanzhuchongzhi_info) {}
    void startOver() override { menu_.clears(); }
    void dataSource(const Value&) override { showGroup(); }
};
const Registered<ZanZhuChongzhiView> zanZhuChongzhiView;

}  // namespace
