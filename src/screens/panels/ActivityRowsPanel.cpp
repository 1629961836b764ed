#include "screens/panels/ActivityRowsPanel.h"

#include "base/lists.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemUtil.h"
#include "screens/panels/ActivityTime.h"
#include "screens/texts.h"
#include "script/session.h"
#include "script/shapes.h"
#include "velm/UILabel.h"

int32_t ShownRow::limit() const {
    int32_t own = data.i("personal_limit_num");
    return own ? own : data.i("global_limit_num");
}

std::string ShownRow::part(size_t place) const {
    std::string all = data.s("special_condition_desc");
    auto parts = split(all, ',');
    return place < parts.size() ? std::string(parts[place]) : "";
}

// Makes the question before the player takes the reward of this row for a price. If the row has changed since it was
// shown, the player is told so, and there is no question.
Asking ShownRow::asking(const std::string& words, const Price& price) const {
    const XinHuoDong* activity = session<XinHuoDongGanS>().getAwartdBySounInd(hid);  // null when it has ended
    bool isUnchanged = activity && activity->stateOf(static_cast<int32_t>(index)) == state;
    if (!isUnchanged) {
        alertLanguage(Texts::ended);
        return Asking();
    }
    Deal deal{{price}};
    for (const Value& cid : data["award_items"].items()) {
        bool isForOthers = ItemUtil::isItemJopOrSex(cid.i());  // another class or gender: the player doesn't get it
        if (!isForOthers) deal.brings.push_back({cid.i(), 1});
    }
    return deal.asking(words, order());
}

Value ShownRow::make() const {
    return Value::object({{"data", data},
                          {"index", static_cast<int32_t>(index)},
                          {"state", state},
                          {"numd", count},
                          {"hid", hid},
                          {"ptype", ptype}});
}
// Reads a row that a script passes. That is either a record from make(), or the row of the table, into which the script
// has written the index and the state.
static const ScriptShape<ShownRow> shownRow(nullptr, [](const ScriptValue& given) -> ShownRow {
    Value row = toValue(given), data = row["data"].isNull() ? row : row["data"];
    int32_t index = std::max(0, row.i("index"));
    return {
        data, RowNumber{index}, row.i("state"), row.i("numd", row.i("nums")), row.i("hid", row.i("id")), row.i("ptype"),
        index};
});

static std::vector<ShownRow> shownRows(const XinHuoDongGanS::Rows& some, int32_t hid, int32_t ptype) {
    std::vector<ShownRow> all;
    const XinHuoDong* state = session<XinHuoDongGanS>().getAwartdBySounInd(hid);
    if (!state) return all;
    for (const auto& [row, index] : some)
        all.push_back({row, RowNumber{index}, state->stateOf(index), state->countOf(index), hid, ptype,
                       static_cast<int32_t>(all.size())});
    return all;
}
std::vector<ShownRow> activityRows(int32_t hid, int32_t ptype) {
    return shownRows(session<XinHuoDongGanS>().getOtherHDArr(hid), hid, ptype);
}

const XinHuoDong* ActivityRowsPanel::activity() const { return session<XinHuoDongGanS>().getAwartdBySounInd(hid_); }
const Value& ActivityRowsPanel::info() const { return table("activity_info")[hid_]; }

std::optional<ShownRow> ActivityRowsPanel::introduce(UILabel& about, UILabel& time, bool withClock) const {
    about.text(info().s("activity_desc"));
    time.text(activityTime(hid_, withClock));
    std::vector<ShownRow> all = rows();
    return all.empty() ? std::nullopt : std::optional(all[0]);
}
std::vector<ShownRow> ActivityRowsPanel::mergeRows() const { return rows(session<XinHuoDongGanS>().mergeRows(hid_)); }

std::vector<ShownRow> ActivityRowsPanel::rows(const XinHuoDongGanS::Rows& some) const {
    return shownRows(some, hid_, ptype_);
}

std::vector<ShownRow> ActivityRowsPanel::byState(std::vector<ShownRow> rows) {
    constexpr int order[] = {2, 1, 3};  // of NotYet, Claimable and Taken
    sortBy(rows, [&](const ShownRow& row) { return order[std::clamp(row.state, 0, 2)]; });
    return rows;
}
