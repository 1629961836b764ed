#include "features/activities/merge/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"

namespace {

// Celebrates that the server was joined with others.
struct XinHeFuView : ActivityWindow {
    XinHeFuView() : ActivityWindow("合服活动", XinHuoDongGanS::Merge, Events::return_hefuawarddata) {}
};
const Registered<XinHeFuView> hefu("hefu");

}  // namespace
