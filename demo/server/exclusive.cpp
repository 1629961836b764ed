#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "Heroes.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "Scene.h"

namespace exclusive {

using namespace demo;

using All = XinHuoDongGanS;

void payForCircle(Role& role, int32_t, const Value& row) {
    role.get<Bag>().spend(row.i("get_condition1"), row.i("get_condition1_num"));
}
const OnActivity circle(All::expfaZhengId,
                        {.isDue = OnActivity::always, .pay = payForCircle, .isForSale = OnActivity::onlySold});
const OnExpRate more([](Role& role) {
    const Value& row = table("other_activity")[All::expfaZhengId][0];
    return takenOf(role, All::expfaZhengId, 0) ? table("state")[row.i("award_num")].i("percent") : 0;
});

const OnActivity honour(All::shenZhuangId, [](const Role& role, int32_t, const Value& row) {
    return hasReached(role, row.i("get_condition1"));
});

// Whoever has bought enough has shields for his heroes, for good.
constexpr int32_t heroShield = 2102;
const OnActivity shield(heroShield, OnActivity::never);
struct ShieldSavings {
    static constexpr const char* saved = "heroshield";
    int32_t ingots = 0;
};
const OnDeed charged([](Role& role, Deed deed, int32_t, int32_t ingots) {
    Heroes& heroes = role.get<Heroes>();
    if (deed != Deed::Charged || heroes.isShielded || !isActivityOn(role, heroShield)) return;
    int32_t needed = table("other_activity")[heroShield][0].i("get_condition1_num");
    int32_t& saved = role.get<ShieldSavings>().ingots;
    saved += ingots;
    if (saved < needed) return;
    heroes.isShielded = true;
    heroes.change();
    role.get<Mailbox>().send({.title = "英雄神盾", .text = "神盾已成！从现在起，它会为你的英雄挡下伤害。"});
});

}  // namespace exclusive
