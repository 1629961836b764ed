#include "features/activities/merge/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"
#include "screens/panels/events.h"

namespace {

// Celebrates that the server was joined with others.
struct XinHeFuView : ActivityWindow {
    XinHeFuView() : ActivityWindow("合服活动", XinHuoDongGanS::Merge, Events::return_hefuawarddata) {
        // Its pages wait for the usual one.
        addEvent(Events::return_hefuxinlist, [] { SendEvent(Events::return_xinhuodonglist); });
    }
};
const Registered<XinHeFuView> hefu("hefu");

}  // namespace
