#include "screens/panels/ExchangePage.h"

namespace {

// What miners dig up, for something better.
struct XinWaShiDuiHuanView : ExchangePage {};
const ActivityKind<XinWaShiDuiHuanView> xinWaShiDuiHuanView(12);

}  // namespace
