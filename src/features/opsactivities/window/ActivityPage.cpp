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

const ActivityTabRow& ActivityTabs::of(int32_t type) {
    const ActivityTabRow* best = nullptr;
    int32_t fewest = std::numeric_limits<int32_t>::max();
    for (const auto& [types, row] : all())
        if (types.first <= type && type <= types.second && types.second - types.first < fewest) {
            fewest = types.second - types.first;
            best = &row;
        }
    return best ? *best : of(usual);
}

// Some have a row for each thing, which may differ by class; others have all things in one.
struct Ware {
    ItemCount item;
    ActivityCost cost;
};
static std::optional<Ware> wareAt(const ActivityVO& activity, size_t place, int32_t cid) {
    const auto& rows = activity.itemObjArr;
    size_t row = activity.isDraw() ? 0 : place, cost = activity.isDraw() ? place : 0;
    if (row >= rows.size() || cost >= rows[row].costs.size()) return std::nullopt;
    for (size_t i = 0; i < rows[row].items.size(); ++i)
        if (rows[row].items[i].cid == cid && (!activity.isDraw() || i == place))
            return Ware{rows[row].items[i], rows[row].costs[cost]};
    return std::nullopt;
}

std::vector<ActivityRow> rowsOf(const ActivityVO& activity) {
    std::vector<ActivityRow> rows;
    auto kept = std::make_shared<const ActivityVO>(activity);
    for (const ActivityItemOV& row : kept->itemObjArr) rows.push_back({kept, row, static_cast<int32_t>(rows.size())});
    return rows;
}

Asking buyingFrom(int32_t shop, int32_t place, int32_t cid) {
    const ActivityVO* activity = session<ActivityControlS>().withId(shop);
    auto ware = activity ? wareAt(*activity, static_cast<size_t>(place), cid) : std::nullopt;
    if (!ware) {
        Alert(Texts::wareHasChanged);
        return Asking();
    }
    Price price{activity->isDraw() ? ware->cost.cid : int32_t{MoneyUtil::Yuanbao}, ware->cost.count};
    return Deal{{price}, {ware->item}}.buying({Events::GETACTIVITY_AWARD, shop, place});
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
    for (int i = 0; i < static_cast<int>(std::min(slots.size(), items.size())); ++i)
        slots[static_cast<size_t>(i)]->show(items[i].i(), counts[i].i(1));
}

void markItems(BaseBoxpanel& slots, const std::vector<int32_t>& won) {
    for (Basebox* slot : slots.getitemArr()) slot->itemSelect(slot->data() && has(won, slot->data()->cid));
}

void showClaim(UIButton& button, ActivityUtil::State state) {
    constexpr const char* labels[] = {"未达成", "领取", "已完成", "已达成"};
    button.label(labels[state]);
    button.disabled(state != ActivityUtil::Claimable);
    ObjFilterUtil::showEffect(button, state == ActivityUtil::Claimable);
}
void showClaim(UIButton& button, UIBase3D& done, ActivityUtil::State state) {
    showClaim(button, state);
    showIf(state != ActivityUtil::Done, button);
    showIf(state == ActivityUtil::Done, done);
}

void showWin(UILabel& line, const ActivityRecord& record) {
    std::string item = table("item")[record.itemid].s("name");
    if (!item.empty()) item += "x" + std::to_string(record.itemnum);
    line.fillIn(record.names, item);
}

std::vector<std::string_view> placeIn(const ActivityVO& activity, size_t place) {
    constexpr std::string_view between = "&&";  // a name may have one of them
    std::string_view left = activity.info;
    for (; place && !left.empty(); --place) {
        size_t end = left.find(between);
        left = end == left.npos ? "" : left.substr(end + between.size());
    }
    return split(left.substr(0, left.find(between)), '|');
}

std::string share(int64_t part, int64_t whole) { return std::to_string(part) + "/" + std::to_string(whole); }
