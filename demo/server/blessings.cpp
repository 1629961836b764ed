// The money tree and the goddess: tokens for luck.
#include "Bag.h"
#include "features/opsactivities/blessing/messages.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

enum Refusal { tooFew = -1405, notYet = -2222, bagFull = -1406 };
constexpr size_t winsKept = 20;

struct Blessings {
    static constexpr const char* saved = "blessings";
    explicit Blessings(Role&) {}
    template <class S> void body(S& s) { s(states); }

    struct Blessing {
        int32_t draws = 0, funds = 0;
        std::map<int32_t, int32_t> taken;
        std::vector<BlessingItem> wins;
    };
    std::map<int32_t, Blessing> states;
};

const Value& tierOf(const Server& server, int32_t type) {
    const Value& tiers = table(type == NvShengVo::Tree ? "back_yaoqianshu" : "back_nvshen")["choujiang"];
    for (const Value::Field& tier : tiers.fields())
        if (tier.value[0]["day"][0].i() <= server.day && server.day <= tier.value[0]["day"][1].i())
            return tier.value[0];
    throw Refused{notYet};
}

NvShengVo stateOf(Role& role, int32_t type) {
    const auto& own = role.get<Blessings>().states[type];
    NvShengVo state{type, own.draws, own.funds, {}, {}, own.wins};
    for (const auto& [key, times] : own.taken) state.taken.push_back({key, times});
    return state;
}
const OnCommand info(102616, [](Role& role, int32_t type) { return stateOf(role, type); });

// Whoever passes a mark of the goddess gets funds.
void bless(Blessings::Blessing& own, const Value& marks, int32_t gain) {
    int32_t before = std::exchange(own.draws, own.draws + gain);
    for (int i = 0; i < static_cast<int>(marks["zhufu_num"].size()); ++i) {
        int32_t mark = marks["zhufu_num"][i].i();
        if (before < mark && mark <= own.draws) own.funds += marks["award_num"][i].i();
    }
}

const OnCommand draw(102615, [](Role& role, int32_t type, int32_t count) {
    const Value& tier = tierOf(role.server, type);
    const Value& price = tier[count == 10 ? "sub_ten" : "sub_one"];
    auto& bag = role.get<Bag>();
    auto& own = role.get<Blessings>().states[type];
    int32_t draws = count == 10 ? 10 : 1;
    if (!bag.hasRoom(draws)) throw Refused{bagFull};
    if (!bag.remove(price[0].i(), price[1].i())) throw Refused{tooFew};
    std::vector<BlessingItem> won;
    for (int i = 0; i < draws; ++i) {
        auto place = pick(tier["show_item"].size());
        won.push_back({tier["show_item"][place].i(), tier["show_itemnum"][place].i(1)});
        bag.add(won.back().cid, won.back().count, Came::Reward);
    }
    if (type == NvShengVo::Goddess) bless(own, tier["zhufu"], price[2].i());
    else own.draws += draws;
    own.wins.insert(own.wins.begin(), won.begin(), won.end());
    own.wins.resize(std::min(own.wins.size(), winsKept));
    role.send(502616, stateOf(role, type));
    return won;
});

const OnCommand take(102617, [](Role& role, int32_t type, int32_t key) {
    const Value& rows = tierOf(role.server, type)["change"];
    auto& own = role.get<Blessings>().states[type];
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom()) throw Refused{bagFull};
    bool isTree = type == NvShengVo::Tree;
    for (int i = 0; i < static_cast<int>(rows[isTree ? "award_item" : "change_item"].size()); ++i) {
        if (key != (isTree ? rows["award_count"][i].i() : i)) continue;
        int32_t cid = rows[isTree ? "award_item" : "change_item"][i].i();
        int32_t& times = own.taken[isTree ? key : cid];
        int32_t price = isTree ? 0 : rows["sub_num"][i].i();
        if (times >= (isTree ? 1 : rows["limit_num"][i].i()) || own.funds < price || (isTree && own.draws < key)) break;
        ++times, own.funds -= price;
        bag.add(cid, rows[isTree ? "award_num" : "change_num"][i].i(), Came::Reward);
        return role.send(502616, stateOf(role, type));
    }
    throw Refused{notYet};
});

}  // namespace
