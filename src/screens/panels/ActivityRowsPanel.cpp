#include "screens/panels/ActivityRowsPanel.h"

#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "session/session.h"

int32_t ShownRow::limit() const {
    int32_t own = data.i("personal_limit_num");
    return own ? own : data.i("global_limit_num");
}

const XinHuoDong* ActivityRowsPanel::activity() const { return session<XinHuoDongGanS>().getAwartdBySounInd(hid_); }
const Value& ActivityRowsPanel::info() const { return table("activity_info")[hid_]; }

std::vector<ShownRow> ActivityRowsPanel::rows() const {
    std::vector<ShownRow> all;
    const XinHuoDong* state = activity();
    if (!state) return all;
    for (const auto& [row, index] : session<XinHuoDongGanS>().getOtherHDArr(hid_))
        all.push_back({row, index, state->stateOf(index), state->countOf(index), hid_, ptype_});
    return all;
}

std::vector<ShownRow> ActivityRowsPanel::rowsByState() const {
    std::vector<ShownRow> all = rows();
    constexpr int places[] = {2, 1, 3};
    sortBy(all, [&](const ShownRow& row) { return places[std::clamp(row.state, 0, 2)]; });
    return all;
}
