// Activities with permanent advantages: the experience circle (经验法阵), equipment for reached levels (荣耀装备), and
// the shield of the heroes (英雄神盾).
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Heroes.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "Scene.h"

namespace exclusive {

using namespace demo;

using Activities = XinHuoDongGanS;

void payForCircle(Role& role, int32_t, const Value& row) {
    role.get<Bag>().spend(row.i("get_condition1"), row.i("get_condition1_num"));
}
const OnActivity circle(Activities::expfaZhengId,
                        {.isDue = OnActivity::always, .pay = payForCircle, .isForSale = OnActivity::onlySold});
// After buying the circle the player gets more experience for monsters. Its state contains the percentage.
const OnExpRate circleRate([](Role& role) {
    bool hasCircle = takenOf(role, Activities::expfaZhengId, 0) > 0;
    if (!hasCircle) return 0;
    int32_t state = table("other_activity")[Activities::expfaZhengId][0].i("award_num");
    return table("state")[state].i("percent");
});

const OnActivity honour(Activities::shenZhuangId, [](const Role& role, int32_t, const Value& row) {
    return hasReached(role, row.i("get_condition1"));
});

// When the player has bought a certain number of ingots, his heroes get a permanent shield.
constexpr int32_t heroShield = 2102;
const OnActivity shield(heroShield, OnActivity::never);
struct ShieldSavings {
    static constexpr const char* saved = "heroshield";
    int32_t ingots = 0;  // bought since the activity began
};
const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t ingots) {
    Heroes& heroes = role.get<Heroes>();
    if (deed != Deed::Charged || heroes.isShielded || !isActivityOn(role, heroShield)) return;
    int32_t neededIngots = table("other_activity")[heroShield][0].i("get_condition1_num");
    int32_t& boughtIngots = role.get<ShieldSavings>().ingots;
    boughtIngots += ingots;
    if (boughtIngots < neededIngots) return;
    heroes.isShielded = true;
    heroes.change();
    role.get<Mailbox>().send({.title = "英雄神盾", .text = "神盾已成！从现在起，它会为你的英雄挡下伤害。"});
});

}  // namespace exclusive
