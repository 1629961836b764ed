// The mine (矿洞): the player hires a miner, sends him to dig, and collects the ore that he finds. For each floor of
// the mine's tower that the player has cleared, the miner works better.
#include "Bag.h"
#include "Climb.h"
#include "Excursion.h"
#include "features/dungeons/messages.h"
#include "gamedata/Scenes.h"
#include "screens/texts.h"

namespace mining {

using namespace demo;

enum Refusal { levelTooLow = -2101 };

const Value& terms() { return table("hook_wk")[1]; }

// A player who logs in again on a floor that he has already cleared continues on the next one. His client isn't told
// the cleared floor again, because it counts each floor that it hears of.
void cameBackToTower(Role& role);
struct Mines : Climb {
    static constexpr const char* saved = "mines";
    static constexpr Kind kind{.scene = Map_WKTTT,
                               .floors = "wk_tongguan",
                               .cleared = mineTowerCleared,
                               .failed = mineTowerFailed,
                               .venue = {cameBackToTower}};
    explicit Mines(Role& role) : Climb(role, kind) {}
};
void cameBackToTower(Role& role) { role.get<Mines>().goOn(); }
const OnDeed killed(Climb::heard<Mines>);

// The player's miner. He digs for a certain time, and finds a piece of ore every few seconds.
struct Digger {
    static constexpr const char* saved = "miner";
    explicit Digger(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(isHired, began, taken); }

    // Returns the level of the miner, from 1 on. 0 if the player has no miner.
    int32_t level() const {
        if (!isHired) return 0;
        auto highestLevel = static_cast<int32_t>(terms()["uplevel_id"].size());
        return std::min(1 + role.get<Mines>().highest, highestLevel);
    }
    int32_t secondsToDig() const { return termOfLevel("kg_time"); }
    bool isBack() const { return began && role.server.seconds() - began >= secondsToDig(); }

    // The number of pieces that the player can collect now.
    int32_t found() const {
        if (!began) return 0;
        int32_t secondsDug = std::min(role.server.seconds() - began, secondsToDig());
        return secondsDug / termOfLevel("time_rate") - taken;
    }
    // Returns the pieces that the player can collect now, by their kinds. Every fourth piece is of the better kind. The
    // result is empty if there is nothing to collect.
    std::vector<MinedGoods> goods() const {
        int32_t pieces = found(), betterPieces = (taken + pieces) / 4 - taken / 4;
        if (pieces <= 0) return {};
        const Value& kinds = terms()["show"];
        return {{kinds[0].i(), pieces - betterPieces}, {kinds[1].i(), betterPieces}};
    }

    Role& role;
    int32_t isHired = 0;
    int32_t began = 0;  // the second in which he began to dig; 0 while he is idle
    int32_t taken = 0;  // pieces that the player has collected since then

private:
    int32_t termOfLevel(const char* column) const { return terms()[column][level() - 1].i(1); }
};

// Returns the player's miner. If the clock of the machine was set back, the miner would have begun to dig in the
// future. In this case he begins now.
Digger& diggerOf(Role& role) {
    auto& digger = role.get<Digger>();
    digger.began = std::min(digger.began, role.server.seconds());
    return digger;
}

const OnCommand state(askMine, [](Role& role, int32_t) {
    const Digger& digger = diggerOf(role);
    return Miner{.lvl = digger.level(), .time = digger.began, .goods = digger.goods()};
});

// The player needs a certain VIP level or a certain level to hire the miner.
const OnCommand hire(hireMiner, [](Role& role, int32_t) {
    auto& digger = role.get<Digger>();
    if (digger.isHired) throw Refused{Texts::conditionsNotMet};
    if (role.record.vip < terms().i("vip") && role.record.lvl < terms().i("level")) throw Refused{levelTooLow};
    role.get<Bag>().spend(terms()["uplevel_id"][0].i(), terms()["uplevel_num"][0].i());
    digger.isHired = 1;
});

void collect(Role& role, Digger& digger, const std::vector<MinedGoods>& goods) {
    if (!role.get<Bag>().hasRoom(2)) throw Refused{Texts::bagFull};
    int32_t pieces = 0;
    for (auto [item, count] : goods) {
        if (count) role.get<Bag>().give(item, count, Came::Reward);
        pieces += count;
    }
    digger.taken += pieces;
    if (digger.isBack()) digger.began = digger.taken = 0;
}

// The button has two meanings: the player collects what the miner has found. If there is nothing to collect and the
// miner isn't digging, he is sent to dig.
const OnCommand dispatch(dispatchMiner, [](Role& role, int32_t) {
    auto& digger = diggerOf(role);
    if (!digger.isHired) throw Refused{Texts::conditionsNotMet};
    auto goods = digger.goods();
    if (!goods.empty()) {
        collect(role, digger, goods);
        return;
    }
    bool isDigging = digger.began && !digger.isBack();
    if (isDigging) throw Refused{Texts::conditionsNotMet};
    digger.began = role.server.seconds();
    digger.taken = 0;
});

// The mine's tower.
const OnCommand climbed(askMineFloor, [](Role& role) { return int32_t{role.get<Mines>().highest}; });
const OnCommand enter(enterMineTower, [](Role& role) { role.get<Mines>().enter(role.get<Mines>().highest + 1); });
const OnCommand next(climbMineTower, [](Role& role) { role.get<Mines>().next(); });
const OnCommand leave(leaveMineTower, [](Role& role) { role.get<Excursion>().end(); });

}  // namespace mining
