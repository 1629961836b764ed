// The money tree and the goddess: tokens for luck. The treasure of the otherworld: luck for who buys ingots.
#include "Bag.h"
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

using All = XinHuoDongGanS;

enum Refusal { notYet = -2222 };
constexpr size_t winsKept = 20;

// Both are there for some days by themselves, and later again when the operator has them run.
const OnActivity goddess(All::NVShenCiFuId, OnActivity::never);
const OnActivity tree(All::YAOQIANSHUId, OnActivity::never);
const OnActivity treasure(All::YiJieBaoId, OnActivity::never);
bool isOn(const Role& role, int32_t type) {
    return isActivityOn(role, type == NvShengVo::Tree ? All::YAOQIANSHUId : All::NVShenCiFuId) ||
           !runningOperationOf(role, type).isNull();
}

struct Blessings {
    static constexpr const char* saved = "blessings";
    struct Blessing {
        int32_t draws = 0, funds = 0;
        std::map<int32_t, int32_t> taken;
        std::vector<ItemCount> wins, treasures;
    };
    std::map<int32_t, Blessing> states;
};

Blessings::Blessing& blessingOf(Role& role, int32_t type) {
    if (type != NvShengVo::Tree && type != NvShengVo::Goddess) throw Refused{notYet};
    return role.get<Blessings>().states[type];
}

const Value& tierOf(const Role& role, int32_t type) {
    const Value& tiers = table(type == NvShengVo::Tree ? "back_yaoqianshu" : "back_nvshen")["choujiang"];
    for (const Value::Field& tier : tiers.fields()) {
        const Value& days = tier.value[0]["day"];
        if (isOn(role, type) && days[0].i() <= role.server.day() && role.server.day() <= days[1].i())
            return tier.value[0];
    }
    if (isOn(role, type)) return tiers[1][0];
    throw Refused{notYet};
}

NvShengVo stateOf(Role& role, int32_t type) {
    const auto& own = blessingOf(role, type);
    NvShengVo state{type, own.draws, own.funds, {}, own.treasures, own.wins};
    for (const auto& [key, times] : own.taken) state.taken.push_back({key, times});
    return state;
}
const OnCommand info(Events::send_nvsheng_yaoqianshu_info,
                     [](Role& role, int32_t type) { return stateOf(role, type); });

// Each so many draws the tree drops one of its treasures that he doesn't have yet. Behind the last one it begins anew.
void dropTreasure(Role& role, Blessings::Blessing& own, const Value& treasures, int32_t draws,
                  std::vector<ItemCount>& won) {
    int32_t each = treasures.i("max_num");
    if (!each || (own.draws + draws) / each == own.draws / each) return;
    if (own.treasures.size() >= treasures["award_item"].size()) own.treasures.clear();
    for (int i = 0; i < static_cast<int>(treasures["award_item"].size()); ++i) {
        int32_t cid = treasures["award_item"][i].i(), count = treasures["award_num"][i].i(1);
        if (std::ranges::count(own.treasures, cid, &ItemCount::cid)) continue;
        role.get<Bag>().give(cid, count, Came::Found);
        own.treasures.push_back({cid, count});
        won.push_back({cid, count});
        return record(role, NvShengVo::Tree, cid, count);
    }
}

// Whoever passes a mark of the goddess gets funds.
void bless(Blessings::Blessing& own, const Value& marks, int32_t gain) {
    int32_t before = std::exchange(own.draws, own.draws + gain);
    for (int i = 0; i < static_cast<int>(marks["zhufu_num"].size()); ++i) {
        int32_t mark = marks["zhufu_num"][i].i();
        if (before < mark && mark <= own.draws) own.funds += marks["award_num"][i].i();
    }
}

const OnCommand draw(Events::send_god_money_chou, [](Role& role, int32_t type, int32_t count) {
    const Value& tier = tierOf(role, type);
    const Value& price = tier[count == 10 ? "sub_ten" : "sub_one"];
    auto& bag = role.get<Bag>();
    auto& own = blessingOf(role, type);
    int32_t draws = count == 10 ? 10 : 1;
    if (!bag.hasRoom(draws + 1)) throw Refused{Texts::bagFull};
    bag.spend(price[0].i(), price[1].i());
    std::vector<ItemCount> won;
    for (int i = 0; i < draws; ++i) {
        auto place = pick(tier["show_item"].size());
        won.push_back({tier["show_item"][place].i(), tier["show_itemnum"][place].i(1)});
        bag.give(won.back().cid, won.back().count, Came::Found);
        record(role, type, won.back().cid, won.back().count);
    }
    if (type == NvShengVo::Goddess) takeDue(role, [&] { bless(own, tier["zhufu"], price[2].i()); });
    else {
        dropTreasure(role, own, tier["rate_award"], draws, won);
        own.draws += draws;
    }
    own.wins.insert(own.wins.begin(), won.rbegin(), won.rend());
    own.wins.resize(std::min(own.wins.size(), winsKept));
    return won;
});

const OnCommand take(Events::send_god_money_dui, [](Role& role, int32_t type, int32_t key) {
    const Value& rows = tierOf(role, type)["change"];
    auto& own = blessingOf(role, type);
    auto& bag = role.get<Bag>();
    bool isTree = type == NvShengVo::Tree;
    for (int i = 0; i < static_cast<int>(rows[isTree ? "award_item" : "change_item"].size()); ++i) {
        int32_t cid = rows[isTree ? "award_item" : "change_item"][i].i();
        if (key != (isTree ? rows["award_count"][i].i() : cid)) continue;
        int32_t& times = own.taken[key];
        int32_t price = isTree ? 0 : rows["sub_num"][i].i();
        if (times >= (isTree ? 1 : rows["limit_num"][i].i()) || own.funds < price || (isTree && own.draws < key)) break;
        int32_t count = rows[isTree ? "award_num" : "change_num"][i].i();
        bag.checkRoom(std::vector<Value>{cid}, std::vector<Value>{count});
        takeDue(role, [&] {
            ++times;
            own.funds -= price;
        });
        bag.give(cid, count, Came::Reward);
        return;
    }
    throw Refused{notYet};
});

const OnDue marks("摇钱树", {[](const Role& role, DueList& due) {
                                 if (!isOn(role, NvShengVo::Tree)) return;
                                 const Value& rows = tierOf(role, NvShengVo::Tree)["change"];
                                 const auto& own = valueIn(role.get<Blessings>().states, NvShengVo::Tree);
                                 for (int i = 0; i < static_cast<int>(rows["award_item"].size()); ++i)
                                     if (int32_t mark = rows["award_count"][i].i();
                                         own.draws >= mark && !valueIn(own.taken, mark))
                                         due.add(mark, 0, {{rows["award_item"][i].i(), rows["award_num"][i].i()}});
                             },
                             [](Role& role, const Due& due) { blessingOf(role, NvShengVo::Tree).taken[due.row] = 1; }});

// What his funds would have bought, the dearest first.
const OnDue funds("女神赐福", {[](const Role& role, DueList& due) {
                                   if (!isOn(role, NvShengVo::Goddess)) return;
                                   const Value& rows = tierOf(role, NvShengVo::Goddess)["change"];
                                   const auto& own = valueIn(role.get<Blessings>().states, NvShengVo::Goddess);
                                   int32_t left = own.funds;
                                   for (int i = static_cast<int>(rows["change_item"].size()) - 1; i >= 0; --i) {
                                       int32_t cid = rows["change_item"][i].i(), price = rows["sub_num"][i].i();
                                       int32_t free = rows["limit_num"][i].i() - valueIn(own.taken, cid);
                                       int32_t times = std::min(left / std::max(price, 1), free);
                                       if (times <= 0) continue;
                                       left -= times * price;
                                       due.add(cid, 0, {{cid, times * rows["change_num"][i].i()}});
                                   }
                               },
                               [](Role& role, const Due&) { blessingOf(role, NvShengVo::Goddess).funds = 0; }});

// Draws for who buys ingots, and a grand prize each so many draws.
struct Treasure {
    static constexpr const char* saved = "otherworld";
    int32_t draws = 0;
    std::vector<int32_t> taken;
};
const Value& pool() { return table("yjbaozang")["base"]; }
int32_t drawsToGrandPrize() {
    int32_t draws = 0;
    for (const Value::Field& row : pool().fields()) draws = std::max(draws, row.value.i("big_count"));
    return draws;
}

Otherworld otherworldOf(Role& role) {
    auto& own = role.get<Treasure>();
    Otherworld state{role.get<Recharged>().all(), own.draws, own.draws, own.draws, {}};
    for (int32_t needs : own.taken) state.duilist.push_back({needs, 1});
    return state;
}
const OnCommand treasureInfo(Events::send_yijiebaozang_info, [](Role& role) { return otherworldOf(role); });

// Of what is for his class.
ItemCount prizeOf(const Role& role, int32_t draw) {
    const Value& prizes = pool()[1];
    bool isGrand = draw % drawsToGrandPrize() == 0;
    Award own = awardFor(role, Value::object({{"award_items", prizes[isGrand ? "big_item" : "show_item"]},
                                              {"award_num", prizes[isGrand ? "big_num" : "show_num"]}}));
    auto place = pick(own.items.size());
    return {own.items[place].i(), own.counts[place].i(1)};
}
int32_t drawsOf(const Role& role) { return role.get<Recharged>().all() / pool()[1].i("recharge"); }
const OnCommand drawTreasure(Events::send_yijiebaoznag_award, [](Role& role, int32_t draws) {
    if (!isActivityOn(role, All::YiJieBaoId) || pool()[draws].isNull()) throw Refused{notYet};
    auto& own = role.get<Treasure>();
    if (drawsOf(role) - own.draws < draws) throw Refused{notYet};
    if (!role.get<Bag>().hasRoom(draws)) throw Refused{Texts::bagFull};
    int32_t before = own.draws;
    takeDue(role, [&] { own.draws += draws; });
    for (int32_t draw = before + 1; draw <= own.draws; ++draw) {
        ItemCount prize = prizeOf(role, draw);
        role.get<Bag>().give(prize.cid, prize.count, Came::Reward);
        record(role, All::YiJieBaoId, prize.cid, prize.count);
    }
});
const OnCommand takeTreasure(Events::send_yijiebaoznag_dui, [](Role& role, int32_t needs) {
    auto& own = role.get<Treasure>();
    const Value& row = table("yjbaozang")["count"][needs];
    if (!isActivityOn(role, All::YiJieBaoId) || row.isNull() || own.draws < needs) throw Refused{notYet};
    role.get<Bag>().claim(own.taken, needs, row["award_item"], row["award_num"]);
});

const OnDue treasures("异界宝藏", {[](const Role& role, DueList& due) {
                          const auto& own = role.get<Treasure>();
                          if (!isActivityOn(role, All::YiJieBaoId)) return;
                          for (int32_t draw = own.draws + 1; draw <= drawsOf(role); ++draw)
                              due.add(draw, 0, {prizeOf(role, draw)});
                          for (const auto& [needs, row] : table("yjbaozang")["count"].fields())
                              if (own.draws >= needs.i() && !has(own.taken, needs.i()))
                                  due.add(-needs.i(), 0, row["award_item"], row["award_num"]);
                      }});

}  // namespace blessings
