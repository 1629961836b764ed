/*
 * Holds the steps that pages of activities share: choosing the tab row for a type, listing
 * rewards, buying an item, and drawing claim buttons, prize slots and records of wins. A page gets
 * its rewards from rowsOf and can order them with sortByState. A purchase goes through buyingFrom,
 * which looks the item up in the session's current list before it builds a deal.
 */
#include "features/opsactivities/window/ActivityPage.h"

#include "base/lists.h"
#include "base/text.h"
#include "features/activities/frame/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "screens/Deal.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "velm/ObjFilterUtil.h"
#include "velm/UIButton.h"

#include <limits>

// Finds the smallest range of types that contains `type`.
const ActivityTabRow& ActivityTabs::of(int32_t type) {
    const ActivityTabRow* best = nullptr;
    int32_t bestSize = std::numeric_limits<int32_t>::max();
    for (const auto& [types, row] : all()) {
        auto [first, last] = types;
        bool contains = first <= type && type <= last;
        // The comparison is strict, so of two equally small ranges the first one stays. For type
        // 702, a range from 700 to 710 (size 10) loses to one from 702 to 702 (size 0).
        if (contains && last - first < bestSize) {
            bestSize = last - first;
            best = &row;
        }
    }
    // A type outside all ranges gets the row of `usual`. The table must therefore have a range
    // that contains `usual`, or this call would never end.
    return best ? *best : of(usual);
}

// An item that an activity sells, and what it costs.
struct Ware {
    ItemCount item;
    ActivityCost cost;
};
// The item `cid` at this place. Boards and shops have all items in one row, each with its own cost. Other activities
// have a row for each place, whose items cost the same and are for different classes. Nothing when the item is gone.
static std::optional<Ware> wareAt(const ActivityVO& activity, size_t place, int32_t cid) {
    bool hasOneRow = activity.isDraw();
    // Place 2 means row 0 and cost 2 in a draw, but row 2 and cost 0 elsewhere.
    size_t rowIndex = hasOneRow ? 0 : place, costIndex = hasOneRow ? place : 0;
    if (rowIndex >= activity.itemObjArr.size()) return std::nullopt;
    const ActivityItemOV& row = activity.itemObjArr[rowIndex];
    if (costIndex >= row.costs.size()) return std::nullopt;
    for (size_t i = 0; i < row.items.size(); ++i) {
        bool isAtPlace = !hasOneRow || i == place;
        if (isAtPlace && row.items[i].cid == cid) return Ware{row.items[i], row.costs[costIndex]};
    }
    return std::nullopt;
}

std::vector<ActivityRow> rowsOf(const ActivityVO& activity) {
    std::vector<ActivityRow> rows;
    // The rows share ownership of this copy, which lives on when the session's list is replaced.
    auto copy = std::make_shared<const ActivityVO>(activity);
    // The number is the position in `itemObjArr`, so it still names the right reward after
    // sortByState has reordered the rows.
    for (const ActivityItemOV& row : copy->itemObjArr) rows.push_back({copy, row, static_cast<int32_t>(rows.size())});
    return rows;
}

Asking buyingFrom(int32_t shop, int32_t place, int32_t cid) {
    const ActivityVO* activity = session<ActivityControlS>().withId(shop);
    // A negative place becomes a huge size_t, which the range checks in wareAt turn into
    // "nothing".
    auto ware = activity ? wareAt(*activity, static_cast<size_t>(place), cid) : std::nullopt;
    if (!ware) {
        Alert(Texts::wareHasChanged);
        return Asking();
    }
    // Only draws name their currency in the cost; elsewhere the price is in Yuanbao, whatever
    // `cid` the cost has.
    int32_t currency = activity->isDraw() ? ware->cost.cid : int32_t{MoneyUtil::Yuanbao};
    return Deal{{{currency, ware->cost.count}}, {ware->item}}.buying({Events::GETACTIVITY_AWARD, shop, place});
}

void sortByState(std::vector<ActivityRow>& rows) {
    sortBy(rows, [](const ActivityRow& row) { return ActivityUtil::placeOf(row.state()); });
}

ItemCount firstSuited(const std::vector<ItemCount>& items) {
    for (const ItemCount& item : items)
        if (!ItemUtil::isItemJopOrSex(item.cid)) return item;
    return {};
}

void showPrizes(const std::vector<Basebox*>& slots, const Value& items, const Value& counts) {
    // The shorter list sets the number of steps: 3 items for 5 slots fill the first 3.
    for (int i = 0; i < static_cast<int>(std::min(slots.size(), items.size())); ++i)
        slots[static_cast<size_t>(i)]->show(items[i].i(), counts[i].i(1));
}

void markItems(BaseBoxpanel& slots, const std::vector<int32_t>& won) {
    // Each slot is set, not only the won ones, so marks from an earlier draw go away. A slot
    // without data is unmarked.
    for (Basebox* slot : slots.getitemArr()) slot->itemSelect(slot->data() && has(won, slot->data()->cid));
}

void showClaim(UIButton& button, ActivityUtil::State state) {
    // The enum value is the index, so the order must match `ActivityUtil::State`.
    constexpr const char* labels[] = {"未达成", "领取", "已完成", "已达成"};  // by the state
    bool isClaimable = state == ActivityUtil::Claimable;
    button.label(labels[state]);
    button.disabled(!isClaimable);
    ObjFilterUtil::showEffect(button, isClaimable);
}
void showClaim(UIButton& button, UIBase3D& done, ActivityUtil::State state) {
    showClaim(button, state);
    showIf(state != ActivityUtil::Done, button);
    showIf(state == ActivityUtil::Done, done);
}

void showWin(UILabel& line, const ActivityRecord& record) {
    std::string item = table("item")[record.itemid].s("name");
    // An item without a name in the table gets no count either, so the line doesn't show a bare
    // "x5".
    if (!item.empty()) item += "x" + std::to_string(record.itemnum);
    line.fillIn(record.names, item);
}

std::vector<std::string_view> placeIn(const ActivityVO& activity, size_t place) {
    constexpr std::string_view separator = "&&";  // a name can contain a single &
    std::string_view places = activity.info;
    // For "a|b&&c|d" and place 1, one step leaves "c|d", which is split into "c" and "d". A place
    // past the end leaves an empty text. The resulting views point into `activity.info`, so the
    // activity must outlive them.
    for (size_t skipped = 0; skipped < place && !places.empty(); ++skipped) {
        size_t end = places.find(separator);
        places = end == places.npos ? "" : places.substr(end + separator.size());
    }
    return split(places.substr(0, places.find(separator)), '|');
}

std::string share(int64_t part, int64_t whole) { return std::to_string(part) + "/" + std::to_string(whole); }
