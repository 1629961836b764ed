/*
 * Lists the drops in jilurr, one row for each, or shows a label when there are none. The list is
 * filled in opened(), so a later drop doesn't appear in it by itself.
 */
#include "features/draws/talismans/DabaoData.h"
#include "gamedata/DateUtil.h"
#include "screens/widgets/TapAway.h"
#include "script/session.h"
#include "velm/OfferRow.h"
#include "xingyundabaoUI.h"
#include "xydb_listUI.h"

namespace {

constexpr int32_t packNames = 215523;

struct DabaoItem1 : xydb_listUI {
    void dataSource(const Talismans::Drop& drop) {
        // The names count from 1. Without the lower bound, a 0 would become a huge index in the
        // cast below.
        int32_t packName = std::max(1, session<DabaoData>().showbaodata(drop.type).i("dabao_name"));
        // Widened first, because seconds such as 1700000000 times 1000 don't fit into 32 bits.
        timeLabel.fillIn(DateUtil::getTimeFormat3(int64_t{drop.times} * 1000));
        recordLabel.fillIn(table("robot")[drop.moster].s("name"),
                           languageList(packNames, static_cast<size_t>(packName) - 1),
                           table("item")[drop.item].s("name"), drop.nums);
    }
};

const OfferRow<DabaoItem1, Talismans::Drop> dropRow;

// The window with the lucky packs that monsters have dropped today.
struct DabaoJiluView : TapAway<xingyundabaoUI> {
    void opened() override {
        const auto& state = session<DabaoData>().XingDabao;
        std::vector<Talismans::Drop> drops;
        if (state) drops = state->jilurr;
        showIf(drops.empty(), noRecordsLabel);
        recordList.array<DabaoItem1>(std::move(drops));
    }
};

}  // namespace

void showPackRecords() { session<DabaoJiluView>().show(); }
