// Shows the player how much experience he gains, and what a new level brings.
#include "base/clock.h"
#include "base/lists.h"
#include "engine/effects/EffectUtil.h"
#include "features/character/levels/messages.h"
#include "features/guidepanels/domains/events.h"
#include "features/tasks/daily/events.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "login/AnUtil.h"
#include "login/events.h"
#include "screens/NewSoundControl.h"
#include "script/ScriptEvents.h"
#include "session/hud/events.h"
#include "session/hud/PaoDianTishiView.h"
#include "session/hud/RollViews.h"
#include "world/entities/events.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

namespace {

using Fuzhu = FuzhuDatacontrol;

// Whether the player gains this experience every few seconds without doing anything, for example in the bath.
bool isGainedIdly(int32_t source) {
    constexpr int32_t bath = 16, throne = 19, worship = 32;
    if (source == throne) return MapUtil::here() == MAP_THRONE;
    return source == bath || source == worship;
}

// The server reports a new level first, and then the gain of experience that led to it. The total in the second message
// still belongs to the old level. So it is ignored once after each new level.
struct NewLevel : Owner {
    bool ignoresNextTotal = false;
};

const ScriptEvent<> r_paodianmobai("r_paodianmobai");

void reportIdleGain(int64_t gain) {
    *session<PaoDianTishiView>().isMobai += gain;
    if (MapUtil::here() == MAP_THRONE) SendEvent(r_paodianmobai);
    SendEvent(Events::r_paodianchongzhi);
}

// The player has gained experience. `total` is what he has towards his next level, and `source` tells where the gain
// comes from.
const OnFight experience(experienceChanged, [](PlayerData& me, int64_t gain, int64_t total, int32_t source) {
    constexpr int32_t gainedText = 14006, gainedExpText = 210991, currencyNames = 10170;
    constexpr size_t experienceName = 5;
    bool isOldTotal = session<NewLevel>().ignoresNextTotal;
    session<NewLevel>().ignoresNextTotal = false;

    if (isGainedIdly(source)) reportIdleGain(gain);
    if (MapUtil::here() == MAP_XINGCHEN) SendEvent(Events::XINGCHENXILIPAODIAN_EXP, gain);
    if (source && ExpRollView::isLarge(gain)) ExpRollView::getView().gundong(gain);
    Prompts::received(language(gainedExpText, gain));
    SendEvent(Events::addchat,
              ChatObjVO{.cont = language(gainedText, gain) + languageList(currencyNames, experienceName)});

    if (isOldTotal) return;
    me.exp = total;
    SendEvent(Events::playerexpchange, false);
});

void switchOn(Fuzhu::Setting setting) {
    Fuzhu::arr[setting] = 1;
    SendEvent(Events::s_savefuzhudata);
    SendEvent(Events::setfuzhudata);
}

// Switches on the settings and opens the daily tasks that belong to the levels after `before`, up to `level`. The
// player may have gained several levels at once.
void unlockFeatures(int32_t before, int32_t level) {
    constexpr int32_t levelReachedText = 10221, settingsPrompt = 14;
    constexpr int32_t showAllLevel = 70, usualComboLevel = 50, settingsLevel = 10;
    auto isReached = [=](int32_t goal) { return before < goal && goal <= level; };
    Prompts::received(language(levelReachedText, level));

    int32_t comboLevel = table("fight_sundry")[4].i("level");
    if (comboLevel == 0) comboLevel = usualComboLevel;
    if (isReached(comboLevel)) switchOn(Fuzhu::autoZhenBaoSkill);
    if (isReached(showAllLevel)) switchOn(Fuzhu::xianDuixiang);
    if (isReached(settingsLevel)) SendEvent(Events::zhutishi, settingsPrompt);

    if (isReached(table("loop_award").i("open_level"))) SendEvent(Events::S_set_Loop);
    bool hasNewDailyTask = any(table("t_routine").fields(), [&](const Value::Field& task) {
        return isReached(task.value["accept"].i("min_level"));
    });
    if (hasNewDailyTask || isReached(table("entrust").i("level"))) SendEvent(Events::s_richang);
}

// Plays the effect and the sound of a new level, at most once a second for each player.
void celebrate(User& player) {
    constexpr double pause = 1000;  // milliseconds
    if (CacheTimer::time - player.celebratedAt < pause) return;
    player.celebratedAt = CacheTimer::time;
    player.body->addeffect(EffectUtil::getEffect("sj"));
    NewSoundControl::getInstance().playAudio("shengji");
}

const OnFight levelUp(levelChanged,
                      [](User& player, int32_t level, int64_t exp, int64_t hp, int32_t mp, int32_t innerPower) {
                          AnData& data = player.anData();
                          int32_t oldLevel = data.lvl;
                          bool isHigher = level > oldLevel;
                          data.lvl = level;
                          data.maxhp = hp;
                          data.mp = data.maxmp = mp;
                          data.NeiGong = data.maxNeiGongMP = innerPower;
                          live(player, hp);
                          player.sprite.updataBar();
                          if (isHigher) celebrate(player);
                          if (!data.self) return;  // another player

                          myself().exp = exp;
                          myself().maxexp = AnUtil::getMaxExp(level);
                          if (isHigher) {
                              session<NewLevel>().ignoresNextTotal = true;
                              unlockFeatures(oldLevel, level);
                          }
                          SendEvent(Events::playerhpmpchange);
                          SendEvent(Events::playerlvlup);
                          SendEvent(Events::playerexpchange, true);
                      });

}  // namespace
