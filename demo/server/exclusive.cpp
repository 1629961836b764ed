#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnActivity.h"
#include "Scene.h"

using namespace demo;

namespace {

using All = XinHuoDongGanS;

const OnActivity circle(All::expfaZhengId, OnActivity::always, [](Role& role, int32_t, const Value& row) {
    payWith(role, row.i("get_condition1"), row.i("get_condition1_num"));
});
const OnExpRate more([](Role& role) {
    const Value& row = table("other_activity")[All::expfaZhengId][0];
    return takenOf(role, All::expfaZhengId, 0) ? table("state")[row.i("award_num")].i("percent") : 0;
});

const OnActivity honour(All::shenZhuangId, [](Role& role, int32_t, const Value& row) {
    constexpr int32_t rebirths = 1000;
    int32_t needs = row.i("get_condition1");
    return needs > rebirths ? role.get<Player>().look.nhlvl >= needs % rebirths : role.record.lvl >= needs;
});

constexpr int32_t heroShield = 2102;
const OnActivity shield(heroShield, OnActivity::never);

}  // namespace
