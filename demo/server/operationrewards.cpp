// The activities that the operator of the game runs (精彩活动): claiming their rewards, buying in their shops, and
// drawing prizes. operations.cpp has the data that the client shows.
#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/window/messages.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "Recharged.h"
#include "screens/texts.h"

namespace operationrewards {

using namespace demo;

enum Refusal { wareHasChanged = -2224 };
constexpr int32_t ingot = 1;

using Items = std::vector<ItemCount>;

// Takes the price of a reward. Nothing is taken if one of the items is missing.
void pay(Bag& bag, const ActivityItemOV& reward) {
    for (const ActivityCost& cost : reward.costs) bag.mustHave(cost.cid, cost.count);
    for (const ActivityCost& cost : reward.costs) bag.spend(cost.cid, cost.count);
}

// Boards and shops. A board (type Stars or Lottery) draws a random item, in a shop the player chooses one. Each of them
// has a single row with all its items.

void tellStock(Role& role, const ActivityVO& activity) {
    if (activity.type != ActivityVO::Shop) return;
    const ActivityItemOV& shop = activity.itemObjArr[0];
    ActivityStock stock{activity.id, shop.actNum, 0, {}};
    for (size_t i = 0; i < std::min(shop.items.size(), shop.costs.size()); ++i)
        stock.entries.push_back({shop.items[i].cid, shop.items[i].count, shop.costs[i].cid, shop.costs[i].count});
    role.send(newOperationStock, stock);
}

// The player pays for other items on the board or in the shop.
void refreshBoard(Role& role, const ActivityVO& activity) {
    int32_t price = activity.itemObjArr.at(0).info3;
    role.get<Bag>().spend(ingot, price);
    role.get<Effort>().clear(activity.id);
    tellStock(role, activityOf(role, activity.id, operations()[activity.id]));
}

// Each draw on a board costs more than the one before. The first draw of the day on a lottery's board is free: there
// `actNum` is 0 until it was used.
ActivityCost priceOfDraw(const ActivityItemOV& board) {
    ActivityCost price = board.costs.at(0);
    bool isFree = !board.actNum;
    price.count = isFree ? 0 : price.count + board.myNum * price.price;
    return price;
}

// Returns the index of the item that the player gets. In a shop it is the item at `place`, on a board a random one.
// Items that he has already got aren't available any more.
size_t chooseItem(const ActivityItemOV& board, const std::vector<int32_t>& drawn, bool isShop, int32_t place) {
    std::vector<size_t> available;
    for (size_t i = 0; i < board.items.size(); ++i) {
        bool isPossible = !isShop || static_cast<int32_t>(i) == place;
        if (isPossible && !std::ranges::count(drawn, board.items[i].cid)) available.push_back(i);
    }
    if (available.empty()) throw Refused{Texts::conditionsNotMet};
    return available[pick(available.size())];
}

// The player draws an item or buys the one at `place`. With a negative place he pays for other items.
Items drawOrBuy(Role& role, const ActivityVO& activity, int32_t place) {
    if (place < 0) {
        refreshBoard(role, activity);
        return {};
    }
    const ActivityItemOV& board = activity.itemObjArr.at(0);
    Effort& effort = role.get<Effort>();
    auto& drawn = effort.drawn[activity.id];
    bool isShop = activity.type == ActivityVO::Shop;
    size_t chosen = chooseItem(board, drawn, isShop, place);
    ActivityCost price = isShop ? board.costs.at(chosen) : priceOfDraw(board);
    ItemCount item = board.items[chosen];
    Bag& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    bag.spend(price.cid, price.count);
    // Came::Found keeps the client from opening a window with the reward, which would cover the animation of the draw.
    bag.give(item.cid, item.count, isShop ? Came::Reward : Came::Found);
    effort.freeDay[activity.id] = role.server.date();
    drawn.push_back(item.cid);
    bool isBoardEmpty = !isShop && drawn.size() == board.items.size();
    if (isBoardEmpty) effort.clear(activity.id);
    return {item};
}

// Magic boxes contain random prizes. The player opens one box (row 0) or five (row 1). Certain numbers of opened boxes
// bring an additional prize: `conditions` lists these numbers in `cid`, and the prizes in `count` and `price`.
void openBoxes(Role& role, const ActivityVO& activity, int32_t row) {
    const ActivityItemOV &single = activity.itemObjArr.at(0), &five = activity.itemObjArr.at(1);
    int32_t openedBefore = single.myNum + 5 * five.myNum;
    int32_t boxes = row ? 5 : 1;
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(boxes + 1)) throw Refused{Texts::bagFull};
    pay(bag, row ? five : single);
    const Value& prizes = operations()[activity.id]["prizes"];
    for (int32_t i = 0; i < boxes; ++i) {
        const Value& prize = prizes[pick(prizes.size())];
        bag.give(prize[0].i(), prize[1].i(1), Came::Reward);
    }
    for (const ActivityCost& extra : single.conditions) {
        int32_t neededBoxes = extra.cid, item = extra.count, count = extra.price;
        bool isJustReached = openedBefore < neededBoxes && neededBoxes <= openedBefore + boxes;
        if (isJustReached) bag.give(item, count, Came::Reward);
    }
    ++role.get<Effort>().claims[activity.id * 100 + row];
}

// Lists of rewards.

// Returns how often the player can claim the reward now, but not more than `wanted`; 0 or less if he can't claim it.
// `info1` and `info2` of the reward are what it asks for, `myInfo1` and `myInfo2` the player's progress. `myNum` is how
// often he has claimed it, and `actNum` how often he may.
int32_t claimableTimes(const ActivityVO& activity, const ActivityItemOV& reward, int32_t wanted) {
    switch (activity.type) {
        case ActivityVO::GiftPerRecharge:
        case ActivityVO::GiftPerSpending: {
            // The player gets one reward for each `info1` ingots that he has bought or spent, up to a limit.
            int32_t earned = std::min(reward.myInfo1 / reward.info1, reward.actNum);
            return std::min(wanted, earned - reward.myNum);
        }
        case ActivityVO::DailyRecharge: return reward.myInfo2 && !reward.myNum;
        default: break;
    }
    bool isReached = !activity.hasProgress() || (reward.myInfo1 >= reward.info1 && reward.myInfo2 >= reward.info2);
    return isReached && reward.myNum < reward.actNum;
}

void claimReward(Role& role, const ActivityVO& activity, const ActivityAward& request) {
    const auto& rewards = activity.itemObjArr;
    auto index = static_cast<size_t>(request.row);
    // An activity of the type RechargePath lets the player claim its rewards only one after the other.
    bool isPath = activity.type == ActivityVO::RechargePath;
    if (isPath && index > 0 && !rewards[index - 1].myNum) throw Refused{Texts::conditionsNotMet};
    const ActivityItemOV& reward = rewards[index];
    int32_t times = claimableTimes(activity, reward, request.count);
    if (times <= 0) throw Refused{Texts::conditionsNotMet};
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(static_cast<int32_t>(reward.items.size()))) throw Refused{Texts::bagFull};
    pay(bag, reward);
    takeDue(role, [&] { role.get<Effort>().claims[request.id * 100 + request.row] += times; });
    for (const ItemCount& item : reward.items) bag.give(item.cid, item.count * times, Came::Reward);
}

// Claims a reward, draws a prize or buys an item, depending on the kind of the activity. Only draws and purchases are
// answered with the item that the player has got.
const OnCommand claim(claimOperation, [](Role& role, const ActivityAward& request) -> Items {
    const Value& row = runningOperation(role, request.id);
    if (row.isNull()) throw Refused{Texts::conditionsNotMet};
    int32_t stockDay = role.get<Effort>().laidDay[request.id];  // read first, because activityOf() can change the stock
    ActivityVO activity = activityOf(role, request.id, row);
    bool isStockNew = activity.type == ActivityVO::Shop && stockDay != role.server.date();
    if (isStockNew) {
        // The player has chosen one of yesterday's items.
        tellStock(role, activity);
        throw Refused{wareHasChanged};
    }
    if (activity.isDraw()) return drawOrBuy(role, activity, request.row);
    bool isRow = request.row >= 0 && request.row < std::ssize(activity.itemObjArr);
    if (!isRow || activity.isRanking()) throw Refused{Texts::conditionsNotMet};
    if (activity.type == ActivityVO::MagicBox) openBoxes(role, activity, request.row);
    else claimReward(role, activity, request);
    return {};
});

// Rewards that the player has earned but not claimed before the end of the activity are sent by mail. This doesn't
// include rankings, whose prizes are always sent by mail.
void listDue(const Role& role, DueList& due) {
    for (const auto& [key, row] : operations().fields()) {
        int32_t id = key.i();
        ActivityVO kind{.type = row.i("type")};
        if (runningOperation(role, id).isNull() || kind.isRanking() || !kind.hasProgress()) continue;
        ActivityVO activity = rewardsOf(role, id, row);
        for (int32_t place = 0; const ActivityItemOV& reward : activity.itemObjArr) {
            int32_t times = claimableTimes(activity, reward, INT32_MAX);
            auto [items, counts] = listsOf(reward.items, times);
            if (times > 0) due.add(id * 100 + place, noPeriod, items, counts).title = activity.name;
            ++place;
        }
    }
}
void countSentReward(Role& role, const Due& due) { ++role.get<Effort>().claims[due.row]; }
const OnDue earned("活动奖励", {.list = listDue, .sent = countSentReward});

// A recharge card is an item that gives ingots as if the player had bought them with money. In this demo world nobody
// pays with real money.
const OnUse card("charge", OnUse::always,
                 [](Role& role, const Value& effect, int32_t count) { recharge(role, effect.i("value") * count); });

}  // namespace operationrewards
