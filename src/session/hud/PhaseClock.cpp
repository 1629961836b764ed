#include "combat/attackRules.h"
#include "config/GlobalConfig.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "screens/Column.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/messages.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/messages.h"
#include "world/notices/NpcPkdaojishi.h"

namespace {

const Refusal battleMarks(Never, {battleFlagChanged, invincibilityBegan});
const Answer toBegin(isToBegin, [] {
    auto& clock = session<NpcPkdaojishi>();
    return clock.parent() && clock.fightImage.visible();
});

// The countdown of the time in which nothing can hurt the player. It ends early when he moves.
struct SkillDaojiShi : NpcPkdaojishi {
    SkillDaojiShi() { standInColumn(*this, Rank::Clock, Anchor::Near, 100); }
};
void endInvincible() { session<SkillDaojiShi>().close(); }
void tellInvincible(const Invincibility& change) {
    constexpr int32_t texts[] = {180189, 180190, 180191};  // for Begins, Ends and Fails
    int32_t state = change.state;
    if (state < Invincibility::Begins || state > Invincibility::Fails) return;
    if (state == Invincibility::Begins) session<SkillDaojiShi>().updatetime(change.seconds, NpcPkdaojishi::Invincible);
    if (state == Invincibility::Ends) endInvincible();
    alertLanguage(texts[state]);
}

// Shows the countdown before a battle begins. Until its end nobody can fight.
struct PhaseClock : BaseControl {
    PhaseClock() {
        reply(newBattlePhase, *this, &PhaseClock::phaseChanged);
        reply(battleFlagChanged, [this](int32_t flag) {
            if (flag == table("battle")[MAP_BENZHEN]["flag_id"][0].i()) zhenyingMiddle = true;
        });
        addEvent(Events::changemapmoster, [] { arrived(); });
        reply(invincibilityBegan, [](const Invincibility& change) { tellInvincible(change); });
    }

    bool zhenyingMiddle = false;  // the flag in the middle between the two camps stands

private:
    // The flag of BattlePhases that allows fighting in this scene; null in scenes without phases.
    static bool* flagOfScene() {
        auto& phases = BattlePhases::here();
        switch (MapUtil::here()) {
            case MAP_DUOBAO: return &phases.isMult;
            case MAP_ZHENGFENG: return &phases.isWu;
            case MAP_BENZHEN:
            case MAP_KUAZHEN: return &phases.isZhen;
            default: return nullptr;
        }
    }
    void phaseChanged(const Battlefield::Phase& phase) {
        bool* mayFight = flagOfScene();
        if (!mayFight) return;
        *mayFight = !phase.type;
        if (!*mayFight) zhenyingMiddle = false;
        if (*mayFight) session<NpcPkdaojishi>().close();
        else session<NpcPkdaojishi>().updatetime(phase.time);
    }
    // In a duel against an opponent whom the server controls, the countdown begins when the player enters the scene.
    static void arrived() {
        constexpr int32_t preparation = 10;  // seconds
        if (!MapUtil::isAi1V1()) return;
        int32_t left = GlobalConfig::daojishi(session<MapData>().since + preparation);
        session<NpcPkdaojishi>().updatetime(left);
    }
};
const Controller<PhaseClock> phaseClock;
const OfferAs middleFlag("GlobalVar.zhenyingMiddle", &PhaseClock::zhenyingMiddle);
const OfferAs invincibility[] = {
    {"SkillDaojiShi.showTime",
     [](int32_t seconds) { session<SkillDaojiShi>().updatetime(seconds, NpcPkdaojishi::Invincible); }},
    {"SkillDaojiShi.removeThis", endInvincible},
    {"SkillDaojiShi.clearTimer", endInvincible},
};

// Scripts can show the countdown in two forms. Any other number hides it.
void endCountdown() { session<NpcPkdaojishi>().close(); }
void countDown(int32_t seconds, int32_t form) {
    bool isValid = form == NpcPkdaojishi::BeforeFight || form == NpcPkdaojishi::Clock;
    if (isValid) session<NpcPkdaojishi>().updatetime(seconds, NpcPkdaojishi::Form(form));
    else endCountdown();
}
const OfferAs largeClock[] = {
    {"NpcPkdaojishi.updatetime", countDown, 0},
    {"MainSprite.pkdaojishiisShow", countDown, 0},
    {"MainSprite.pkdaojishiisClose", endCountdown},
    {"NpcPkdaojishi.clearTimer", endCountdown},
};

}  // namespace
