// Experience, and the levels that it brings.
#include "engine/effects/EffectUtil.h"
#include "features/guidepanels/domains/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "login/AnUtil.h"
#include "screens/NewSoundControl.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "session/hud/PaoDianTishiView.h"
#include "session/hud/RollViews.h"
#include "world/entities/events.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

namespace {

using Unused = int32_t;

// Some of it comes by itself, every few seconds.
bool comesByItself(int32_t source) {
    constexpr int32_t bath = 16, throne = 19, worship = 32;
    return source == bath || source == worship || (source == throne && MapUtil::here() == MAP_THRONE);
}

// What monsters bring passes by; what is given for something rolls up as a large number.
const OnFight experience(5, [](PlayerData& me, int64_t gain, int64_t exp, int32_t source) {
    constexpr int32_t large = 1000000;
    me.exp = exp;
    if (comesByItself(source)) {
        session<PaoDianTishiView>().isMobai += gain;
        SendEvent(Events::r_paodianchongzhi);
    }
    if (MapUtil::here() == MAP_XINGCHEN) SendEvent(Events::XINGCHENXILIPAODIAN_EXP, gain);
    if (source && gain > table("fight_sundry").i("11", large)) ExpRollView::getView().gundong(gain);
    Prompts::received(language(210991, gain));
    SendEvent(Events::playerexpchange, false);
});

const OnFight levelUp(20, [](User& who, int32_t level, Unused, Unused, int64_t hp, int32_t mp, int32_t force) {
    AnData& data = who.anData();
    bool isHigher = level > std::exchange(data.lvl, level);
    data.hp = data.maxhp = hp, data.mp = data.maxmp = mp, data.NeiGong = data.maxNeiGongMP = force;
    who.sprite.updataBar();
    if (isHigher) who.body->addeffect(EffectUtil::getEffect("sj"));
    if (!data.self) return;
    myself().maxexp = AnUtil::getMaxExp(level);
    if (isHigher) NewSoundControl::getInstance().playAudio("shengji");
    SendEvent(Events::playerhpmpchange);
    SendEvent(Events::playerlvlup);
    SendEvent(Events::playerexpchange, true);
    if (level == table("entrust").i("level")) SendEvent(Events::s_richang);
});

}  // namespace
