// The money tree (摇钱树) and the blessing of the goddess (女神赐福): the player pays items for draws, which bring
// random prizes. The treasure of the otherworld (异界宝藏): players who have bought ingots get free draws.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "features/opsactivities/blessing/events.h"
#include "features/opsactivities/blessing/messages.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "Recharged.h"
#include "screens/texts.h"

namespace blessings {

using namespace demo;

using Activities = XinHuoDongGanS;

constexpr size_t winsKept = 20;

// The tree and the goddess run in the first days of a server, and later whenever the operator starts them again.
const OnActivity goddess(Activities::NVShenCiFuId, OnActivity::never);
const OnActivity tree(Activities::YAOQIANSHUId, OnActivity::never);
const OnActivity treasure(Activities::YiJieBaoId, OnActivity::never);
bool isRunning(const Role& role, int32_t type) {
    int32_t activity = type == NvShengVo::Tree ? Activities::YAOQIANSHUId : Activities::NVShenCiFuId;
    return isActivityOn(role, activity) || !runningOperationOf(role, type).isNull();
}

// The player's draws and claimed rewards, separately for the money tree and for the goddess. Both use the same fields,
// but some of them with different meanings.
struct Blessings {
    static constexpr const char* saved = "blessings";
    struct Blessing {
        // Tree: how often the player has drawn. Goddess: his blessing points, which each draw brings.
        int32_t draws = 0;
        // Goddess: a currency that the player gets when his blessing points reach certain numbers, and with which he
        // buys items. Tree: not used.
        int32_t funds = 0;
        // Tree: 1 for each claimed reward, by the number of draws that it needs. Goddess: how often the player has
        // bought an item, by item id.
        std::map<int32_t, int32_t> taken;
        std::vector<ItemCount> wins;       // the latest prizes
        std::vector<ItemCount> treasures;  // only for the tree: its rare prizes
    };
    std::map<int32_t, Blessing> states;  // by NvShengVo::Type
};

Blessings::Blessing& blessingOf(Role& role, int32_t type) {
    if (type != NvShengVo::Tree && type != NvShengVo::Goddess) throw Refused{Texts::conditionsNotMet};
    return role.get<Blessings>().states[type];
}

// The prices and prizes of today.
const Value& termsOf(const Role& role, int32_t type) {
    if (!isRunning(role, type)) throw Refused{Texts::conditionsNotMet};
    const Value& periods = table(type == NvShengVo::Tree ? "back_yaoqianshu" : "back_nvshen")["choujiang"];
    int32_t today = role.server.day();
    for (const Value::Field& period : periods.fields()) {
        const Value& terms = period.value[0];
        int32_t firstDay = terms["day"][0].i(), lastDay = terms["day"][1].i();
        if (firstDay <= today && today <= lastDay) return terms;
    }
    return periods[1][0];
}

NvShengVo stateOf(Role& role, int32_t type) {
    const auto& blessing = blessingOf(role, type);
    NvShengVo state{type, blessing.draws, blessing.funds, {}, blessing.treasures, blessing.wins};
    for (const auto& [key, times] : blessing.taken) state.taken.push_back({key, times});
    return state;
}
const OnCommand info(Events::send_nvsheng_yaoqianshu_info,
                     [](Role& role, int32_t type) { return stateOf(role, type); });

// After a certain number of draws the tree also drops a rare prize that the player doesn't have yet. When he has all of
// them, the list begins again. `newDraws` are the draws that are being made.
void dropTreasure(Role& role, Blessings::Blessing& blessing, const Value& treasures, int32_t newDraws,
                  std::vector<ItemCount>& prizes) {
    int32_t drawsPerTreasure = treasures.i("max_num");
    if (!drawsPerTreasure) return;
    bool isReached = (blessing.draws + newDraws) / drawsPerTreasure != blessing.draws / drawsPerTreasure;
    if (!isReached) return;
    const Value &items = treasures["award_item"], &counts = treasures["award_num"];
    if (blessing.treasures.size() >= items.size()) blessing.treasures.clear();
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        ItemCount treasure{items[i].i(), counts[i].i(1)};
        if (std::ranges::count(blessing.treasures, treasure.cid, &ItemCount::cid)) continue;
        role.get<Bag>().give(treasure.cid, treasure.count, Came::Found);
        blessing.treasures.push_back(treasure);
        prizes.push_back(treasure);
        record(role, NvShengVo::Tree, treasure.cid, treasure.count);
        return;
    }
}

// Adds blessing points. The goddess gives the player funds each time when his points reach one of certain numbers,
// which are called marks.
void bless(Blessings::Blessing& blessing, const Value& marks, int32_t gain) {
    int32_t pointsBefore = blessing.draws;
    blessing.draws += gain;
    for (int i = 0; i < static_cast<int>(marks["zhufu_num"].size()); ++i) {
        int32_t mark = marks["zhufu_num"][i].i();
        if (pointsBefore < mark && mark <= blessing.draws) blessing.funds += marks["award_num"][i].i();
    }
}

// Gives the player a random prize.
ItemCount drawPrize(Role& role, int32_t type, const Value& terms) {
    auto index = pick(terms["show_item"].size());
    ItemCount prize{terms["show_item"][index].i(), terms["show_itemnum"][index].i(1)};
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
    record(role, type, prize.cid, prize.count);
    return prize;
}

// Makes one draw or ten from the money tree or the goddess, and returns the prizes. Draws from the goddess also bring
// blessing points, and draws from the tree sometimes a rare prize.
const OnCommand draw(Events::send_god_money_chou, [](Role& role, int32_t type, int32_t count) {
    const Value& terms = termsOf(role, type);
    bool isTen = count == 10;
    int32_t draws = isTen ? 10 : 1;
    const Value& price = terms[isTen ? "sub_ten" : "sub_one"];
    int32_t priceItem = price[0].i(), priceCount = price[1].i(), blessingPoints = price[2].i();
    auto& blessing = blessingOf(role, type);
    if (!role.get<Bag>().hasRoom(draws + 1)) throw Refused{Texts::bagFull};
    role.get<Bag>().spend(priceItem, priceCount);

    std::vector<ItemCount> prizes;
    for (int i = 0; i < draws; ++i) prizes.push_back(drawPrize(role, type, terms));
    if (type == NvShengVo::Goddess) {
        // The points can bring funds, and so change the items that the player would get for unspent funds. takeDue()
        // keeps the items of the previous list from being sent by mail.
        takeDue(role, [&] { bless(blessing, terms["zhufu"], blessingPoints); });
    } else {
        dropTreasure(role, blessing, terms["rate_award"], draws, prizes);
        blessing.draws += draws;
    }
    blessing.wins.insert(blessing.wins.begin(), prizes.rbegin(), prizes.rend());
    blessing.wins.resize(std::min(blessing.wins.size(), winsKept));
    return prizes;
});

// Something that the player can claim with his draws from the tree, or buy with the funds of the goddess.
struct Exchange {
    ItemCount reward;
    int32_t price = 0, limit = 1, neededDraws = 0;
};
// Looks up what the player can claim or buy. `key` is the number of draws for the reward of the tree, or the item that
// the goddess sells. The table has a list for each column.
Exchange exchangeOf(const Role& role, int32_t type, int32_t key) {
    const Value& lists = termsOf(role, type)["change"];
    bool isTree = type == NvShengVo::Tree;
    const Value& keys = lists[isTree ? "award_count" : "change_item"];
    int i = indexOf(keys.items(), key, [](const Value& known) { return known.i(); });
    if (i < 0) throw Refused{Texts::conditionsNotMet};
    if (isTree) {
        ItemCount reward{lists["award_item"][i].i(), lists["award_num"][i].i()};
        return {.reward = reward, .neededDraws = key};
    }
    ItemCount ware{key, lists["change_num"][i].i()};
    return {.reward = ware, .price = lists["sub_num"][i].i(), .limit = lists["limit_num"][i].i()};
}

// Claims a reward for draws from the tree, or buys an item from the goddess.
const OnCommand claim(Events::send_god_money_dui, [](Role& role, int32_t type, int32_t key) {
    Exchange exchange = exchangeOf(role, type, key);
    auto& blessing = blessingOf(role, type);
    int32_t& timesClaimed = blessing.taken[key];
    if (timesClaimed >= exchange.limit) throw Refused{Texts::conditionsNotMet};
    if (blessing.funds < exchange.price || blessing.draws < exchange.neededDraws)
        throw Refused{Texts::conditionsNotMet};
    auto [cid, count] = exchange.reward;
    role.get<Bag>().checkRoom(std::vector<Value>{cid}, std::vector<Value>{count});
    // Stores the claim. Without takeDue() the reward would also be sent by mail, as one that has expired.
    takeDue(role, [&] {
        ++timesClaimed;
        blessing.funds -= exchange.price;
    });
    role.get<Bag>().give(cid, count, Came::Reward);
});

void listTreeRewards(const Role& role, DueList& due) {
    if (!isRunning(role, NvShengVo::Tree)) return;
    const Value& rows = termsOf(role, NvShengVo::Tree)["change"];
    const auto& blessing = valueIn(role.get<Blessings>().states, NvShengVo::Tree);
    for (int i = 0; i < static_cast<int>(rows["award_item"].size()); ++i) {
        int32_t neededDraws = rows["award_count"][i].i();
        bool isClaimed = valueIn(blessing.taken, neededDraws) > 0;
        if (blessing.draws < neededDraws || isClaimed) continue;
        due.add(neededDraws, noPeriod, {{rows["award_item"][i].i(), rows["award_num"][i].i()}});
    }
}
void bookTreeReward(Role& role, const Due& due) { blessingOf(role, NvShengVo::Tree).taken[due.row] = 1; }
const OnDue treeRewards("摇钱树", {listTreeRewards, bookTreeReward});

// When the goddess leaves, unspent funds are exchanged for the most expensive items that they can buy.
void listUnspentFunds(const Role& role, DueList& due) {
    if (!isRunning(role, NvShengVo::Goddess)) return;
    const Value& rows = termsOf(role, NvShengVo::Goddess)["change"];
    const auto& blessing = valueIn(role.get<Blessings>().states, NvShengVo::Goddess);
    int32_t fundsLeft = blessing.funds;
    for (int i = static_cast<int>(rows["change_item"].size()) - 1; i >= 0; --i) {
        int32_t cid = rows["change_item"][i].i(), price = rows["sub_num"][i].i();
        int32_t purchasesLeft = rows["limit_num"][i].i() - valueIn(blessing.taken, cid);
        int32_t times = std::min(fundsLeft / std::max(price, 1), purchasesLeft);
        if (times <= 0) continue;
        fundsLeft -= times * price;
        due.add(cid, noPeriod, {{cid, times * rows["change_num"][i].i()}});
    }
}
void bookFunds(Role& role, const Due&) { blessingOf(role, NvShengVo::Goddess).funds = 0; }
const OnDue unspentFunds("女神赐福", {listUnspentFunds, bookFunds});

// The player's draws from the treasure of the otherworld, and the numbers of draws whose rewards he has claimed.
struct Treasure {
    static constexpr const char* saved = "otherworld";
    int32_t draws = 0;
    std::vector<int32_t> taken;
};
const Value& pool() { return table("yjbaozang")["base"]; }
int32_t drawsPerGrandPrize() {
    int32_t draws = 0;
    for (const Value::Field& row : pool().fields()) draws = std::max(draws, row.value.i("big_count"));
    return draws;
}

// Returns the state of the treasure activity (yijiebaozang) for the client. The client expects three numbers of draws:
// all draws, those that count for the grand prize, and those that count for the rewards. On this server they are equal.
Otherworld otherworldOf(Role& role) {
    auto& treasure = role.get<Treasure>();
    int32_t draws = treasure.draws;
    Otherworld state{role.get<Recharged>().all(), draws, draws, draws, {}};
    for (int32_t neededDraws : treasure.taken) state.duilist.push_back({neededDraws, 1});
    return state;
}
const OnCommand treasureInfo(Events::send_yijiebaozang_info, [](Role& role) { return otherworldOf(role); });

// Returns a random prize for the draw with this number, out of those for the player's class.
ItemCount prizeOf(const Role& role, int32_t draw) {
    const Value& prizes = pool()[1];
    bool isGrand = draw % drawsPerGrandPrize() == 0;
    Award suitable = awardFor(role, Value::object({{"award_items", prizes[isGrand ? "big_item" : "show_item"]},
                                                   {"award_num", prizes[isGrand ? "big_num" : "show_num"]}}));
    auto index = pick(suitable.items.size());
    return {suitable.items[index].i(), suitable.counts[index].i(1)};
}
// Returns how many draws the player has got for the ingots that he has bought.
int32_t earnedDraws(const Role& role) { return role.get<Recharged>().all() / pool()[1].i("recharge"); }
// Makes some of the draws that the player has got for buying ingots.
const OnCommand drawTreasure(Events::send_yijiebaoznag_award, [](Role& role, int32_t draws) {
    bool isOffered = isActivityOn(role, Activities::YiJieBaoId) && !pool()[draws].isNull();
    if (!isOffered) throw Refused{Texts::conditionsNotMet};
    auto& treasure = role.get<Treasure>();
    if (earnedDraws(role) - treasure.draws < draws) throw Refused{Texts::conditionsNotMet};
    if (!role.get<Bag>().hasRoom(draws)) throw Refused{Texts::bagFull};
    int32_t drawsBefore = treasure.draws;
    // Counts the draws inside takeDue(). Otherwise the server would also send their prizes by mail, as it does for
    // draws that have expired.
    takeDue(role, [&] { treasure.draws += draws; });
    for (int32_t draw = drawsBefore + 1; draw <= treasure.draws; ++draw) {
        ItemCount prize = prizeOf(role, draw);
        role.get<Bag>().give(prize.cid, prize.count, Came::Reward);
        record(role, Activities::YiJieBaoId, prize.cid, prize.count);
    }
});
// Claims the reward for a number of draws.
const OnCommand claimTreasure(Events::send_yijiebaoznag_dui, [](Role& role, int32_t neededDraws) {
    auto& treasure = role.get<Treasure>();
    const Value& row = table("yjbaozang")["count"][neededDraws];
    bool isOffered = isActivityOn(role, Activities::YiJieBaoId) && !row.isNull();
    if (!isOffered || treasure.draws < neededDraws) throw Refused{Texts::conditionsNotMet};
    role.get<Bag>().claim(treasure.taken, neededDraws, row["award_item"], row["award_num"]);
});

// Lists the prizes of draws that the player hasn't made, and then unclaimed rewards for numbers of draws. The latter
// have negative row numbers, so that they differ from the prizes.
void listTreasures(const Role& role, DueList& due) {
    const auto& treasure = role.get<Treasure>();
    if (!isActivityOn(role, Activities::YiJieBaoId)) return;
    for (int32_t draw = treasure.draws + 1; draw <= earnedDraws(role); ++draw)
        due.add(draw, noPeriod, {prizeOf(role, draw)});
    for (const auto& [key, row] : table("yjbaozang")["count"].fields()) {
        int32_t neededDraws = key.i();
        if (treasure.draws >= neededDraws && !has(treasure.taken, neededDraws))
            due.add(-neededDraws, noPeriod, row["award_item"], row["award_num"]);
    }
}
const OnDue treasures("异界宝藏", {listTreasures});

}  // namespace blessings
