#include "features/opsactivities/seek/PrizePreview.h"

#include "base/lists.h"
#include "features/opsactivities/seek/messages.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"
#include "yulan_listUI.h"

namespace {

struct Prize {
    FoundItem item;
    bool isBig;
};
struct ActivityType23YuLanListItem : yulan_listUI {
    void dataSource(const Prize& prize) {
        item_0.show(prize.item.itemId, prize.item.itemNum);
        showIf(prize.isBig, dj);
    }
};

Prize prizeOf(int32_t cid, int32_t count, const Value& big) {
    return {{cid, count}, any(big.items(), [=](const Value& item) { return item.i() == cid; })};
}
std::vector<Prize> prizesOf(const Value& row, const Value& big) {
    std::vector<Prize> prizes;
    const Value& items = row["award_item"];
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
        prizes.push_back(prizeOf(items[i].i(), row["award_num"][i].i(1), big));
    return prizes;
}

}  // namespace

void ActivityType23YuLanView::SetDatas(const Value& board) {
    show();
    list_gezi.array<ActivityType23YuLanListItem>(prizesOf(board, board["big_item"]));
}

void ActivityType23YuLanView::setType23Data(const Value& rows) {
    std::vector<Prize> prizes = prizesOf(rows, rows["show_item"]);
    sortBy(prizes, [](const Prize& prize) { return !prize.isBig; });
    show();
    list_gezi.array<ActivityType23YuLanListItem>(std::move(prizes));
}

static const Registered<ActivityType23YuLanView> preview;
static const OfferRow<ActivityType23YuLanListItem> prizeRow([](const Value& told) {
    return prizeOf(told.i("itemId"), told.i("itemnum"), told["bigId"]);
});
static const Offer<&ActivityType23YuLanView::SetDatas, &ActivityType23YuLanView::setType23Data> previewMembers;
