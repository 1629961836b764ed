#include "screens/panels/ExchangePage.h"

namespace {

// Words that players collect, sign by sign.
struct XinHeFuJiziDuiView : ExchangePage {
    std::vector<ShownRow> shownRows() const override { return mergeRows(); }
};
const ActivityKind<XinHeFuJiziDuiView> xinHeFuJiziDuiView(17);

}  // namespace
