// The lucky wheel and the lucky grab: luck for who buys, spends or has tickets.
#include "Bag.h"
#include "Deeds.h"
#include "features/opsactivities/draws/events.h"
#include "features/opsactivities/draws/messages.h"
#include "features/opsactivities/window/messages.h"
#include "Lots.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace wheels {

using namespace demo;

enum Refusal { notYet = -2222 };

struct Luck {
    static constexpr const char* saved = "luck";
    int32_t turns = 0, draws = 0;
    std::vector<int32_t> opened;
};

ItemCount prizeAt(const Value& tier, int32_t place) {
    return {tier["random_item"][place].i(), tier["random_num"][place].i(1)};
}
int32_t drawOne(Role& role, const Value& tier, Came how) {
    int32_t place = pick(tier["random_item"].size());
    ItemCount prize = prizeAt(tier, place);
    role.get<Bag>().give(prize.cid, prize.count, how);
    return place;
}

const Value& wheel() { return table("back_lucky_big_box")[1]; }
WheelState wheelOf(const Role& role, int32_t turns) {
    const auto& effort = role.get<Effort>();
    return {1, effort.chargedInAll(), turns * wheel().i("recharge_num"), effort.spent, turns * wheel().i("sub_num")};
}
bool isDue(const Role& role, int32_t turns) {
    WheelState now = wheelOf(role, turns);
    return now.czmoneynum - now.xhmoneynum >= wheel().i("recharge_num") &&
           now.xhzuanshinum - now.xhchounum >= wheel().i("sub_num");
}
const OnDeed counts([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Charged && deed != Deed::Spent) return;
    role.server.after(1, role, [](Role& role) {
        if (isDue(role, role.get<Luck>().turns)) role.send(operationsChanged, int32_t{ActivityVO::Wheel});
    });
});
const OnCommand wheelInfo(Events::send_dazhuanpan_info,
                          [](Role& role) { return wheelOf(role, role.get<Luck>().turns); });
const OnCommand turn(turnLuckyWheel, [](Role& role) {
    mustRun(role, ActivityVO::Wheel);
    int32_t& turns = role.get<Luck>().turns;
    if (!isDue(role, turns)) throw Refused{notYet};
    if (!role.get<Bag>().hasRoom()) throw Refused{Texts::bagFull};
    takeDue(role, [&] { ++turns; });
    int32_t prize = drawOne(role, wheel(), Came::Found);
    record(role, ActivityVO::Wheel, wheel()["random_item"][prize].i(), wheel()["random_num"][prize].i(1));
    return prize;
});

const OnDue turns("幸运转盘", {[](const Role& role, DueList& due) {
                      if (runningOperationOf(role, ActivityVO::Wheel).isNull()) return;
                      for (int32_t turn = role.get<Luck>().turns; isDue(role, turn); ++turn)
                          due.add(turn, 0, {prizeAt(wheel(), pick(wheel()["random_item"].size()))});
                  }});

const Value& grab() { return table("back_lucky_duobao")[1]; }
GrabState grabOf(Role& role) {
    GrabState state{1, role.get<Luck>().draws, {}};
    for (int32_t chest : role.get<Luck>().opened) state.listrr.push_back({chest, 1});
    return state;
}
const OnCommand grabInfo(askPrizeGrab, [](Role& role) { return grabOf(role); });
const OnCommand draw(drawFromPrizeWheel, [](Role& role, int32_t times) {
    mustRun(role, ActivityVO::Grab);
    if (times != 1 && times != 10) throw Refused{notYet};
    auto& bag = role.get<Bag>();
    if (!bag.hasRoom(times)) throw Refused{Texts::bagFull};
    const Value &kinds = grab()["single_sub"], &price = grab()[times == 1 ? "single_sub_num" : "ten_sub_num"];
    if (!bag.remove(kinds[1].i(), price[1].i())) bag.spend(kinds[0].i(), price[0].i());
    role.get<Luck>().draws += times;
    int32_t last = 0;
    Came how = times == 1 ? Came::Found : Came::Reward;  // the light shows a single one
    for (int32_t i = 0; i < times; ++i) last = drawOne(role, grab(), how);
    return last;
});
const OnCommand open(openPrizeChest, [](Role& role, int32_t chest) {
    mustRun(role, ActivityVO::Grab);
    auto& own = role.get<Luck>();
    if (chest < 0 || chest >= static_cast<int32_t>(grab()["award_count"].size()) ||
        own.draws < grab()["award_count"][chest].i())
        throw Refused{notYet};
    role.get<Bag>().claim(own.opened, chest, std::vector{grab()["award_item"][chest]},
                          std::vector{grab()["award_num"][chest]});
});
const OnDue chests("幸运夺宝", {[](const Role& role, DueList& due) {
                       const auto& own = role.get<Luck>();
                       if (runningOperationOf(role, ActivityVO::Grab).isNull()) return;
                       for (int chest = 0; chest < static_cast<int>(grab()["award_count"].size()); ++chest)
                           if (own.draws >= grab()["award_count"][chest].i() && !has(own.opened, chest))
                               due.add(chest, 0, {{grab()["award_item"][chest].i(), grab()["award_num"][chest].i(1)}});
                   }});

}  // namespace wheels
