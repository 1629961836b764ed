// What one claims, buys and draws in the activities that the operator runs.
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

enum Refusal { notYet = -2222, wareHasChanged = -2224 };

using Got = std::vector<ItemCount>;

// Items, or ingots for what is only cheaper.
void pay(Bag& bag, const ActivityItemOV& reward) {
    for (const ActivityCost& cost : reward.costs) bag.mustHave(cost.cid, cost.count);
    for (const ActivityCost& cost : reward.costs) bag.spend(cost.cid, cost.count);
}

Got give(Role& role, ActivityCost price, const ItemCount& item, Came how) {
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{Texts::bagFull};
    bag.spend(price.cid, price.count);
    bag.give(item.cid, item.count, how);
    return {item};
}

void tellStock(Role& role, const ActivityVO& activity) {
    const ActivityItemOV& board = activity.itemObjArr[0];
    if (activity.type != ActivityVO::Shop) return;
    ActivityStock stock{activity.id, board.actNum, 0, {}};
    for (size_t i = 0; i < std::min(board.items.size(), board.costs.size()); ++i)
        stock.entries.push_back({board.items[i].cid, board.items[i].count, board.costs[i].cid, board.costs[i].count});
    role.send(newOperationStock, stock);
}

// Something new, one that is chosen, or one that luck chooses.
Got draw(Role& role, const ActivityVO& activity, int32_t place) {
    const ActivityItemOV& board = activity.itemObjArr.at(0);
    auto& drawn = role.get<Effort>().drawn[activity.id];
    if (place < 0) {
        role.get<Bag>().spend(1, board.info3);
        role.get<Effort>().clear(activity.id);
        tellStock(role, activityOf(role, activity.id, operations()[activity.id]));
        return {};
    }
    bool isShop = activity.type == ActivityVO::Shop;
    std::vector<size_t> left;
    for (size_t i = 0; i < board.items.size(); ++i)
        if (!std::ranges::count(drawn, board.items[i].cid) && (!isShop || static_cast<int32_t>(i) == place))
            left.push_back(i);
    if (left.empty()) throw Refused{notYet};
    size_t chosen = left[pick(left.size())];
    ActivityCost price = board.costs.at(isShop ? chosen : 0);
    if (!isShop) price.count = board.actNum ? price.count + board.myNum * price.price : 0;
    // Nothing covers the light that runs to what was drawn.
    Got got = give(role, price, board.items[chosen], isShop ? Came::Reward : Came::Found);
    role.get<Effort>().freeDay[activity.id] = role.server.date();
    drawn.push_back(got[0].cid);
    if (!isShop && drawn.size() == board.items.size()) role.get<Effort>().clear(activity.id);
    return got;
}

// One box, or five. Whoever has opened enough of them gets something on top.
void openBoxes(Role& role, const ActivityVO& activity, int32_t row) {
    const ActivityItemOV &one = activity.itemObjArr.at(0), &five = activity.itemObjArr.at(1);
    int32_t before = one.myNum + 5 * five.myNum, count = row ? 5 : 1;
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(count + 1)) throw Refused{Texts::bagFull};
    pay(bag, row ? five : one);
    const Value& prizes = operations()[activity.id]["prizes"];
    for (int32_t i = 0; i < count; ++i) {
        const Value& prize = prizes[pick(prizes.size())];
        bag.give(prize[0].i(), prize[1].i(1), Came::Reward);
    }
    for (const ActivityCost& mark : one.conditions)
        if (before < mark.cid && mark.cid <= before + count) bag.give(mark.count, mark.price, Came::Reward);
    ++role.get<Effort>().claims[activity.id * 100 + row];
}

// How many of a reward he can have now.
int32_t isDue(const ActivityVO& activity, const ActivityItemOV& reward, int32_t wanted) {
    switch (activity.type) {
        case ActivityVO::GiftPerRecharge:
        case ActivityVO::GiftPerSpending:
            return std::min(wanted, std::min(reward.myInfo1 / reward.info1, reward.actNum) - reward.myNum);
        case ActivityVO::DailyRecharge: return reward.myInfo2 && !reward.myNum;
        default: break;
    }
    bool isReached = !activity.hasProgress() || (reward.myInfo1 >= reward.info1 && reward.myInfo2 >= reward.info2);
    return isReached && reward.myNum < reward.actNum;
}

const OnCommand claim(claimOperation, [](Role& role, const ActivityAward& wanted) -> Got {
    const Value& row = runningOperation(role, wanted.id);
    if (row.isNull()) throw Refused{notYet};
    int32_t seen = role.get<Effort>().laidDay[wanted.id];
    ActivityVO activity = activityOf(role, wanted.id, row);
    // What he has chosen lay there yesterday.
    if (activity.type == ActivityVO::Shop && seen != role.server.date()) {
        tellStock(role, activity);
        throw Refused{wareHasChanged};
    }
    if (activity.isDraw()) return draw(role, activity, wanted.row);
    if (wanted.row < 0 || wanted.row >= static_cast<int32_t>(activity.itemObjArr.size()) || activity.isRanking())
        throw Refused{notYet};
    if (activity.type == ActivityVO::MagicBox) {
        openBoxes(role, activity, wanted.row);
        return Got();
    }
    // The path is walked step by step.
    bool isPath = activity.type == ActivityVO::RechargePath;
    if (isPath && wanted.row && !activity.itemObjArr[static_cast<size_t>(wanted.row) - 1].myNum) throw Refused{notYet};
    const ActivityItemOV& reward = activity.itemObjArr[static_cast<size_t>(wanted.row)];
    int32_t times = isDue(activity, reward, wanted.count);
    if (times <= 0) throw Refused{notYet};
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(static_cast<int32_t>(reward.items.size()))) throw Refused{Texts::bagFull};
    pay(bag, reward);
    takeDue(role, [&] { role.get<Effort>().claims[wanted.id * 100 + wanted.row] += times; });
    for (const ItemCount& item : reward.items) bag.give(item.cid, item.count * times, Came::Reward);
    return {};
});

// Rankings are paid by letter anyway.
void listDue(const Role& role, DueList& due) {
    for (const auto& [key, row] : operations().fields()) {
        ActivityVO kind{.type = row.i("type")};
        if (runningOperation(role, key.i()).isNull() || kind.isRanking() || !kind.hasProgress()) continue;
        ActivityVO activity = rewardsOf(role, key.i(), row);
        for (int32_t place = 0; const ActivityItemOV& reward : activity.itemObjArr) {
            int32_t times = isDue(activity, reward, INT32_MAX);
            auto [items, counts] = listsOf(reward.items, times);
            if (times > 0) due.add(key.i() * 100 + place, 0, items, counts).title = activity.name;
            ++place;
        }
    }
}
const OnDue earned("活动奖励", {listDue, [](Role& role, const Due& due) { ++role.get<Effort>().claims[due.row]; }});

// A card stands for money here: nobody pays for anything in this world.
const OnUse card("charge", OnUse::always,
                 [](Role& role, const Value& effect, int32_t count) { recharge(role, effect.i("value") * count); });

}  // namespace operationrewards
