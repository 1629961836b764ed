#include "screens/panels/ExchangePage.h"

#include "gamedata/events.h"
#include "screens/panels/events.h"
#include "screens/panels/ExchangeItem.h"
#include "velm/OfferRow.h"

namespace {

// Shows a row of the table: "get_condition1" has the ids of the items that the player gives, "get_condition1_num" how
// many of each.
struct ActivityExchange : ExchangeItem {
    void dataSource(const ShownRow& row) {
        std::vector<ItemCount> wanted;
        const Value &items = row.data["get_condition1"], &counts = row.data["get_condition1_num"];
        for (int i = 0; i < static_cast<int>(items.size()); ++i)
            if (items[i].i()) wanted.push_back({items[i].i(), counts[i].i()});
        showExchange(wanted, {row.data["award_items"][0].i(), row.data["award_num"][0].i()},
                     row.limit() ? row.left() : unlimited, row.isDue(), row.order());
    }
};
const OfferRow<ActivityExchange, ShownRow> exchangeRow;

}  // namespace

ExchangePage::ExchangePage() {
    addEvent({Events::upduihuanwashi, Events::return_xinhuodonglist}, &ExchangePage::redraw);
}

void ExchangePage::redraw() {
    introduce(lab_ms, time, true);
    list_dj.array<ActivityExchange>(shownRows());
}
