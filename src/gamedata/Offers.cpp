#include "gamedata/Offers.h"

#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "script/session.h"

namespace {

using All = XinHuoDongGanS;
using State = XinHuoDong::State;

const All& all() { return session<All>(); }
int32_t serverDay() { return DateUtil::kfDayNum() + 1; }

bool isWithin(const Value& range, int32_t value) { return range[0].i() <= value && value <= range[1].i(); }

std::optional<All::Row> rowFor(int32_t id, int32_t value) {
    for (const All::Row& row : all().getOtherHDArr(id))
        if (isWithin(row.row["get_condition1"], value)) return row;
    return std::nullopt;
}

bool isDue(int32_t id, const std::optional<All::Row>& row) {
    return row && all().stateOf(id, row->kindex) == State::Claimable;
}

bool anyLeft(int32_t id, const All::Rows& rows) {
    return any(rows, [&](const All::Row& row) { return isDue(id, row) && Offers::leftOf(id, row) > 0; });
}

// A slot shows one of the offers of the first row: which one, says the slot's state.
bool canBuyInMysteryShop() {
    auto rows = all().getOtherHDArr(All::ShenMiShangId);
    const XinHuoDong* shop = all().getAwartdBySounInd(All::ShenMiShangId);
    return shop && !rows.empty() && any(shop->state, [&](const XinHuoDong::Row& slot) {
               const Value& offer = rows[0].row;
               return shop->countOf(slot.index) < offer["award_num"][slot.value].i() &&
                      MoneyUtil::haveMoenyByType(offer["consume_num"][slot.value].d(),
                                                 offer["consume_item"][slot.value].i(), Silently);
           });
}

// Each turn costs more than the last one.
bool canTurnLuckyWheel() {
    auto rows = all().getOtherHDArr(All::XingYunZPid);
    const XinHuoDong* wheel = all().getAwartdBySounInd(All::XingYunZPid);
    if (!wheel || rows.empty()) return false;
    const Value& first = rows[0].row;
    return MoneyUtil::haveyb(
        first["consume_num"][0].d() + first.d("get_condition1_num") * static_cast<double>(wheel->anum.size()),
        Silently);
}

bool canEnterMaze() {
    return all().ActivityHave(All::ZouMiGongId) && any(all().getOtherHDArr(All::ZouMiGongId), [](const All::Row& row) {
               return all().stateOf(All::ZouMiGongId, row.kindex) != State::Taken &&
                      all().special(All::RechargedToday) >= row.row.i("special_condition");
           });
}

const ActivityRule daily(All::MeiRiTehuiId, [] { return anyLeft(All::MeiRiTehuiId, Offers::getMeiridatas()); });
const ActivityRule today(All::XianShiId, [] { return isDue(All::XianShiId, Offers::XianShiData()); });
const ActivityRule levels(All::DengjiId, [] { return isDue(All::DengjiId, Offers::dengjiGift()); });
const ActivityRule shop(All::ShenMiShangId, canBuyInMysteryShop);
const ActivityRule luckyWheel(All::XingYunZPid, canTurnLuckyWheel);
const ActivityRule maze(All::ZouMiGongId, canEnterMaze);
const ActivityRule ingotWheel(All::ybZhuan, Offers::YBzhuanBoo, Offers::YBzhuanOver);

}  // namespace

All::Rows Offers::getMeiridatas() {
    All::Rows rows = all().getOtherHDArr(All::MeiRiTehuiId), found;
    if (rows.empty()) return {};
    int32_t group = rows.back().row.i("special_condition");
    if (auto now = rowFor(All::MeiRiTehuiId, serverDay())) group = now->row.i("special_condition");
    for (const All::Row& row : rows)
        if (row.row.i("special_condition") == group) found.push_back(row);
    return found;
}

std::optional<All::Row> Offers::XianShiData() { return rowFor(All::XianShiId, serverDay()); }
std::optional<All::Row> Offers::dengjiGift() { return rowFor(All::DengjiId, myself().lvl); }

int32_t Offers::leftOf(int32_t id, const All::Row& row) {
    int32_t own = row.row.i("personal_limit_num"), limit = own ? own : row.row.i("global_limit_num");
    const XinHuoDong* activity = all().getAwartdBySounInd(id);
    return std::max(0, limit - (activity ? activity->countOf(row.kindex) : 0));
}

int32_t Offers::runningWheel() {
    auto rank = [](int32_t id) { return all().isAnyDue(id) ? 3 : !all().isAllTaken(id) ? 2 : all().ActivityHave(id); };
    int32_t first = *std::ranges::max_element(ZhuanPanArrId, {}, rank);
    return all().ActivityHave(first) ? first : 0;
}
bool Offers::ZhuanPanOver() {
    return !any(ZhuanPanArrId, [](int32_t id) { return !all().isAllTaken(id); });
}
bool Offers::ZhuanBooGan() {
    return any(ZhuanPanArrId, [](int32_t id) { return all().isAnyDue(id); });
}

std::optional<Offers::Wheel> Offers::zhuanChangeData(int32_t id) {
    auto rows = all().getOtherHDArr(id);
    const XinHuoDong* wheel = all().getAwartdBySounInd(id);
    if (!wheel || rows.empty()) return std::nullopt;
    std::vector<int32_t> won;
    int32_t due = 0;
    for (const XinHuoDong::Row& row : wheel->state)
        if (row.value > State::Claimable) won.push_back(row.value);
        else if (row.value == State::Claimable) due = row.index;
    const All::Row& next = rows[std::min(won.size(), rows.size() - 1)];
    int32_t ingots = all().special(id == All::XiaoHaoZhuanId ? All::ConsumptionPoints : All::WheelPoints);
    int32_t worth = next.row.i("get_condition1"), total = 0;
    for (const All::Row& row : rows) total += row.row.i("special_condition");
    return Wheel{id, worth ? ingots / worth : 0, next.row.i("special_condition"), total, next, due, std::move(won)};
}

bool Offers::YBzhuanBoo() {
    auto rows = all().getOtherHDArr(All::ybZhuan);
    if (!all().ActivityHave(All::ybZhuan)) return false;
    for (int32_t row : {0, 1})
        if (all().stateOf(All::ybZhuan, row) == State::Claimable) return true;
    return all().special(All::WheelTurns) > 0 || (!rows.empty() && heldOf(rows[0].row.i("get_condition1")) > 0);
}

bool Offers::YBzhuanOver() {
    int32_t last = table("activity_info")[All::ybZhuan].i("time_end");
    return !all().ActivityHave(All::ybZhuan) || (last && DateUtil::openday() + 1 > last);
}
