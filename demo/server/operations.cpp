#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/window/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Server.h"

#include <random>

using namespace demo;

namespace {

enum Refusal { notYet = -2222, tooFew = -1403, bagFull = -1406, noMoney = -1407 };
constexpr int32_t daySeconds = 86400, zone = 8 * 3600;

// What a character did for the activities, and what he got for it.
struct Effort {
    static constexpr const char* saved = "operations";
    explicit Effort(Role&) {}
    template <class S> void body(S& s) { s(kills, claims, drawn, freeDay); }
    int32_t claimsOf(int32_t id, int32_t row) const {
        auto found = claims.find(id * 100 + row);
        return found == claims.end() ? 0 : found->second;
    }

    int32_t kills = 0;
    std::map<int32_t, int32_t> claims;              // by the activity's id and the row
    std::map<int32_t, std::vector<int32_t>> drawn;  // what is gone of boards and shops
    std::map<int32_t, int32_t> freeDay;             // on which the free draw was taken
};

const Value& all() { return table("operations"); }
bool isRunning(const Server& server, const Value& activity) {
    return activity["days"][0].i() <= server.day && server.day <= activity["days"][1].i();
}
int32_t progressOf(Role& role, const Value& activity) {
    return activity.s("counts") == "kills" ? role.get<Effort>().kills : role.record.lvl;
}

template <class Item> std::vector<Item> listOf(const Value& rows) {
    std::vector<Item> items;
    for (const Value& row : rows.items()) {
        items.push_back({row[0].i(), row[1].i(1)});
        if constexpr (requires { items[0].price; }) items.back().price = row[2].i();
    }
    return items;
}

int32_t today(const Server& server) { return (server.seconds() + zone) / daySeconds; }

// Of a board or a shop there is one row, with all that is there.
void showBoard(Role& role, ActivityVO& activity) {
    if (!activity.isDraw() || activity.itemObjArr.empty()) return;
    auto& effort = role.get<Effort>();
    ActivityItemOV& board = activity.itemObjArr[0];
    board.bought = effort.drawn[activity.id];
    board.info3 = all()[activity.id].i("refresh"), board.myNum = static_cast<int32_t>(board.bought.size());
    board.actNum = activity.type != ActivityVO::Lottery || effort.freeDay[activity.id] == today(role.server);
}

ActivityVO activityOf(Role& role, int32_t id, const Value& row) {
    const Server& server = role.server;
    int32_t firstDay = (server.seconds() + zone) / daySeconds - server.day + 1;
    ActivityVO activity;
    activity.id = id, activity.type = row.i("type");
    activity.awardTime = (firstDay + row["days"][0].i() - 1) * daySeconds - zone;
    activity.overTime = (firstDay + row["days"][1].i()) * daySeconds - zone;
    activity.name = row.s("name"), activity.desc = row.s("desc"), activity.info = row.s("info");
    int32_t progress = progressOf(role, row), index = 0;
    for (const Value& reward : row["rows"].items()) {
        ActivityItemOV& made = activity.itemObjArr.emplace_back();
        made.items = listOf<ActivityItem>(reward["items"]);
        made.costs = listOf<ActivityCost>(reward["costs"]);
        made.info1 = reward.i("need"), made.actNum = reward.i("most", 1), made.myInfo1 = progress;
        made.myNum = role.get<Effort>().claimsOf(id, index++);
    }
    showBoard(role, activity);
    return activity;
}

const OnCommand list(101813, [](Role& role) {
    ActivityVOList running;
    for (const Value::Field& row : all().fields())
        if (isRunning(role.server, row.value)) running.activities.push_back(activityOf(role, row.key.i(), row.value));
    return running;
});

// Items, or ingots for what is only cheaper.
void pay(Bag& bag, const ActivityVO& activity, const ActivityItemOV& reward) {
    bool isOffer = activity.type == ActivityVO::Offers;
    for (const ActivityCost& cost : reward.costs)
        if (bag.count(cost.cid) < cost.count) throw Refused{isOffer ? noMoney : tooFew};
    for (const ActivityCost& cost : reward.costs) bag.remove(cost.cid, cost.count);
}

std::vector<ActivityItem> give(Role& role, ActivityCost price, const ActivityItem& item) {
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{bagFull};
    if (!bag.remove(price.cid, price.count)) throw Refused{noMoney};
    bag.add(item.cid, item.count, Came::Reward);
    return {item};
}

// Something new, one that is chosen, or one that luck chooses.
std::vector<ActivityItem> draw(Role& role, const ActivityVO& activity, int32_t place) {
    const ActivityItemOV& board = activity.itemObjArr.at(0);
    auto& drawn = role.get<Effort>().drawn[activity.id];
    if (place < 0) {
        if (!role.get<Bag>().remove(1, board.info3)) throw Refused{noMoney};
        drawn.clear();
        return {};
    }
    bool isShop = activity.type == ActivityVO::Shop;
    std::vector<size_t> left;
    for (size_t i = 0; i < board.items.size(); ++i)
        if (!std::ranges::count(drawn, board.items[i].cid) && (!isShop || static_cast<int32_t>(i) == place))
            left.push_back(i);
    if (left.empty()) throw Refused{notYet};
    static std::mt19937 random{std::random_device{}()};
    size_t chosen = left[random() % left.size()];
    ActivityCost price = board.costs.at(isShop ? chosen : 0);
    if (!isShop) price.count = board.actNum ? price.count + board.myNum * price.price : 0;
    auto got = give(role, price, board.items[chosen]);
    role.get<Effort>().freeDay[activity.id] = today(role.server);
    drawn.push_back(got[0].cid);
    if (!isShop && drawn.size() == board.items.size()) drawn.clear();
    return got;
}

const OnCommand claim(101814, [](Role& role, const ActivityAward& wanted) -> std::vector<ActivityItem> {
    const Value& row = all()[wanted.id];
    if (row.isNull() || !isRunning(role.server, row)) throw Refused{notYet};
    ActivityVO activity = activityOf(role, wanted.id, row);
    if (activity.isDraw()) return draw(role, activity, wanted.row);
    if (wanted.row < 0 || wanted.row >= static_cast<int32_t>(activity.itemObjArr.size())) throw Refused{notYet};
    const ActivityItemOV& reward = activity.itemObjArr[static_cast<size_t>(wanted.row)];
    bool isReached = !activity.hasProgress() || reward.myInfo1 >= reward.info1;
    if (!isReached || reward.myNum >= reward.actNum) throw Refused{notYet};
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(static_cast<int32_t>(reward.items.size()))) throw Refused{bagFull};
    pay(bag, activity, reward);
    ++role.get<Effort>().claims[wanted.id * 100 + wanted.row];
    for (const ActivityItem& item : reward.items) bag.add(item.cid, item.count, Came::Reward);
    return {};
});

// Who reaches more is told at once; monsters carry the words that are collected.
const OnDeed effort([](Role& role, Deed deed, int32_t, int32_t count) {
    if (deed != Deed::Killed && deed != Deed::Reached) return;
    auto& own = role.get<Effort>();
    if (deed == Deed::Killed) own.kills += count;
    for (const auto& [key, row] : all().fields()) {
        if (!isRunning(role.server, row)) continue;
        bool isKills = row.s("counts") == "kills";
        if (row.i("type") < ActivityVO::Exchange && isKills == (deed == Deed::Killed))
            role.send(800214, ActivityProgress{key.i(), progressOf(role, row), 0});
        const Value& found = row["found"];
        int32_t every = row.i("every");
        if (deed == Deed::Killed && every && own.kills % every == 0)
            role.get<Bag>().add(found[own.kills / every % static_cast<int32_t>(found.size())].i());
    }
});

}  // namespace
