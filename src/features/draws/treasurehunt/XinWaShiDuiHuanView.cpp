#include "screens/panels/ExchangePage.h"

namespace {

// The page on which the player exchanges stones that he has found in the mine for rewards.
struct XinWaShiDuiHuanView : ExchangePage {};
const ActivityKind<XinWaShiDuiHuanView> xinWaShiDuiHuanView(12);

}  // namespace
