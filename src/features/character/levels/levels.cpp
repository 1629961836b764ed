// Experience, and the levels that it brings.
#include "base/clock.h"
#include "base/lists.h"
#include "engine/effects/EffectUtil.h"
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

// Some of it comes by itself, every few seconds.
bool comesByItself(int32_t source) {
    constexpr int32_t bath = 16, throne = 19, worship = 32;
    return source == bath || source == worship || (source == throne && MapUtil::here() == MAP_THRONE);
}

// What has led to a new level is told behind it, and counts for the old one.
struct Risen : Owner {
    bool isNews = false;
};

const ScriptEvent<> r_paodianmobai("r_paodianmobai");
const OnFight experience(5, [](PlayerData& me, int64_t gain, int64_t exp, int32_t source) {
    constexpr size_t ofExperience = 5;
    bool isOld = std::exchange(session<Risen>().isNews, false);
    if (comesByItself(source)) {
        *session<PaoDianTishiView>().isMobai += gain;
        if (MapUtil::here() == MAP_THRONE) SendEvent(r_paodianmobai);
        SendEvent(Events::r_paodianchongzhi);
    }
    if (MapUtil::here() == MAP_XINGCHEN) SendEvent(Events::XINGCHENXILIPAODIAN_EXP, gain);
    if (source && ExpRollView::isLarge(gain)) ExpRollView::getView().gundong(gain);
    Prompts::received(language(210991, gain));
    SendEvent(Events::addchat, ChatObjVO{.cont = language(14006, gain) + languageList(10170, ofExperience)});
    if (isOld) return;
    me.exp = exp;
    SendEvent(Events::playerexpchange, false);
});

// Some of his settings suit him from then on, and other tasks come back each day. He may have risen by several levels.
void reach(int32_t before, int32_t level) {
    auto passes = [=](int32_t goal) { return before < goal && goal <= level; };
    constexpr int32_t showAllLevel = 70, usualComboLevel = 50, settingsLevel = 10, settingsPrompt = 14;
    Prompts::received(language(10221, level));
    int32_t comboLevel = table("fight_sundry")[4].i("level");
    auto set = [](Fuzhu::Setting setting) {
        Fuzhu::arr[setting] = 1;
        SendEvent(Events::s_savefuzhudata);
        SendEvent(Events::setfuzhudata);
    };
    if (passes(comboLevel ? comboLevel : usualComboLevel)) set(Fuzhu::autoZhenBaoSkill);
    if (passes(showAllLevel)) set(Fuzhu::xianDuixiang);
    if (passes(settingsLevel)) SendEvent(Events::zhutishi, settingsPrompt);
    if (passes(table("loop_award").i("open_level"))) SendEvent(Events::S_set_Loop);
    bool hasOtherDaily = any(table("t_routine").fields(),
                             [&](const Value::Field& task) { return passes(task.value["accept"].i("min_level")); });
    if (hasOtherDaily || passes(table("entrust").i("level"))) SendEvent(Events::s_richang);
}

void celebrate(User& who) {
    constexpr double inARow = 1000;  // milliseconds
    if (CacheTimer::time - who.celebratedAt < inARow) return;
    who.celebratedAt = CacheTimer::time;
    who.body->addeffect(EffectUtil::getEffect("sj"));
    NewSoundControl::getInstance().playAudio("shengji");
}

const OnFight levelUp(20, [](User& who, int32_t level, int64_t exp, int64_t hp, int32_t mp, int32_t force) {
    AnData& data = who.anData();
    int32_t before = std::exchange(data.lvl, level);
    bool isHigher = level > before;
    data.maxhp = hp;
    data.mp = data.maxmp = mp;
    data.NeiGong = data.maxNeiGongMP = force;
    live(who, hp);
    who.sprite.updataBar();
    if (isHigher) celebrate(who);
    if (!data.self) return;
    myself().exp = exp;
    myself().maxexp = AnUtil::getMaxExp(level);
    if (isHigher) {
        session<Risen>().isNews = true;
        reach(before, level);
    }
    SendEvent(Events::playerhpmpchange);
    SendEvent(Events::playerlvlup);
    SendEvent(Events::playerexpchange, true);
});

}  // namespace
