#include "features/opsactivities/blessing/events.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/panels/ActivityWindow.h"
#include "screens/panels/MenuParams.h"

namespace {

// Draws for the lucky, while the server's own activities have them.
struct XinNvShenView : ActivityWindow {
    XinNvShenView() : ActivityWindow("女神赐福", XinHuoDongGanS::Goddess, Events::return_nvshengdata) {}
};
const Registered<XinNvShenView> nvsheng(MenuParams::NVSHENG);

}  // namespace
