#include "base/text.h"
#include "tuanduipipeizhong_listUI.h"
#include "tuanduipipeizhongUI.h"
#include "velm/OfferRow.h"

namespace {

// A window with the players who were found for a team. The server doesn't send them yet, so the window isn't used.
struct TeamFuBenPiPeiListItem : tuanduipipeizhong_listUI {
    void dataSource(int32_t) {
        nameLabel.text("");
        powerLabel.fillIn("0");
    }
};
struct TeamFuBenPiPeiView : tuanduipipeizhongUI {
    TeamFuBenPiPeiView() { playersList.array<TeamFuBenPiPeiListItem>(std::vector<int32_t>()); }
};
const Registered<TeamFuBenPiPeiView> teamFuBenPiPeiView;
const OfferRow<TeamFuBenPiPeiListItem> foundRow([](const Value&) { return 0; });

}  // namespace
