// The changes of the player's own attributes and of the points that he collects, such as talent points and prestige.
// See OnUpdate.
#include "gamedata/ErrorUtil.h"
#include "gamedata/fightValues.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/registry.h"
#include "script/session.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"
#include "world/replication/updates.h"

void tellOfChange(int32_t change, int32_t gained, int32_t lost) {
    int32_t text = 0;
    if (change > 0) text = gained;
    if (change < 0) text = lost;
    if (text) Prompts::received(language(text, std::abs(int64_t{change})));
}

namespace {

const Refusal ownAttributes(Silent, {askAttributes});

using Unused = int32_t;  // a value of the message that the client ignores
using Own = PlayerData;

void setAttributes(Own& me, const FightValues& values) {
    values.apply(me);
    SendEvent(Events::playerprochange);
}
const OnFight attributes(9, [](Own& me, const FightValues& values) { setAttributes(me, values); });

// Asks for the player's attributes at the beginning of the session. Later the server sends each change.
struct PlayerInfoControl : BaseControl {
    PlayerInfoControl() {
        reply(askAttributes, [](const FightValues& values) { setAttributes(myself(), values); });
    }
    void start() override { con.Send(askAttributes); }
};
const Controller<PlayerInfoControl> playerInfoControl;

// The texts for points that the player has got or spent.
namespace PointTexts {
constexpr int32_t gotTalentPoints = 21127, spentTalentPoints = 21128;
constexpr int32_t gotInnerForce = 10284, spentInnerForce = 10283;
constexpr int32_t gotMerit = 218001, gotPrestige = 180210;
// For each of the five constellations: its star power (星力), and its star light (星辉), which only two of them have.
constexpr int32_t gotStarPower[] = {10274, 10276, 10278, 10280, 1028211};
constexpr int32_t gotStarLight[] = {102810, 102811, 0, 0, 0};
}  // namespace PointTexts

const OnFight talents(16, [](Own& me, int32_t change, Unused, int32_t points) {
    me.tf = points;
    tellOfChange(change, PointTexts::gotTalentPoints, PointTexts::spentTalentPoints);
    SendEvent(Events::upnewtianfujifen);
});
const OnFight ownStars(18, [](Own&, int32_t power, Unused, int32_t constellation, int32_t light) {
    size_t index = static_cast<size_t>(std::clamp(constellation, 0, 4));
    tellOfChange(power, PointTexts::gotStarPower[index], 0);
    tellOfChange(light, PointTexts::gotStarLight[index], 0);
    SendEvent(Events::updatexingchenjifen);
});
const OnFight ownForce(22, [](Own& me, int32_t change, Unused, int64_t experience) {
    me.NeiGongExp = experience;
    tellOfChange(change, PointTexts::gotInnerForce, PointTexts::spentInnerForce);
    SendEvent(Events::updataCurrShieldExp, experience);
});
const OnFight reincarnation(24, [](Own& me, Unused, Unused, int32_t exp, int32_t level, int32_t points) {
    me.lunexp = exp;
    me.lunlvl = level;
    me.lunpoin = points;
    SendEvent(Events::updataVitalityValue);
});
const OnFight merit(26, [](Own& me, int32_t change, Unused, int32_t points) {
    me.gongxunzhi = points;
    tellOfChange(change, PointTexts::gotMerit, 0);
    SendEvent(Events::r_gongxun);
});
const OnFight drinks(28, [](Own& me, Unused, Unused, int32_t count) { me.DrinkerNum = count; });
// The player has earned cultivation (修为), which he needs for the next rebirth, or was reborn.
const OnFight ownRebirth(30, [](Own& me, int32_t current, Unused, int32_t cultivation, int32_t level, int32_t count) {
    me.currTranXW = current;
    me.trangeXW = cultivation;
    me.trangeLvl = level;
    me.tranNum = count;
    SendEvent(Events::renturnchangetranlvl);
    SendEvent(Events::up_nchangetranlvl);
});

// Whether the server has sent the player's prestige since the login. The first message only contains what he had
// before.
struct Prestige : Owner {
    bool isKnown = false;
};
const OnInfo prestige(15, [](Own& me, int64_t points, int32_t level, int32_t earnedHere) {
    bool wasKnown = session<Prestige>().isKnown;
    session<Prestige>().isKnown = true;
    int64_t gain = wasKnown ? points - me.weiMing : 0;
    me.weiMing = points;
    me.weiMingLvl = level;
    if (gain > 0) Prompts::received(language(PointTexts::gotPrestige, gain));
    if (MapUtil::here() == MAP_XINGCHEN && earnedHere) SendEvent(Events::XINGCHENXILIPAODIAN_PRESTIGE, earnedHere);
    SendEvent(Events::upshengwangshowtishi);
});
const OnInfo emblem(15, [](User& user) { user.upDateTitle(); });  // after the row above, because it shows the new level

}  // namespace
