#include "animations/AnConst.h"
#include "combat/events.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "combat/ProduceingView.h"
#include "engine/core/Engine3D.h"
#include "engine/sprites/LowHPEffect.h"
#include "fuhuoUI.h"
#include "fuhuozhongUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/panels/Here.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "velm/Offering.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/WayOut.h"
#include "world/player/Player.h"
#include "world/replication/events.h"
#include "world/replication/PlayerControl.h"
#include "world/replication/updates.h"

namespace {

const Screen<Dialog> adviceWindow("ReviveView");

// The place where a dead role revives: in the nearest town, or where it has died. The client sends this number to the
// server.
enum Choice : int32_t { InTown, OnTheSpot };

// Texts about reviving.
constexpr int32_t reviveAtOnce = 10009, reviveInTown = 20015, reviveOnSpot = 20065, priceText = 10007,
                  freeRevivalsText = 10008;
// Texts that say how the role has died; some of them name the killer.
constexpr int32_t killedBy = 180811, killedByOpponent = 20016, killedByMasked = 20017, killedInBattle = 180810,
                  killedInMine = 180812, diedInMine = 20018, diedInSiege = 215083, diedAnywhere = 215084;

// Returns true in battles where the role revives by itself after a few seconds, where it has died. Only the zombies'
// siege (Map_SangShi) ends for a player whose role dies.
bool isShortBattle() {
    constexpr int32_t battles[] = {MAP_BENZHEN, MAP_SHALU_MIN, MAP_DUOBAO,     MAP_HANGHUIBOSS,
                                   MAP_SHOUWEI, Map_SangShi,   MAP_PELMAR_WAR, Map_LCZC};
    return has(battles, MapUtil::here() / 100 * 100);
}
// Returns true in scenes where players don't see each other's names.
bool areNamesHidden() { return MapUtil::here() == MAP_ZHENGFENG || MapUtil::here() == MAP_DUOBAO; }
// The key of the window that shows a defeat in the tower.
const char* towerDefeatPanel() { return MapUtil::here() == MAP_KFTONGTIAN ? "kuafutongshibai" : "TongTianTaShiBai"; }
// True in scenes whose own windows tell of a defeat.
bool hasOwnDefeatPanel() {
    constexpr int32_t scenes[] = {Map_1v1, MAP_ZHENGFENG, Map_Saiji};
    return has(scenes, MapUtil::here()) || MapUtil::isAi1V1();
}

// The price in ingots of reviving on the spot. It is 0 as long as the player has free revivals, and then rises with
// each revival, which `resvenum` counts below zero.
int32_t revivalPrice() {
    constexpr int64_t revivalRow = 3;
    if (myself().resvenum > 0) return 0;
    const Value& row = table("fight_sundry")[revivalRow];
    int32_t paidRevivals = std::abs(myself().resvenum);
    return row.i("gold") + paidRevivals * row.i("add_gold");
}

// The window that appears when the player's role has died. It says who has killed the role, and offers to revive it.
struct DiedAlert : fuhuoUI {
    int64_t countdownLength = 0;   // seconds
    bool revivesByItself = false;  // at the end of the countdown, in scenes where this is free
    Here<bool> wasShown;           // in this scene; after a lost connection the countdown doesn't begin anew
    Countdown cooltiem{then(&DiedAlert::showTime)};
    const std::string countdownText = countdownLabel.text(), paymentHint = paymentHintLabel.text();

    static constexpr const char* alive = "alive";

    DiedAlert() {
        click(reviveButton, [this] { choose(InTown); });
        click(reviveOnSpotButton, [this] { choose(OnTheSpot); });
        cooltiem.overHandler(then([this] {
            if (revivesByItself) choose(OnTheSpot);
        }));
        follow(*this, [this] { return priceLine(); }).tell([this](const std::string& price) {
            priceLabel.text(price);
        });
    }

    // Closes the window only if the role is alive again (`type` is `alive`), because the player can't do anything else
    // before.
    void close(const std::string& type = {}) override {
        if (type == alive) fuhuoUI::close(type);
    }

    // Opens the window, and shows the scene in grey. `killer` is the id of the killer, 0 if it isn't known.
    void show(int64_t killer) {
        constexpr int64_t shortCountdown = 5, usualCountdown = 30;  // seconds
        Engine3D::GRAY = true;
        bool wasShownBefore = *wasShown;
        *wasShown = true;
        bool isRunning = wasShownBefore && isPopup() && cooltiem.left();
        if (isRunning) return;  // the role has died before a lost connection, and the countdown goes on
        popup(.3);
        bool isPublic = MapUtil::isBaseScene() && !isShortBattle();
        revivesByItself = !isPublic;
        messageLabel.text(message(killer));
        showIf(isPublic, priceLabel);
        showIf(revivesByItself, countdownLabel);
        layOutButtons();
        countdownLength = isShortBattle() ? shortCountdown : usualCountdown;
        cooltiem.start(countdownLength);
    }

    // Arranges the buttons. In short battles there is only one button, in the middle.
    void layOutButtons() {
        constexpr double left = 60;
        bool isAlone = isShortBattle();
        reviveButton.label(language(isAlone ? reviveAtOnce : reviveInTown));
        reviveButton.x(isAlone ? (width() - reviveButton.width()) / 2 : left);
        showIf(!isAlone, reviveOnSpotButton);
    }

    std::string priceLine() const {
        if (myself().resvenum > 0) return language(freeRevivalsText, myself().resvenum);
        return myself().vip > 0 ? language(priceText, revivalPrice()) : paymentHint;
    }

    // The name of the killer, or of his owner if it is a pet. In some scenes the names of players are hidden.
    static std::string nameOf(Thing* killer) {
        if (!killer) return "";
        auto* pet = dynamic_cast<Pet*>(killer);
        std::string name = pet ? pet->petData().ownerName : killer->data().nickname;
        bool isPlayer = pet || dynamic_cast<User*>(killer);
        return isPlayer ? MapUtil::masked(name) : name;
    }

    // The text that says how the role has died. It depends on the scene and on the killer.
    static std::string message(int64_t killerId) {
        Thing* killer = ThingUtil::getThingById(killerId);
        std::string name = nameOf(killer);
        if (MapUtil::here() == Map_SangShi) {
            bool isKilledByOther = killer && name != myself().nickname;
            return isKilledByOther ? language(killedBy, name) : language(diedInSiege);
        }
        if (MapUtil::here() == MAP_WAKUANG) return killer ? language(killedInMine, name) : language(diedInMine);
        if (!killer) return language(diedAnywhere);
        if (isShortBattle()) return areNamesHidden() ? language(killedByOpponent) : language(killedInBattle, name);
        return areNamesHidden() ? language(killedByMasked) : language(killedBy, name);
    }

    // Called each second with the seconds that are left. Where reviving is free the button for it can only be used
    // after some seconds.
    void showTime(int64_t left) {
        constexpr int64_t shortestWait = 5;
        int64_t elapsed = countdownLength - left;
        int64_t wait = revivesByItself ? shortestWait - elapsed : 0;
        countdownLabel.text(countdownLine(left));
        reviveOnSpotButton.disabled(wait > 0);
        reviveOnSpotButton.label(language(reviveOnSpot) + (wait > 0 ? "(" + std::to_string(wait) + ")" : ""));
    }
    Html countdownLine(int64_t left) const {
        if (!isShortBattle()) return Html(fillIn(countdownText, {std::to_string(left)}));
        Html seconds = colored("#ffe492", std::to_string(left));
        return MapUtil::here() == Map_SangShi ? seconds + "秒后退出地图！" : seconds + "秒后自动复活！";
    }

    void choose(Choice choice) {
        bool mustPay = MapUtil::isBaseScene() && choice == OnTheSpot;
        if (mustPay) return MessageAlert(askToPay, {.id = Again::Rise});
        if (MapUtil::here() == Map_SangShi) {  // a player whose role dies in the zombies' siege leaves it
            choice = InTown;
            SendEvent(Events::bigactivity_exit);
        } else if (isShortBattle()) {
            choice = OnTheSpot;
        }
        SendEvent(Events::player_fuhuo, int32_t{choice});
    }
    // Asks whether the player wants to pay for reviving on the spot. The question ends when his role lives again.
    static Asking askToPay() {
        if (myself().hp > 0) return {};
        return paying({MoneyUtil::Yuanbao, revivalPrice(), false}, language(priceText),
                      {Events::player_fuhuo, int32_t{OnTheSpot}});
    }
    void hide() {
        close(alive);
        Engine3D::GRAY = false;
        myself().fighting = false;
        cooltiem.stop();
    }
};

// Shows a countdown from three, and then asks the server to revive the role on the spot. Only scripts open this window.
struct FuhuoingView : fuhuozhongUI {
    Countdown left{then([this](int64_t seconds) {
        if (seconds) digitClip.index(digitClip.totalFrame() - static_cast<int>(seconds));
    })};

    FuhuoingView() {
        left.overHandler(then([] { SendEvent(Events::player_fuhuo, int32_t{OnTheSpot}); }));
        addEvent(Events::playerhpmpchange, [this] {
            if (myself().hp > 0) close();
        });
    }
    void popup(double alpha) override {
        fuhuozhongUI::popup(alpha);
        left.start(digitClip.totalFrame());
    }
};

// Watches the death and the revival of the player's role. It opens the window with the ways to revive, and puts the
// role back into the scene afterwards.
struct ReviveControl : BaseControl {
    int64_t jisha = 0;         // the id of the last killer
    int32_t lastAttmyCid = 0;  // the killer's row in the table of monsters
    std::shared_ptr<DiedAlert> alert = makeObject<DiedAlert>();

    // Hears whether the server has revived the role, and closes the window as soon as the role lives again.
    ReviveControl() {
        reply(Events::player_fuhuo, *this, &ReviveControl::revived);
        // The automatic fight continues if the role has revived on the spot. If it has revived in town, the player gets
        // advice instead. `resvenum` is the number of free revivals that are left; below zero it counts the revivals
        // that the player has paid for.
        reply(Events::player_fuhuo, [this](Asked<int32_t> choice) {
            if (choice != OnTheSpot) return showAdvice();
            --myself().resvenum;
            session<HookDataControl>().goOn();
        });
        refused(Events::player_fuhuo, [this](int32_t) { revivalRefused(); });
        // After a change of the scene or a lost connection the role may still be dead, and other ways to revive may
        // hold now. Or the role has revived, and the server's answer was lost.
        addEvent(Events::changemapmoster, [this] {
            if (avatar().isDied()) died(0);
            else if (alert->isPopup()) alert->hide();
        });
        reply(freeRevivalsChanged, [](int32_t free) { myself().resvenum = free; });
        // A new level or a healing skill can revive the role, too.
        addEvent(Events::playerhpmpchange, [this] {
            if (myself().hp <= 0 || !alert->isPopup()) return;
            alert->hide();
            session<HookDataControl>().goOn();
        });
        // The edges of the screen turn red while the role has less than a fifth of its life.
        follow(*this, [] { return myself().hp * 5 < myself().maxhp; }).tell([](bool isLow) {
            BasicEngine3D::current->lowHpEffect->visible(isLow);
        });
    }
    ~ReviveControl() override { Engine3D::GRAY = false; }

    void revivalRefused() {
        if (!avatar().isDied()) alert->hide();
        else if (!alert->isPopup()) alert->popup(.3);
        else if (!alert->cooltiem.left())
            alert->cooltiem.start(alert->countdownLength);  // its end asks the server again
    }

    // The role has died: everything that it does ends. `killer` is 0 when it isn't known.
    void died(int64_t killer) {
        Thing* thing = ThingUtil::getThingById(killer);
        jisha = killer;
        lastAttmyCid = thing ? thing->data().cid : 0;
        session<ProduceingView>().close();
        session<HookDataControl>().breakOff();
        avatar().stand();
        showDefeat(killer);
        SendEvent(Events::zhanshenDie);
    }
    void showDefeat(int64_t killer) {
        if (MapUtil::isTower()) {
            bool hasWon = session<WayOut>().isOpen();  // the floor was cleared before the role died
            if (!hasWon) UIopenManager::Open({.type = towerDefeatPanel(), .action = MenuParams::OPEN});
        } else if (!hasOwnDefeatPanel()) {
            alert->show(killer);
        }
    }
    // The server reports a death again when a dead role is hit. The window is opened only once.
    void remind(int64_t killer = 0) {
        if (!alert->isPopup()) died(killer);
    }
    void revived(const Revived& life) {
        myself().hp = life.hp;
        myself().mp = life.mp;
        myself().NeiGong = life.NeiGong;
        session<PlayerControl>().changeFuHuoPos(life.place);
        alert->hide();
        avatar().sprite.updataBar();
        avatar().setAction(AnConst::STAND);
        SendEvent(Events::playerhpmpchange);
    }
    // Opens a window with advice on how the player can become stronger. It depends on the killer.
    void showAdvice() const {
        Dialog& window = adviceWindow.shared();
        window.tag = lastAttmyCid;
        Offering offering;
        window.show();
    }
};

const OnFight death(1, [](PlayerData&, int64_t, int64_t hp, int32_t, int64_t killer) {
    if (hp <= 0) session<ReviveControl>().remind(killer);
});

const Controller<ReviveControl> classes;
const Registered<FuhuoingView> reviving;
const OfferAs lastKiller[] = {
    {"GlobalVar.jisha", &ReviveControl::jisha},
    {"GlobalVar.jisha=", [](int64_t killer) { session<ReviveControl>().jisha = killer; }},
    {"FightControl.lastAttmyCid", &ReviveControl::lastAttmyCid},
    {"FightControl.lastAttmyCid=", [](int32_t cid) { session<ReviveControl>().lastAttmyCid = cid; }}};
const OfferAs deathWindow[] = {
    {"DiedAlert.show",
     [] {
         if (session<ThingSprite>().player() && avatar().isDied()) session<ReviveControl>().remind();
     }},
    {"DiedAlert.hide", [] { session<ReviveControl>().alert->hide(); }},
};
const OfferMember beginsCountdown("setData", [](FuhuoingView& view) { view.popup(.4); });
const Answer dead(Hooks::died, [] {
    live(avatar(), 0);
    SendEvent(Events::playerhpmpchange);
    session<ReviveControl>().remind();
});

}  // namespace
