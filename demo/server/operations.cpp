// The activities that the operator of the game runs for some days (精彩活动): which of them run today, and the player's
// progress in them.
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
#include "screens/texts.h"

namespace demo {

namespace operated {

bool isRunning(const Server& server, const Value& activity) {
    const Value& days = activity["days"];
    return days[0].i() <= server.day() && server.day() <= days[1].i();
}

// Returns the player's progress: the number of his deeds that the activity counts. By default it is his level.
int32_t progressOf(const Role& role, const Value& activity) {
    const auto& effort = role.get<Effort>();
    std::string_view counted = activity["counts"].view();
    if (counted == "kills") return effort.kills;
    if (counted == "charged") return effort.chargedInAll();
    if (counted == "spent") return effort.spent;
    if (counted == "rings") return ringLevel(role);
    return role.record.lvl;
}

// Each row of the table is an item and its count, and for an ActivityCost also a price.
template <class Item> std::vector<Item> listOf(const Value& rows) {
    std::vector<Item> items;
    for (const Value& row : rows.items()) {
        items.push_back({row[0].i(), row[1].i(1)});
        if constexpr (requires { items[0].price; }) items.back().price = row[2].i();
    }
    return items;
}

// A board or a shop shows only some of the items in its row. They are chosen at random, and stay until the next day or
// until the player pays for others.
void chooseStock(Effort& effort, ActivityVO& activity) {
    ActivityItemOV& board = activity.itemObjArr[0];
    bool isShop = activity.type == ActivityVO::Shop;
    size_t places = isShop || activity.type == ActivityVO::Stars ? 10 : 20;
    std::vector<int32_t>& stock = effort.laid[activity.id];  // indexes of the row's items
    // The table may have become shorter since they were chosen.
    bool isStockValid = std::ranges::all_of(stock, [&](int32_t index) { return index < std::ssize(board.items); });
    if (stock.empty() || !isStockValid) stock = pickSome(board.items.size(), places);
    const ActivityItemOV wholeRow = board;
    board.items.clear();
    if (isShop) board.costs.clear();
    for (int32_t index : stock) {
        board.items.push_back(wholeRow.items.at(static_cast<size_t>(index)));
        if (isShop) board.costs.push_back(wholeRow.costs.at(static_cast<size_t>(index)));
    }
}

// Fills in what the client shows of a board or a shop. Its items change each day, except on the board of a lottery,
// whose first draw of each day is free.
void showBoard(Role& role, ActivityVO& activity) {
    if (!activity.isDraw() || activity.itemObjArr.empty()) return;
    auto& effort = role.get<Effort>();
    ActivityItemOV& board = activity.itemObjArr[0];
    bool isLottery = activity.type == ActivityVO::Lottery;
    bool isNewDay = role.server.updateDay(effort.laidDay[activity.id]);
    if (isNewDay && !isLottery) effort.clear(activity.id);
    chooseStock(effort, activity);
    board.bought = effort.drawn[activity.id];
    board.myNum = static_cast<int32_t>(board.bought.size());
    board.info3 = operations()[activity.id].i("refresh");  // the price of other items
    // For a lottery whether the free draw was used, otherwise the second in which the items change.
    bool isFreeDrawUsed = effort.freeDay[activity.id] == role.server.date();
    board.actNum = isLottery ? isFreeDrawUsed : Server::startOf(role.server.date() + 1);
}

// Some kinds of activities have a second number, such as the days on which the player has bought enough ingots.
void showSecondNumber(const Effort& effort, int32_t type, ActivityItemOV& row) {
    int32_t days = effort.daysWith(row.info1);
    if (type == ActivityVO::RechargeDays) row.myInfo2 = days;
    if (type == ActivityVO::DailyRecharge) {
        row.info1 *= 100;  // the client expects hundredths of an ingot here
        row.myInfo2 = days >= row.info2;
        row.myInfo1 = row.myInfo2 * row.info1;
    }
    if (type == ActivityVO::Outfits || type == ActivityVO::SpecialSkill) row.myInfo2 = row.myInfo1 >= row.info1;
}

// Returns one reward of the activity, with the player's progress and how often he has claimed it.
ActivityItemOV rewardOf(const Role& role, const ActivityVO& activity, int32_t index, const Value& row,
                        int32_t progress) {
    ActivityItemOV reward;
    reward.items = listOf<ItemCount>(row["items"]);
    reward.costs = listOf<ActivityCost>(row["costs"]);
    reward.conditions = listOf<ActivityCost>(row["marks"]);
    reward.info1 = row.i("need");
    reward.info2 = row.i("need2");
    reward.actNum = row.i("most", 1);
    reward.myInfo1 = progress;
    reward.myNum = role.get<Effort>().claimsOf(activity.id, index);
    showSecondNumber(role.get<Effort>(), activity.type, reward);
    return reward;
}

// Rankings.

struct Ranked {
    int32_t amount = 0;
    int64_t id = 0;
    std::string name;
};
// Returns all players with enough progress for the ranking, the best first, and some invented rivals from the table.
std::vector<Ranked> rank(Server& server, const Value& activity) {
    std::vector<Ranked> ranking;
    int32_t leastAmount = std::max(activity["rows"][0].i("need2"), 1);
    for (const Value& rival : activity["rivals"].items())
        ranking.push_back({.amount = rival[2].i(), .id = rival[1].i(), .name = rival[0].s()});
    server.accounts.eachRole([&](Role& role) {
        int32_t amount = progressOf(role, activity);
        if (amount >= leastAmount) ranking.push_back({amount, role.record.id, role.record.nickname});
    });
    std::ranges::stable_sort(ranking, std::greater(), &Ranked::amount);
    return ranking;
}

// Fills in the player's own place and progress, and the names of the best players.
void showRanking(Role& role, const Value& row, ActivityVO& activity) {
    std::vector<Ranked> ranking = rank(role.server, row);
    int32_t ownPlace = indexOf(ranking, role.record.id, &Ranked::id) + 1;  // 0 if the player isn't in the ranking
    activity.award = row.i("award");
    activity.info.clear();
    for (size_t i = 0; i < activity.itemObjArr.size(); ++i) {
        ActivityItemOV& shown = activity.itemObjArr[i];
        shown.info3 = static_cast<int32_t>(i) + 1;
        shown.myInfo1 = ownPlace;
        shown.myInfo2 = progressOf(role, row);
        if (i >= ranking.size()) continue;
        const Ranked& player = ranking[i];
        if (activity.type >= ActivityVO::RankByRecharge) shown.info2 = player.amount;
        if (i) activity.info += "&&";
        activity.info += player.name + "|" + std::to_string(player.id);
    }
}

bool isRanking(const Value& row) { return ActivityVO{.type = row.i("type")}.isRanking(); }

// Sends the prizes of a ranking by mail.
void sendPrizes(Server& server, const Value& activity) {
    size_t place = 0;
    for (const Ranked& player : rank(server, activity)) {
        const Value& prize = activity["rows"][static_cast<int64_t>(place)]["items"];
        ++place;
        auto role = prize.isNull() ? nullptr : server.accounts.findRole(player.id);
        if (!role) continue;
        Mailbox::Letter letter{.title = activity.s("name"), .text = "恭喜你获得第" + std::to_string(place) + "名！"};
        for (const Value& item : prize.items()) letter.items.push_back({item[0].i(), item[1].i(1)});
        role->get<Mailbox>().send(std::move(letter));
    }
}

// The ended rankings whose prizes were already sent. That happens when a player asks for the list of activities.
struct Settled {
    static constexpr const char* saved = "settledrankings";
    std::vector<int32_t> operations;
};
void settleRankings(Server& server) {
    auto& settled = server.get<Settled>().operations;
    for (const auto& [key, row] : operations().fields()) {
        int32_t id = key.i(), lastDay = row["days"][1].i();
        if (!isRanking(row) || server.day() <= lastDay || has(settled, id)) continue;
        settled.push_back(id);
        sendPrizes(server, row);
    }
}

const OnCommand list(Events::houtaihuodong_duanxian, [](Role& role) {
    settleRankings(role.server);
    ActivityVOList running;
    for (const Value::Field& row : operations().fields())
        if (isRunning(role.server, row.value)) running.activities.push_back(activityOf(role, row.key.i(), row.value));
    std::ranges::sort(running.activities, {}, &ActivityVO::id);
    return running;
});

// Tells the client that activities have changed, behind the answer to the present command, which may still change them.
void tellChangeLater(Role& role) {
    role.server.after(1, role, [](Role& role) { role.send(operationsChanged, int32_t{ActivityVO::Rise}); });
}

// Activities that count days have a second number, which the message newOperationProgress doesn't contain. For these
// the client has to ask again.
bool hasOneNumber(const Value& row) {
    int32_t type = row.i("type");
    return !isRanking(row) && type != ActivityVO::RechargeDays && type != ActivityVO::DailyRecharge;
}

// In some activities the player collects items, such as signs with Chinese characters. He finds one with each `every`th
// monster that he kills.
void findCollectible(Role& role, const Value& activity) {
    const Value& items = activity["found"];
    int32_t every = activity.i("every"), kills = role.get<Effort>().kills;
    if (!every || kills % every != 0) return;
    int32_t index = kills / every % static_cast<int32_t>(items.size());
    role.get<Bag>().give(items[index].i());
}

// Adds to what the deed counts for. Returns its name in the column "counts"; empty if no activity counts such deeds.
std::string_view countDeed(const Role& role, Effort& effort, Deed deed, int32_t count) {
    switch (deed) {
        case Deed::Killed: effort.kills += count; return "kills";
        case Deed::Spent: effort.spent += count; return "spent";
        case Deed::Charged: effort.charged[role.server.date()] += count; return "charged";
        case Deed::Reached: return "level";
        default: return "";
    }
}

// Counts what the player does, and tells his client the progress of all activities that count it.
const OnDeed playerDid([](Role& role, Deed deed, int32_t, int32_t count) {
    std::string_view counted = countDeed(role, role.get<Effort>(), deed, count);
    if (counted.empty()) return;
    if (deed != Deed::Killed) tellChangeLater(role);
    for (const auto& [key, row] : operations().fields()) {
        if (!isRunning(role.server, row) || !hasOneNumber(row)) continue;
        if (row["counts"].view() == counted)
            role.send(newOperationProgress, ActivityProgress{key.i(), progressOf(role, row), 1});
        if (deed == Deed::Killed) findCollectible(role, row);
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
    return runningOperation(role, 0);  // null
}

void mustRun(const Role& role, int32_t type) {
    if (runningOperationOf(role, type).isNull()) throw Refused{Texts::conditionsNotMet};
}

// Activities without an end have the last day 9999 in the table. For them this returns the end of the present month, so
// that the client shows a date.
int32_t lastDayOf(const Server& server, const Value& row) {
    constexpr int32_t withoutEnd = 9999, month = 30;
    int32_t lastDay = row["days"][1].i();
    if (lastDay < withoutEnd) return lastDay;
    int32_t monthsBefore = (server.day() - 1) / month;
    return (monthsBefore + 1) * month;
}

ActivityVO rewardsOf(const Role& role, int32_t id, const Value& row) {
    int32_t openingDate = role.server.date() - role.server.day() + 1;
    ActivityVO activity;
    activity.id = id;
    activity.type = row.i("type");
    activity.awardTime = Server::startOf(openingDate + row["days"][0].i() - 1);
    activity.overTime = Server::startOf(openingDate + lastDayOf(role.server, row));
    activity.name = row.s("name");
    activity.desc = row.s("desc");
    activity.info = row.s("info");
    int32_t progress = operated::progressOf(role, row), index = 0;
    for (const Value& reward : row["rows"].items()) {
        activity.itemObjArr.push_back(operated::rewardOf(role, activity, index, reward, progress));
        ++index;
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
