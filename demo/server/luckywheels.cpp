// Two wheels: ingots that one has bought turn the first one, and ingots that one has spent the other.
#include "Bag.h"
#include "base/lists.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "Recharged.h"

namespace luckywheels {

using namespace demo;

using All = XinHuoDongGanS;

enum Refusal { notYet = -3703, bagFull = -1406 };

struct WheelPrizes {
    static constexpr const char* saved = "luckywheels";
    std::map<int32_t, std::vector<int32_t>> won;  // by activity
};

const Value& turns(int32_t id) { return table("other_activity")[id]; }

// What turns have not used yet.
int32_t ingotsFor(Role& role, int32_t id) {
    int32_t ingots = id == All::XiaoHaoZhuanId ? role.get<Effort>().spent : role.get<Recharged>().all();
    for (size_t turn = 0; turn < role.get<WheelPrizes>().won[id].size(); ++turn) {
        const Value& row = turns(id)[static_cast<int64_t>(turn)];
        ingots -= row.i("special_condition") * row.i("get_condition1");
    }
    return std::max(0, ingots);
}
bool canTurn(Role& role, int32_t id) {
    const Value& next = turns(id)[std::ssize(role.get<WheelPrizes>().won[id])];
    return !next.isNull() && ingotsFor(role, id) >= next.i("special_condition") * next.i("get_condition1");
}

// Of a turn that was made the state says what it won.
template <int32_t id> XinHuoDong stateOf(Role& role) {
    XinHuoDong shown{id, {}, {}};
    for (int32_t cid : role.get<WheelPrizes>().won[id])
        shown.state.push_back({static_cast<int32_t>(shown.state.size()), cid});
    if (canTurn(role, id)) shown.state.push_back({static_cast<int32_t>(shown.state.size()), XinHuoDong::Claimable});
    return shown;
}
template <int32_t id> void turn(Role& role, int32_t row) {
    auto& won = role.get<WheelPrizes>().won[id];
    if (row != std::ssize(won) || !canTurn(role, id)) throw Refused{notYet};
    if (!role.get<Bag>().hasRoom()) throw Refused{bagFull};
    const Value &prizes = turns(id)[row]["award_items"], &counts = turns(id)[row]["award_num"];
    std::vector<int32_t> left;
    for (int32_t place = 0; place < static_cast<int32_t>(prizes.size()); ++place)
        if (!has(won, prizes[place].i())) left.push_back(place);
    if (left.empty()) throw Refused{notYet};
    int32_t place = left[static_cast<size_t>(pick(left.size()))];
    won.push_back(prizes[place].i());
    role.get<Bag>().give(prizes[place].i(), counts[place].i(1), Came::Found);
}

const OnActivity bought(All::ChongZhiZhuanId, stateOf<All::ChongZhiZhuanId>, turn<All::ChongZhiZhuanId>);
const OnActivity spent(All::XiaoHaoZhuanId, stateOf<All::XiaoHaoZhuanId>, turn<All::XiaoHaoZhuanId>);
const OnSpecial boughtPoints(All::WheelPoints, [](Role& role) { return ingotsFor(role, All::ChongZhiZhuanId); });
const OnSpecial spentPoints(All::ConsumptionPoints, [](Role& role) { return ingotsFor(role, All::XiaoHaoZhuanId); });

// Behind the answer to what he pays for.
const OnDeed counts([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Spent || !isActivityOn(role, All::XiaoHaoZhuanId)) return;
    role.server.after(1, role, int32_t{All::XiaoHaoZhuanId}, tellActivity);
});

}  // namespace luckywheels
