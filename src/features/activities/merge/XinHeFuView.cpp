#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"

namespace {

// Celebrates that the server was joined with others.
struct XinHeFuView : ActivityWindow {
    XinHeFuView() : ActivityWindow("合服活动", XinHuoDongGanS::Merge, "return_hefuawarddata") {
        addEvent("return_hefuxinlist", [this] { menu_.refresh(); });
    }
};
const Registered<XinHeFuView> hefu("hefu");

}  // namespace
