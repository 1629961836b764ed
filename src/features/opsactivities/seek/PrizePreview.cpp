/*
 * Builds a list of prizes from table columns and shows it in the preview window. Both methods of
 * the view get their list from prizesOf, and differ in the column that names the grand prizes and
 * in the order of the list. Records that reach prizeRow go through the same prizeOf, so the grand
 * mark follows one rule everywhere.
 */
#include "features/opsactivities/seek/PrizePreview.h"

#include "base/lists.h"
#include "features/opsactivities/seek/messages.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "yulan_listUI.h"

namespace {

struct Prize {
    FoundItem item;
    bool isGrand;
};
struct ActivityType23YuLanListItem : yulan_listUI {
    void dataSource(const Prize& prize) {
        prizeSlot.show(prize.item.itemId, prize.item.itemNum);
        showIf(prize.isGrand, grandPrizeLabel);
    }
};

// `grandPrizes` is a list of item ids.
Prize prizeOf(int32_t cid, int32_t count, const Value& grandPrizes) {
    bool isGrand = any(grandPrizes.items(), [=](const Value& item) { return item.i() == cid; });
    return {{cid, count}, isGrand};
}
std::vector<Prize> prizesOf(const Value& row, const Value& grandPrizes) {
    std::vector<Prize> prizes;
    const Value &items = row["award_item"], &counts = row["award_num"];
    // The length of "award_item" sets the number of prizes, and the count is read at the same
    // index.
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
        prizes.push_back(prizeOf(items[i].i(), counts[i].i(1), grandPrizes));
    return prizes;
}
const OfferRow<ActivityType23YuLanListItem> prizeRow([](const Value& record) {
    return prizeOf(record.i("itemId"), record.i("itemnum"), record["bigId"]);
});

}  // namespace

void ActivityType23YuLanView::SetDatas(const Value& board) {
    show();
    prizeList.array<ActivityType23YuLanListItem>(prizesOf(board, board["big_item"]));
}

void ActivityType23YuLanView::setType23Data(const Value& rows) {
    std::vector<Prize> prizes = prizesOf(rows, rows["show_item"]);
    // The key is false for a grand prize, and false sorts before true, so grand prizes come first.
    sortBy(prizes, [](const Prize& prize) { return !prize.isGrand; });
    show();
    prizeList.array<ActivityType23YuLanListItem>(std::move(prizes));
}

static const Registered<ActivityType23YuLanView> preview;
static const Offer<&ActivityType23YuLanView::SetDatas, &ActivityType23YuLanView::setType23Data> previewMembers;
