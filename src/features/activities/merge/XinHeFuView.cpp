#include "features/activities/merge/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"

namespace {

// The window with the activities of a server that was merged with others (合服).
struct XinHeFuView : ActivityWindow {
    XinHeFuView() : ActivityWindow("合服活动", XinHuoDongGanS::Merge, Events::return_hefuawarddata) {}
};
const Registered<XinHeFuView> hefu("hefu");

}  // namespace
