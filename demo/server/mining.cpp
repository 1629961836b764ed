#include "Bag.h"
#include "Climb.h"
#include "Excursion.h"
#include "features/dungeons/messages.h"
#include "gamedata/Scenes.h"
#include "screens/texts.h"

namespace mining {

using namespace demo;

enum Refusal { tooLow = -2101, alreadyHired = -2222, nothingReady = -2222 };

const Value& terms() { return table("hook_wk")[1]; }

void comeBack(Role& role);  // his client counts each floor that it hears of, so it may hear of one only once
struct Mines : Climb {
    static constexpr const char* saved = "mines";
    static constexpr Kind kind{.scene = Map_WKTTT,
                               .floors = "wk_tongguan",
                               .cleared = mineTowerCleared,
                               .failed = mineTowerFailed,
                               .venue = {comeBack}};
    explicit Mines(Role& role) : Climb(role, kind) {}
};
void comeBack(Role& role) { role.get<Mines>().goOn(); }
const OnDeed killed(Climb::heard<Mines>);

// Digs for so long as he has been sent for, and finds something every few seconds.
struct Digger {
    static constexpr const char* saved = "miner";
    explicit Digger(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(isHired, began, taken); }

    // Floors of the mine's tower that were cleared make him better.
    int32_t level() const {
        if (!isHired) return 0;
        auto most = static_cast<int32_t>(terms()["uplevel_id"].size());
        return std::min(1 + role.get<Mines>().highest, most);
    }
    int32_t term(const char* name) const { return terms()[name][level() - 1].i(1); }
    int32_t found() const {
        if (!began) return 0;
        return std::min(role.server.seconds() - began, term("kg_time")) / term("time_rate") - taken;
    }
    bool isBack() const { return began && role.server.seconds() - began >= term("kg_time"); }

    // Every fourth piece is of the better kind.
    std::vector<MinedGoods> goods() const {
        int32_t all = found(), better = (taken + all) / 4 - taken / 4;
        if (all <= 0) return {};
        return {{terms()["show"][0].i(), all - better}, {terms()["show"][1].i(), better}};
    }

    Role& role;
    int32_t isHired = 0, began = 0, taken = 0;  // pieces of this time that the player has
};

// The miner hasn't begun later than now, also when the machine's clock was ahead by then.
Digger& diggerOf(Role& role) {
    auto& digger = role.get<Digger>();
    digger.began = std::min(digger.began, role.server.seconds());
    return digger;
}

Miner minerOf(Role& role) {
    auto& digger = diggerOf(role);
    return {digger.level(), 0, digger.began, digger.goods()};
}

const OnCommand state(askMine, [](Role& role, int32_t) { return minerOf(role); });

const OnCommand hire(hireMiner, [](Role& role, int32_t) {
    auto& digger = role.get<Digger>();
    if (digger.isHired) throw Refused{alreadyHired};
    if (role.record.vip < terms().i("vip") && role.record.lvl < terms().i("level")) throw Refused{tooLow};
    role.get<Bag>().spend(terms()["uplevel_id"][0].i(), terms()["uplevel_num"][0].i());
    digger.isHired = 1;
});

// Takes what he has found; or sends him out again.
const OnCommand dispatch(dispatchMiner, [](Role& role, int32_t) {
    auto& digger = diggerOf(role);
    if (!digger.isHired) throw Refused{nothingReady};
    auto goods = digger.goods();
    if (goods.empty() && digger.began && !digger.isBack()) throw Refused{nothingReady};
    if (!goods.empty() && !role.get<Bag>().hasRoom(2)) throw Refused{Texts::bagFull};
    int32_t all = 0;
    for (auto [item, num] : goods)
        if (num) {
            role.get<Bag>().give(item, num, Came::Reward);
            all += num;
        }
    digger.taken += all;
    if (goods.empty()) {
        digger.began = role.server.seconds();
        digger.taken = 0;
    } else if (digger.isBack()) digger.began = digger.taken = 0;
});

const OnCommand climbed(askMineFloor, [](Role& role) { return int32_t{role.get<Mines>().highest}; });
const OnCommand enter(enterMineTower, [](Role& role) { role.get<Mines>().enter(role.get<Mines>().highest + 1); });
const OnCommand next(climbMineTower, [](Role& role) { role.get<Mines>().next(); });
const OnCommand leave(leaveMineTower, [](Role& role) { role.get<Excursion>().end(); });

}  // namespace mining
