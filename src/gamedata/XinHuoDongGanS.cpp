#include "gamedata/XinHuoDongGanS.h"

#include "base/lists.h"
#include "base/maps.h"
#include "base/number.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"

// Whether the player has taken all rewards of an activity, including those of other days.
static bool isTakenOnAllDays(const XinHuoDong& activity) {
    auto rows = static_cast<int32_t>(table("other_activity")[activity.hdId].size());
    for (int32_t row = 0; row < rows; ++row)
        if (activity.stateOf(row) < XinHuoDong::Taken) return false;
    return true;
}

XinHuoDongGanS::XinHuoDongGanS() {
    std::map<int32_t, std::vector<std::pair<double, int32_t>>> sorted;
    for (const auto& row : table("activity_info").fields())
        sorted[row.value.i("panel_type")].emplace_back(row.value.d("sort"), toInt(toNumber(row.name())));
    for (auto& [panelType, activities] : sorted) {
        std::ranges::stable_sort(activities, {}, &std::pair<double, int32_t>::first);
        for (const auto& [place, id] : activities) objDic_[panelType].push_back(id);
    }
}

const std::vector<int32_t>& XinHuoDongGanS::getHDArr(int32_t panelType) const { return valueIn(objDic_, panelType); }

// The rows of some activities are only used on some days of the server. Then those for today are returned. After the
// last day that the table contains, the rows for that day are used.
XinHuoDongGanS::Rows XinHuoDongGanS::getOtherHDArr(int32_t id) const {
    Rows all, ofToday, ofLastDay;
    int32_t today = DateUtil::Mydays();
    int32_t lastDay = 0;
    for (const Value& row : table("other_activity")[id].items()) {
        all.push_back({row, static_cast<int32_t>(all.size())});
        int32_t from = row["kf_day"][0].i(), to = row["kf_day"][1].i();
        if (from <= today && today <= to) ofToday.push_back(all.back());
        if (to > lastDay) {
            lastDay = to;
            ofLastDay.clear();
        }
        if (to == lastDay) ofLastDay.push_back(all.back());
    }
    bool hasDays = !all.empty() && all[0].row["kf_day"].size();
    if (!hasDays) return all;
    return ofToday.empty() ? ofLastDay : ofToday;
}

XinHuoDongGanS::Rows XinHuoDongGanS::ChangeHeFu(const Rows& rows, int32_t merge) {
    auto mergeOf = [](const Row& row) { return row.row.i("special_condition"); };
    int32_t last = 0;
    for (const Row& row : rows) last = std::max(last, mergeOf(row));
    Rows found;
    for (const Row& row : rows)
        if (mergeOf(row) == std::min(merge, last)) found.push_back(row);
    return found;
}

bool XinHuoDongGanS::isOpenOrHefu(int32_t id) { return table("activity_info")[id].i("time_type") == SinceMerge; }

const Value& XinHuoDongGanS::getQianDaoVo(int32_t cycle) { return table("sign_in")[cycle]; }

const XinHuoDong* XinHuoDongGanS::getAwartdBySounInd(int32_t id) const { return findIn(awarDic_, id); }

const XinHuoDongGanS::Ranking* XinHuoDongGanS::getRanks(int32_t id) const { return findIn(rankDic_, id); }

int32_t XinHuoDongGanS::special(int32_t key, int32_t otherwise) const {
    int32_t known = valueIn(teshu, key);
    return known > 0 ? known : otherwise;
}

bool XinHuoDongGanS::sateByHid(int32_t id) const {
    if (!ActivityHave(id) || seen_.contains(id)) return false;
    auto rule = ActivityRule::find(id);
    return rule && rule->hasDot ? rule->hasDot() : isAnyDue(id);
}

int32_t XinHuoDongGanS::stateOf(int32_t id, int32_t row) const {
    const XinHuoDong* activity = getAwartdBySounInd(id);
    return activity ? activity->stateOf(row) : XinHuoDong::NotYet;
}

bool XinHuoDongGanS::isAnyDue(int32_t id) const {
    const XinHuoDong* activity = getAwartdBySounInd(id);
    if (!activity) return false;
    return any(getOtherHDArr(id), [activity](const Row& row) {
        // Some rewards can only be taken a limited number of times: by all players together, or by each player.
        // countOf() returns how often that has happened.
        int32_t limit = row.row.i("global_limit_num");
        if (!limit) limit = row.row.i("personal_limit_num");
        bool isUsedUp = limit && activity->countOf(row.kindex) >= limit;
        return !isUsedUp && activity->stateOf(row.kindex) == XinHuoDong::Claimable;
    });
}

bool XinHuoDongGanS::isAllTaken(int32_t id) const {
    if (!ActivityHave(id)) return true;
    return !any(getOtherHDArr(id), [&](const Row& row) { return stateOf(id, row.kindex) < XinHuoDong::Taken; });
}

bool XinHuoDongGanS::hasDot(int32_t panelType) const {
    return any(getHDArr(panelType), [&](int32_t id) { return sateByHid(id); });
}

bool XinHuoDongGanS::isActivityOver(int32_t id) const {
    if (!ActivityHave(id)) return true;
    auto rule = ActivityRule::find(id);
    if (rule && rule->isOver) return rule->isOver();
    if (id == tehuiId || id == tehuiId2) return isTakenOnAllDays(*getAwartdBySounInd(id));
    // The activities that end for the player when he has taken all their rewards of today. All other activities last
    // until the server ends them.
    constexpr int32_t untilTaken[] = {denglujl, leijiCZId, leijiCZId2, ShiZhuanGouId, expfaZhengId, ChongZhiQianDaoId};
    return has(untilTaken, id) && isAllTaken(id);
}

bool XinHuoDongGanS::ActByTypeOver(int32_t panelType) const {
    return !any(getHDArr(panelType), [&](int32_t id) { return ActivityHave(id); });
}

void XinHuoDongGanS::sendDatas(int32_t id, int32_t row, int32_t panelType) {
    SendEvent(Events::send_hdawarddata, id, row, panelType);
}
