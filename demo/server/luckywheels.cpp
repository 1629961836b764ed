// Two wheels: ingots that one has bought turn the first one, and ingots that one has spent the other.
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "Recharged.h"
#include "screens/texts.h"

namespace luckywheels {

using namespace demo;

using All = XinHuoDongGanS;

enum Refusal { notYet = -3703 };

struct WheelPrizes {
    static constexpr const char* saved = "luckywheels";
    std::map<int32_t, std::vector<int32_t>> won;  // by activity
};

const Value& turns(int32_t id) { return table("other_activity")[id]; }

// What turns have not used yet.
int32_t ingotsFor(const Role& role, int32_t id, const std::vector<int32_t>& won) {
    int32_t ingots = id == All::XiaoHaoZhuanId ? role.get<Effort>().spent : role.get<Recharged>().all();
    for (size_t turn = 0; turn < won.size(); ++turn) {
        const Value& row = turns(id)[static_cast<int64_t>(turn)];
        ingots -= row.i("special_condition") * row.i("get_condition1");
    }
    return std::max(0, ingots);
}
bool canTurn(const Role& role, int32_t id, const std::vector<int32_t>& won) {
    const Value& next = turns(id)[std::ssize(won)];
    return !next.isNull() && ingotsFor(role, id, won) >= next.i("special_condition") * next.i("get_condition1");
}

// Of a turn that was made the state says what it won.
template <int32_t id> XinHuoDong stateOf(Role& role) {
    XinHuoDong shown{id, {}, {}};
    const std::vector<int32_t>& won = role.get<WheelPrizes>().won[id];
    for (int32_t cid : won) shown.state.push_back({static_cast<int32_t>(shown.state.size()), cid});
    if (canTurn(role, id, won))
        shown.state.push_back({static_cast<int32_t>(shown.state.size()), XinHuoDong::Claimable});
    return shown;
}
// One that he hasn't won yet.
ItemCount nextPrize(int32_t id, const std::vector<int32_t>& won) {
    const Value& row = turns(id)[std::ssize(won)];
    std::vector<ItemCount> left;
    for (int place = 0; place < static_cast<int>(row["award_items"].size()); ++place)
        if (int32_t cid = row["award_items"][place].i(); !has(won, cid))
            left.push_back({cid, row["award_num"][place].i(1)});
    return left.empty() ? throw Refused{notYet} : left[static_cast<size_t>(pick(left.size()))];
}
template <int32_t id> void turn(Role& role, int32_t row) {
    auto& won = role.get<WheelPrizes>().won[id];
    if (row != std::ssize(won) || !canTurn(role, id, won)) throw Refused{notYet};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    ItemCount prize = nextPrize(id, won);
    takeDue(role, [&] { won.push_back(prize.cid); });
    role.get<Bag>().give(prize.cid, prize.count, Came::Found);
}

const OnActivity bought(All::ChongZhiZhuanId, stateOf<All::ChongZhiZhuanId>, turn<All::ChongZhiZhuanId>);
const OnActivity spent(All::XiaoHaoZhuanId, stateOf<All::XiaoHaoZhuanId>, turn<All::XiaoHaoZhuanId>);
template <int32_t id> int32_t pointsFor(Role& role) { return ingotsFor(role, id, role.get<WheelPrizes>().won[id]); }
const OnSpecial boughtPoints(All::WheelPoints, pointsFor<All::ChongZhiZhuanId>);
const OnSpecial spentPoints(All::ConsumptionPoints, pointsFor<All::XiaoHaoZhuanId>);

// Behind the answer to what he pays for.
const OnDeed counts([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Spent || !isActivityOn(role, All::XiaoHaoZhuanId)) return;
    role.server.after(1, role, int32_t{All::XiaoHaoZhuanId}, tellActivity);
});

// All turns that he could make now.
const OnDue left("幸运抽奖", {[](const Role& role, DueList& due) {
                     for (int32_t id : {All::ChongZhiZhuanId, All::XiaoHaoZhuanId}) {
                         std::vector<int32_t> won = valueIn(role.get<WheelPrizes>().won, id);
                         while (isActivityOn(role, id) && canTurn(role, id, won)) {
                             due.add(id * 100 + static_cast<int32_t>(won.size()), 0, {nextPrize(id, won)});
                             won.push_back(due.all.back().items[0].cid);
                         }
                     }
                 }});

}  // namespace luckywheels
