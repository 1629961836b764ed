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

// For some time nothing hurts the player, while he stays where he is; that has a clock of its own.
struct SkillDaojiShi : NpcPkdaojishi {
    SkillDaojiShi() { standInColumn(*this, Rank::Clock, Anchor::Near, 100); }
};
void endInvincible() { session<SkillDaojiShi>().close(); }
void tellInvincible(const Invincibility& now) {
    constexpr int32_t texts[] = {180189, 180190, 180191};
    if (now.state < Invincibility::Begins || now.state > Invincibility::Fails) return;
    if (now.state == Invincibility::Begins) session<SkillDaojiShi>().updatetime(now.seconds, NpcPkdaojishi::Invincible);
    if (now.state == Invincibility::Ends) endInvincible();
    alertLanguage(texts[now.state]);
}

// Battles in which nobody may fight before the clock has run down.
struct PhaseClock : BaseControl {
    PhaseClock() {
        reply(newBattlePhase, [this](const Battlefield::Phase& phase) {
            auto& phases = BattlePhases::here();
            int32_t here = MapUtil::here();
            bool* isOpen = here == MAP_DUOBAO                           ? &phases.isMult
                           : here == MAP_ZHENGFENG                      ? &phases.isWu
                           : here == MAP_BENZHEN || here == MAP_KUAZHEN ? &phases.isZhen
                                                                        : nullptr;
            if (!isOpen) return;
            *isOpen = !phase.type;
            zhenyingMiddle = zhenyingMiddle && *isOpen;
            if (*isOpen) session<NpcPkdaojishi>().close();
            else session<NpcPkdaojishi>().updatetime(phase.time);
        });
        reply(battleFlagChanged, [this](int32_t flag) {
            if (flag == table("battle")[MAP_BENZHEN]["flag_id"][0].i()) zhenyingMiddle = true;
        });
        addEvent(Events::changemapmoster, [] { arrived(); });
        reply(invincibilityBegan, [](const Invincibility& now) { tellInvincible(now); });
    }

    bool zhenyingMiddle = false;  // the flag between the two camps stands

private:
    static void arrived() {
        constexpr int32_t toFight = 10;  // seconds until a rival of the server's strikes
        if (MapUtil::isAi1V1())
            session<NpcPkdaojishi>().updatetime(GlobalConfig::daojishi(session<MapData>().since + toFight));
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

// For scripts, which know two forms and hide it with any other.
void endCountdown() { session<NpcPkdaojishi>().close(); }
void countDown(int32_t seconds, int32_t form) {
    bool isShown = form == NpcPkdaojishi::BeforeFight || form == NpcPkdaojishi::Clock;
    isShown ? session<NpcPkdaojishi>().updatetime(seconds, NpcPkdaojishi::Form(form)) : endCountdown();
}
const OfferAs largeClock[] = {
    {"NpcPkdaojishi.updatetime", countDown, 0},
    {"MainSprite.pkdaojishiisShow", countDown, 0},
    {"MainSprite.pkdaojishiisClose", endCountdown},
    {"NpcPkdaojishi.clearTimer", endCountdown},
};

}  // namespace
