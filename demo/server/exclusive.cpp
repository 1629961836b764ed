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

// The experience circle: the player buys it once, and from then on gets more experience for each monster that he kills.
// The row contains the item that the circle costs, and how many of them.
void payForCircle(Role& role, int32_t, const Value& row) {
    role.get<Bag>().spend(row.i("get_condition1"), row.i("get_condition1_num"));
}
const OnActivity circle(Activities::expfaZhengId,
                        {.isDue = OnActivity::always, .pay = payForCircle, .isForSale = OnActivity::onlySold});
// The bonus for the experience from monsters, in percent: 0 without the circle. The reward in the circle's row is a
// buff, and the row of this buff in the table "state" contains the percentage.
const OnExpRate circleRate([](Role& role) {
    bool hasCircle = takenOf(role, Activities::expfaZhengId, 0) > 0;
    if (!hasCircle) return 0;
    int32_t buff = table("other_activity")[Activities::expfaZhengId][0].i("award_num");
    return table("state")[buff].i("percent");
});

// Each piece of equipment can be claimed from a certain level on.
const OnActivity honour(Activities::shenZhuangId, [](const Role& role, int32_t, const Value& row) {
    return hasReached(role, row.i("get_condition1"));
});

// The shield of the heroes: when the player has bought a certain number of ingots, his heroes get a permanent shield.
// He gets it at once and can't claim it, so the activity's reward is never due.
constexpr int32_t heroShield = 2102;
const OnActivity shield(heroShield, OnActivity::never);
struct ShieldSavings {
    static constexpr const char* saved = "heroshield";
    int32_t ingots = 0;  // bought since the activity began
};
// Counts the ingots that the player buys while the activity is on, and gives his heroes the shield when they are
// enough.
const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t ingots) {
    Heroes& heroes = role.get<Heroes>();
    if (deed != Deed::Charged) return;
    if (heroes.isShielded || !isActivityOn(role, heroShield)) return;
    int32_t neededIngots = table("other_activity")[heroShield][0].i("get_condition1_num");
    int32_t& boughtIngots = role.get<ShieldSavings>().ingots;
    boughtIngots += ingots;
    if (boughtIngots < neededIngots) return;
    heroes.isShielded = true;
    heroes.change();  // sends their new attributes to the client
    role.get<Mailbox>().send({.title = "英雄神盾", .text = "神盾已成！从现在起，它会为你的英雄挡下伤害。"});
});

}  // namespace exclusive
