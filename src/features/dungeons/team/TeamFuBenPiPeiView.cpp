#include "base/text.h"
#include "tuanduipipeizhong_listUI.h"
#include "tuanduipipeizhongUI.h"
#include "velm/OfferRow.h"

namespace {

// Who has been found so far. Nobody tells of them yet, so the dialog waits for its day.
struct TeamFuBenPiPeiListItem : tuanduipipeizhong_listUI {
    void dataSource(int32_t) {
        lab_name.text("");
        lab_zdl.fillIn("0");
    }
};
struct TeamFuBenPiPeiView : tuanduipipeizhongUI {
    TeamFuBenPiPeiView() { list_zd.array<TeamFuBenPiPeiListItem>(std::vector<int32_t>()); }
};
const Registered<TeamFuBenPiPeiView> teamFuBenPiPeiView;
const OfferRow<TeamFuBenPiPeiListItem> foundRow([](const Value&) { return 0; });

}  // namespace
