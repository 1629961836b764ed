#include "screens/panels/ExchangePage.h"

namespace {

// The page on which the player exchanges collected characters (集字) for rewards after the server was merged.
struct XinHeFuJiziDuiView : ExchangePage {
    std::vector<ShownRow> shownRows() const override { return mergeRows(); }
};
const ActivityKind<XinHeFuJiziDuiView> xinHeFuJiziDuiView(17);

}  // namespace
