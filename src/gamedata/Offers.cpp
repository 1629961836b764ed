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

// Returns the row of the activity `id` whose range contains `value`, which is a day or a level. Empty if there is none.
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

// Whether the player can buy something in the mystery shop now. The first row of the activity contains lists of all
// offers. The shop shows some of them in its slots, and the state of a slot is the index of the offer in these lists.
bool canBuyInMysteryShop() {
    auto rows = all().getOtherHDArr(All::ShenMiShangId);
    const XinHuoDong* shop = all().getAwartdBySounInd(All::ShenMiShangId);
    if (!shop || rows.empty()) return false;
    const Value& offers = rows[0].row;
    return any(shop->state, [&](const XinHuoDong::Row& slot) {
        int32_t offer = slot.value;
        bool isLeft = shop->countOf(slot.index) < offers["award_num"][offer].i();
        double price = offers["consume_num"][offer].d();
        return isLeft && MoneyUtil::haveMoenyByType(price, offers["consume_item"][offer].i(), Silently);
    });
}

// Whether the player has enough ingots for the next turn of the lucky wheel. The price rises with each turn.
bool canTurnLuckyWheel() {
    auto rows = all().getOtherHDArr(All::XingYunZPid);
    const XinHuoDong* wheel = all().getAwartdBySounInd(All::XingYunZPid);
    if (!wheel || rows.empty()) return false;
    const Value& first = rows[0].row;
    auto turns = static_cast<double>(wheel->anum.size());
    double price = first["consume_num"][0].d() + first.d("get_condition1_num") * turns;
    return MoneyUtil::haveyb(price, Silently);
}

bool canEnterMaze() {
    if (!all().ActivityHave(All::ZouMiGongId)) return false;
    return any(all().getOtherHDArr(All::ZouMiGongId), [](const All::Row& row) {
        bool isTaken = all().stateOf(All::ZouMiGongId, row.kindex) == State::Taken;
        return !isTaken && all().special(All::RechargedToday) >= row.row.i("special_condition");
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
    int32_t limit = row.row.i("personal_limit_num");
    if (!limit) limit = row.row.i("global_limit_num");
    const XinHuoDong* activity = all().getAwartdBySounInd(id);
    int32_t taken = activity ? activity->countOf(row.kindex) : 0;
    return std::max(0, limit - taken);
}

int32_t Offers::runningWheel() {
    enum Rank { NotRunning, Finished, HasPrizes, PrizeWaits };
    auto rank = [](int32_t id) {
        if (all().isAnyDue(id)) return PrizeWaits;
        if (!all().isAllTaken(id)) return HasPrizes;
        return all().ActivityHave(id) ? Finished : NotRunning;
    };
    int32_t first = *std::ranges::max_element(ZhuanPanArrId, {}, rank);
    return all().ActivityHave(first) ? first : 0;
}
bool Offers::ZhuanPanOver() {
    return !any(ZhuanPanArrId, [](int32_t id) { return !all().isAllTaken(id); });
}
bool Offers::ZhuanBooGan() {
    return any(ZhuanPanArrId, [](int32_t id) { return all().isAnyDue(id); });
}

// Returns the state of a wheel of fortune. Each turn costs points, and each prize can be won once.
std::optional<Offers::Wheel> Offers::zhuanChangeData(int32_t id) {
    auto rows = all().getOtherHDArr(id);
    const XinHuoDong* progress = all().getAwartdBySounInd(id);
    if (!progress || rows.empty()) return std::nullopt;
    Wheel wheel{.id = id};
    for (const XinHuoDong::Row& row : progress->state) {  // the state of a taken prize is the id of the item
        if (row.value > State::Claimable) wheel.won.push_back(row.value);
        else if (row.value == State::Claimable) wheel.due = row.index;
    }
    wheel.next = rows[std::min(wheel.won.size(), rows.size() - 1)];
    wheel.price = wheel.next.row.i("special_condition");
    for (const All::Row& row : rows) wheel.total += row.row.i("special_condition");
    // The player gets a point for each `ingotsPerPoint` ingots that he has bought. For one of the wheels it counts how
    // many he has spent.
    int32_t ingots = all().special(id == All::XiaoHaoZhuanId ? All::ConsumptionPoints : All::WheelPoints);
    int32_t ingotsPerPoint = wheel.next.row.i("get_condition1");
    wheel.points = ingotsPerPoint ? ingots / ingotsPerPoint : 0;
    return wheel;
}

bool Offers::YBzhuanBoo() {
    if (!all().ActivityHave(All::ybZhuan)) return false;
    for (int32_t row : {0, 1})
        if (all().stateOf(All::ybZhuan, row) == State::Claimable) return true;
    if (all().special(All::IngotPool) > 0) return true;
    auto rows = all().getOtherHDArr(All::ybZhuan);
    return !rows.empty() && heldOf(rows[0].row.i("get_condition1")) > 0;  // he has a ticket for a turn
}

bool Offers::YBzhuanOver() {
    int32_t last = table("activity_info")[All::ybZhuan].i("time_end");
    return !all().ActivityHave(All::ybZhuan) || (last && DateUtil::openday() + 1 > last);
}
