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
    return hasReached(role, row.i("get_condition1"));
});

constexpr int32_t heroShield = 2102;
const OnActivity shield(heroShield, OnActivity::never);

}  // namespace
