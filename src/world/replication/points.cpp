// What the player's own character gathers beside experience, and how strong it is.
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
    int32_t text = change > 0 ? gained : change < 0 ? lost : 0;
    if (text) Prompts::received(language(text, std::abs(int64_t{change})));
}

namespace {

const Refusal ownAttributes(Silent, {askAttributes});

using Unused = int32_t;
using Own = PlayerData;

void setAttributes(Own& me, const FightValues& now) {
    now.apply(me);
    SendEvent(Events::playerprochange);
}
const OnFight attributes(9, [](Own& me, const FightValues& now) { setAttributes(me, now); });

// The session begins with them.
struct PlayerInfoControl : BaseControl {
    PlayerInfoControl() {
        reply(askAttributes, [](const FightValues& now) { setAttributes(myself(), now); });
    }
    void start() override { con.Send(askAttributes); }
};
const Controller<PlayerInfoControl> playerInfoControl;

const OnFight talents(16, [](Own& me, int32_t change, Unused, int32_t now) {
    me.tf = now;
    tellOfChange(change, 21127, 21128);
    SendEvent(Events::upnewtianfujifen);
});
// Of two kinds for each constellation.
const OnFight ownStars(18, [](Own&, int32_t first, Unused, int32_t constellation, int32_t second) {
    constexpr int32_t gained[] = {10274, 10276, 10278, 10280, 1028211}, besides[] = {102810, 102811, 0, 0, 0};
    size_t place = static_cast<size_t>(std::clamp(constellation, 0, 4));
    tellOfChange(first, gained[place], 0);
    tellOfChange(second, besides[place], 0);
    SendEvent(Events::updatexingchenjifen);
});
const OnFight ownForce(22, [](Own& me, int32_t change, Unused, int64_t now) {
    me.NeiGongExp = now;
    tellOfChange(change, 10284, 10283);
    SendEvent(Events::updataCurrShieldExp, now);
});
const OnFight reincarnation(24, [](Own& me, Unused, Unused, int32_t exp, int32_t level, int32_t points) {
    me.lunexp = exp;
    me.lunlvl = level;
    me.lunpoin = points;
    SendEvent(Events::updataVitalityValue);
});
const OnFight merit(26, [](Own& me, int32_t change, Unused, int32_t now) {
    me.gongxunzhi = now;
    tellOfChange(change, 218001, 0);
    SendEvent(Events::r_gongxun);
});
const OnFight drinks(28, [](Own& me, Unused, Unused, int32_t count) { me.DrinkerNum = count; });
const OnFight ownRebirth(30, [](Own& me, int32_t current, Unused, int32_t cultivation, int32_t level, int32_t count) {
    me.currTranXW = current;
    me.trangeXW = cultivation;
    me.trangeLvl = level;
    me.tranNum = count;
    SendEvent(Events::renturnchangetranlvl);
    SendEvent(Events::up_nchangetranlvl);
});

// What he has when he comes isn't gained.
struct Prestige : Owner {
    bool isTold = false;
};
const OnInfo prestige(15, [](Own& me, int64_t now, int32_t level, int32_t earned) {
    int64_t gain = std::exchange(session<Prestige>().isTold, true) ? now - me.weiMing : 0;
    me.weiMing = now;
    me.weiMingLvl = level;
    if (gain > 0) Prompts::received(language(180210, gain));
    if (MapUtil::here() == MAP_XINGCHEN && earned) SendEvent(Events::XINGCHENXILIPAODIAN_PRESTIGE, earned);
    SendEvent(Events::upshengwangshowtishi);
});
const OnInfo emblem(15, [](User& user) { user.upDateTitle(); });  // behind that row: it shows the new level

}  // namespace
