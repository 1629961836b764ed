// What the operator runs for some days: what of it there is today, and how far each player is.
#include "Operations.h"
#include "features/opsactivities/window/messages.h"
#include "world/replication/events.h"

#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnCommand.h"
#include "Rings.h"

namespace demo {

namespace operated {

bool isRunning(const Server& server, const Value& activity) {
    return activity["days"][0].i() <= server.day() && server.day() <= activity["days"][1].i();
}

int32_t progressOf(const Role& role, const Value& activity) {
    const auto& own = role.get<Effort>();
    std::string_view counted = activity["counts"].view();
    return counted == "kills"     ? own.kills
           : counted == "charged" ? own.chargedInAll()
           : counted == "spent"   ? own.spent
           : counted == "rings"   ? ringLevel(role)
                                  : role.record.lvl;
}

template <class Item> std::vector<Item> listOf(const Value& rows) {
    std::vector<Item> items;
    for (const Value& row : rows.items()) {
        items.push_back({row[0].i(), row[1].i(1)});
        if constexpr (requires { items[0].price; }) items.back().price = row[2].i();
    }
    return items;
}

// Some of what its row has lies on a board or in a shop.
void layOut(Effort& effort, ActivityVO& activity) {
    ActivityItemOV& board = activity.itemObjArr[0];
    size_t places = activity.type == ActivityVO::Shop ? 10 : activity.type == ActivityVO::Stars ? 10 : 20;
    std::vector<int32_t>& laid = effort.laid[activity.id];
    bool isKnown = std::ranges::all_of(laid, [&](int32_t place) { return place < std::ssize(board.items); });
    if (laid.empty() || !isKnown) laid = pickSome(board.items.size(), places);
    ActivityItemOV all = board;
    board.items.clear();
    if (activity.type == ActivityVO::Shop) board.costs.clear();
    for (int32_t place : laid) {
        board.items.push_back(all.items.at(static_cast<size_t>(place)));
        if (activity.type == ActivityVO::Shop) board.costs.push_back(all.costs.at(static_cast<size_t>(place)));
    }
}

// Of a board or a shop there is one row. Each day there is something new, but on the board that gives its first draw of
// the day for nothing.
void showBoard(Role& role, ActivityVO& activity) {
    if (!activity.isDraw() || activity.itemObjArr.empty()) return;
    auto& effort = role.get<Effort>();
    ActivityItemOV& board = activity.itemObjArr[0];
    bool isLottery = activity.type == ActivityVO::Lottery,
         isDrawnToday = effort.freeDay[activity.id] == role.server.date();
    int32_t& day = effort.laidDay[activity.id];
    if (role.server.updateDay(day) && !isLottery) effort.clear(activity.id);
    layOut(effort, activity);
    board.bought = effort.drawn[activity.id];
    board.info3 = operations()[activity.id].i("refresh");
    board.myNum = static_cast<int32_t>(board.bought.size());
    board.actNum = isLottery ? isDrawnToday : Server::startOf(role.server.date() + 1);
}

// Some rows ask for more than one number.
void showDays(const Effort& own, int32_t type, ActivityItemOV& row) {
    int32_t days = own.daysWith(row.info1);
    if (type == ActivityVO::RechargeDays) row.myInfo2 = days;
    if (type == ActivityVO::DailyRecharge) {
        row.info1 *= 100;  // this one is told in hundredths
        row.myInfo2 = days >= row.info2;
        row.myInfo1 = row.myInfo2 * row.info1;
    }
    if (type == ActivityVO::Outfits || type == ActivityVO::SpecialSkill) row.myInfo2 = row.myInfo1 >= row.info1;
}

struct Ranked {
    int32_t amount = 0;
    int64_t id = 0;
    std::string name;
};
// Everybody who has enough of it, and heroes of other servers.
std::vector<Ranked> rank(Server& server, const Value& activity) {
    std::vector<Ranked> all;
    int32_t least = std::max(activity["rows"][0].i("need2"), 1);
    for (const Value& rival : activity["rivals"].items()) all.push_back({rival[2].i(), rival[1].i(), rival[0].s()});
    server.accounts.eachRole([&](Role& role) {
        int32_t amount = progressOf(role, activity);
        if (amount >= least) all.push_back({amount, role.record.id, role.record.nickname});
    });
    std::ranges::stable_sort(all, std::greater(), &Ranked::amount);
    return all;
}

void showRanking(Role& role, const Value& row, ActivityVO& activity) {
    std::vector<Ranked> all = rank(role.server, row);
    auto own = std::ranges::find(all, role.record.id, &Ranked::id);
    auto place = own == all.end() ? 0 : static_cast<int32_t>(own - all.begin()) + 1;
    activity.award = row.i("award");
    activity.info.clear();
    for (size_t i = 0; i < activity.itemObjArr.size(); ++i) {
        ActivityItemOV& shown = activity.itemObjArr[i];
        shown.info3 = static_cast<int32_t>(i) + 1;
        shown.myInfo1 = place;
        shown.myInfo2 = progressOf(role, row);
        if (i >= all.size()) continue;
        if (activity.type >= ActivityVO::RankByRecharge) shown.info2 = all[i].amount;
        activity.info += (i ? "&&" : "") + all[i].name + "|" + std::to_string(all[i].id);
    }
}

bool isRanking(const Value& row) { return ActivityVO{.type = row.i("type")}.isRanking(); }

// Whoever was among the first gets his prize, as soon as anybody looks after the end.
struct Settled {
    static constexpr const char* saved = "settledrankings";
    std::vector<int32_t> operations;
};
void settle(Server& server) {
    auto& settled = server.get<Settled>().operations;
    for (const auto& [key, row] : operations().fields()) {
        if (!isRanking(row) || server.day() <= row["days"][1].i() || has(settled, key.i())) continue;
        settled.push_back(key.i());
        size_t place = 0;
        for (const Ranked& one : rank(server, row)) {
            const Value& prize = row["rows"][static_cast<int64_t>(place++)]["items"];
            auto role = prize.isNull() ? nullptr : server.accounts.findRole(one.id);
            if (!role) continue;
            Mailbox::Letter letter{.title = row.s("name"), .text = "恭喜你获得第" + std::to_string(place) + "名！"};
            for (const Value& item : prize.items()) letter.items.push_back({item[0].i(), item[1].i(1)});
            role->get<Mailbox>().send(std::move(letter));
        }
    }
}

ActivityVOList listFor(Role& role) {
    ActivityVOList running;
    for (const Value::Field& row : operations().fields())
        if (isRunning(role.server, row.value)) running.activities.push_back(activityOf(role, row.key.i(), row.value));
    std::ranges::sort(running.activities, {}, &ActivityVO::id);
    return running;
}
const OnCommand list(Events::houtaihuodong_duanxian, [](Role& role) {
    settle(role.server);
    return listFor(role);
});

// Behind what he pays for: that may count as well.
void tellLater(Role& role) {
    role.server.after(1, role, [](Role& role) { role.send(operationsChanged, int32_t{ActivityVO::Rise}); });
}

// What counts days tells more than one number: his client asks for it.
bool hasOneNumber(const Value& row) {
    int32_t type = row.i("type");
    return !isRanking(row) && type != ActivityVO::RechargeDays && type != ActivityVO::DailyRecharge;
}

// Monsters carry what is collected.
void find(Role& role, const Value& activity) {
    const Value& found = activity["found"];
    int32_t every = activity.i("every"), kills = role.get<Effort>().kills;
    if (every && kills % every == 0)
        role.get<Bag>().give(found[kills / every % static_cast<int32_t>(found.size())].i());
}

// Who reaches more is told at once.
const OnDeed effort([](Role& role, Deed deed, int32_t, int32_t count) {
    auto& own = role.get<Effort>();
    switch (deed) {
        case Deed::Killed: own.kills += count; break;
        case Deed::Spent: own.spent += count; break;
        case Deed::Charged: own.charged[role.server.date()] += count; break;
        case Deed::Reached: break;
        default: return;
    }
    if (deed != Deed::Killed) tellLater(role);
    std::string_view changed = deed == Deed::Killed    ? "kills"
                               : deed == Deed::Spent   ? "spent"
                               : deed == Deed::Charged ? "charged"
                                                       : "level";
    for (const auto& [key, row] : operations().fields()) {
        if (!isRunning(role.server, row) || !hasOneNumber(row)) continue;
        if (row["counts"].view() == changed)
            role.send(newOperationProgress, ActivityProgress{key.i(), progressOf(role, row), 1});
        if (deed == Deed::Killed) find(role, row);
    }
});

}  // namespace operated

int32_t Effort::chargedInAll() const {
    int32_t sum = 0;
    for (auto [day, ingots] : charged) sum += ingots;
    return sum;
}
int32_t Effort::daysWith(int32_t ingots) const {
    return static_cast<int32_t>(std::ranges::count_if(charged, [&](auto& day) { return day.second >= ingots; }));
}

const Value& runningOperation(const Role& role, int32_t id) {
    static const Value none;
    const Value& row = operations()[id];
    return !row.isNull() && operated::isRunning(role.server, row) ? row : none;
}
const Value& runningOperationOf(const Role& role, int32_t type) {
    for (const auto& [key, row] : operations().fields())
        if (row.i("type") == type && operated::isRunning(role.server, row)) return row;
    return runningOperation(role, 0);
}

void mustRun(const Role& role, int32_t type) {
    constexpr int32_t notYet = -2222;
    if (runningOperationOf(role, type).isNull()) throw Refused{notYet};
}

// What has no end is prolonged month by month.
int32_t lastDayOf(const Server& server, const Value& row) {
    constexpr int32_t forEver = 9999, month = 30;
    int32_t last = row["days"][1].i();
    return last < forEver ? last : ((server.day() - 1) / month + 1) * month;
}

ActivityVO rewardsOf(const Role& role, int32_t id, const Value& row) {
    int32_t firstDay = role.server.date() - role.server.day() + 1;
    ActivityVO activity;
    activity.id = id;
    activity.type = row.i("type");
    activity.awardTime = Server::startOf(firstDay + row["days"][0].i() - 1);
    activity.overTime = Server::startOf(firstDay + lastDayOf(role.server, row));
    activity.name = row.s("name");
    activity.desc = row.s("desc");
    activity.info = row.s("info");
    int32_t progress = operated::progressOf(role, row), index = 0;
    for (const Value& reward : row["rows"].items()) {
        ActivityItemOV& made = activity.itemObjArr.emplace_back();
        made.items = operated::listOf<ItemCount>(reward["items"]);
        made.costs = operated::listOf<ActivityCost>(reward["costs"]);
        made.conditions = operated::listOf<ActivityCost>(reward["marks"]);
        made.info1 = reward.i("need");
        made.info2 = reward.i("need2");
        made.actNum = reward.i("most", 1);
        made.myInfo1 = progress;
        made.myNum = role.get<Effort>().claimsOf(id, index++);
        operated::showDays(role.get<Effort>(), activity.type, made);
    }
    return activity;
}

ActivityVO activityOf(Role& role, int32_t id, const Value& row) {
    ActivityVO activity = rewardsOf(role, id, row);
    if (activity.isRanking()) operated::showRanking(role, row, activity);
    operated::showBoard(role, activity);
    return activity;
}

}  // namespace demo
