#include "features/character/shield/events.h"
#include "features/character/shield/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "hudunUI.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"
#include "world/notices/events.h"
#include "world/player/Player.h"
#include "world/replication/events.h"

namespace {

int32_t level() { return std::max(myself().NeiGongLvl, 1); }
const Value& shieldRow(int32_t level) { return table("shield")[level]; }
bool isShieldMax() { return shieldRow(level() + 1).isNull(); }
int64_t neededExp() { return static_cast<int64_t>(shieldRow(level()).d("max_exp")); }
bool canShieldRise() { return !isShieldMax() && myself().NeiGongExp >= neededExp(); }

struct ShieldDataControl : BaseControl {
    ShieldDataControl() {
        reply(askShield, [](const ShieldRecord& shield) {
            PlayerData& me = myself();
            me.NeiGongLvl = shield.lvl;
            me.NeiGong = shield.shieldMP;
            me.NeiGongExp = shield.lucky;
            me.maxNeiGongMP = shield.maxNeiGongMP;
            avatar().sprite.updataBar();
            SendEvent(Events::shield_data, shield);
        });
        reply(Events::upLvlShield, [this] { start(); });  // asks for the new level
    }
    void start() override { con.Send(askShield); }
};

// The page of the character window in which the player raises his shield.
struct ShieldView : hudunUI {
    static constexpr double fillTime = .5;  // the seconds in which the bar fills up

    bool isRising = false;  // the client has asked for the next level, and the server hasn't answered yet

    BaseControl server_;

    ShieldView() {
        UIeffadd::addEffect(240, 235, "neigong", this)->scale(2.2);
        click(upgradeButton, &ShieldView::rise);
        click(sourceButton, [] { Prompts::showKuaiJie("hudun"); });
        // The player has gained experience for his shield.
        addEvent(Events::updataCurrShieldExp, [this](int64_t) {
            if (!isRising) showProgress();
        });
        server_.reply(Events::upLvlShield, *this,
                      [this] { UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 240, 235); });
        server_.refused(Events::upLvlShield, [this] {
            isRising = false;
            showProgress();
        });
        // The server has sent the new level of the shield.
        server_.addEvent(Events::shield_data, [this] { riseFurther(); });
    }
    void dataSource(const Value&) override {
        refresh();
        session<NewbieControl>().show("neigong", upgradeButton);
    }

    void refresh() {
        const Value& row = shieldRow(level());
        levelLabel.text(std::to_string(level()));
        capacityLabel.text(row["max_blood"][myself().faction - 1].s());
        absorptionLabel.text(row.s("hurt_rate") + "%");
        showProgress();
    }
    void showProgress() {
        showIf(!isShieldMax(), upgradeButton, sourceButton);
        ObjFilterUtil::showEffect(upgradeButton, canShieldRise());
        int64_t exp = myself().NeiGongExp;
        expLabel.text(isShieldMax() ? "Max" : std::to_string(exp) + "/" + std::to_string(neededExp()));
        double filled = isShieldMax() ? 1 : std::min(1., double(exp) / double(neededExp()));
        Tween::to(expBar, fillTime, {.value = filled});
    }
    void rise() {
        constexpr int32_t isHighestLevel = 10219;
        if (isShieldMax()) return alertLanguage(isHighestLevel);
        if (!canShieldRise()) return Prompts::showKuaiJie("neigong");
        isRising = true;
        ask();
    }
    // Asks for one level after the other as long as the player has enough experience. It stops when he closes the
    // character window, but not when he opens another page of it.
    void riseFurther() {
        isRising = canShieldRise() && UIopenManager::isOpen("juese");
        expBar.value(0);
        if (scene()) refresh();
        if (isRising) doOnce(int(fillTime * 1000), &ShieldView::ask);
    }
    // If the player taps the button while the timer for the next level is running, the tap replaces the timer.
    void ask() {
        clearTimer(&ShieldView::ask);
        SendEvent(Events::upLvlShield);
    }
};

const Registered<ShieldView> shield;
const Controller<ShieldDataControl> control;
const OfUse pills(
    "neigong",
    [](const Value& effect) {
        return Growth::portions(Growth::ofShield(level()) - myself().NeiGongExp, effect.i("value"));
    },
    "10219");
const RedDot shieldWaits("juese", 2, canShieldRise);

// For scripts.
const OfferAs isHighestLevel[] = {{"JueseTishi.isShieldMax", isShieldMax},
                                  {"ShieldView.isShieldMax", Told{isShieldMax}}};
const ScriptCommand shieldEvent("shieldData", askShield);

}  // namespace
