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

constexpr double fillTime = .5;

int32_t level() { return std::max(myself().NeiGongLvl, 1); }
const Value& shieldRow(int32_t level) { return table("shield")[level]; }
bool isShieldMax() { return shieldRow(level() + 1).isNull(); }
const OfferAs isAtLast[] = {{"JueseTishi.isShieldMax", isShieldMax},
                            {"ShieldView.isShieldMax", Told{isShieldMax}}};  // for scripts
int64_t needed() { return static_cast<int64_t>(shieldRow(level()).d("max_exp")); }
bool canShieldRise() { return !isShieldMax() && myself().NeiGongExp >= needed(); }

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
        reply(Events::upLvlShield, [this] { start(); });  // a level higher
    }
    void start() override { con.Send(askShield); }
};

struct ShieldView : hudunUI {
    bool isUpLevel = false;  // asked for, and the server hasn't answered yet

    BaseControl server_;

    ShieldView() {
        UIeffadd::addEffect(240, 235, "neigong", this)->scale(2.2);
        click(but_shengji, &ShieldView::rise);
        click(btn_jia, [] { Prompts::showKuaiJie("hudun"); });
        addEvent(Events::updataCurrShieldExp, [this](int64_t) {
            if (!isUpLevel) showProgress();
        });
        server_.reply(Events::upLvlShield, *this,
                      [this] { UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 240, 235); });
        server_.refused(Events::upLvlShield, [this] {
            isUpLevel = false;
            showProgress();
        });
        server_.addEvent(Events::shield_data, [this] { riseFurther(); });
    }
    void dataSource(const Value&) override {
        refresh();
        session<NewbieControl>().show("neigong", but_shengji);
    }

    void refresh() {
        const Value& row = shieldRow(level());
        lab_ji.text(std::to_string(level()));
        lab_1.text(row["max_blood"][myself().faction - 1].s());
        lab_2.text(row.s("hurt_rate") + "%");
        showProgress();
    }
    void showProgress() {
        showIf(!isShieldMax(), but_shengji, btn_jia);
        ObjFilterUtil::showEffect(but_shengji, canShieldRise());
        int64_t exp = myself().NeiGongExp, most = needed();
        clip_lab.text(isShieldMax() ? "Max" : std::to_string(exp) + "/" + std::to_string(most));
        Tween::to(shengjijindu, fillTime, {.value = isShieldMax() ? 1 : std::min(1., double(exp) / double(most))});
    }
    void rise() {
        if (isShieldMax()) return alertLanguage(10219);
        if (!canShieldRise()) return Prompts::showKuaiJie("neigong");
        isUpLevel = true;
        ask();
    }
    // As long as there is enough experience and the window is open, on whichever page, one step follows the other.
    void riseFurther() {
        isUpLevel = canShieldRise() && UIopenManager::isOpen("juese");
        shengjijindu.value(0);  // each level fills it anew
        if (scene()) refresh();
        if (isUpLevel) doOnce(int(fillTime * 1000), &ShieldView::ask);
    }
    // A tap doesn't wait for the next step, and takes its place.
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
const ScriptCommand shieldEvent("shieldData", askShield);

}  // namespace
