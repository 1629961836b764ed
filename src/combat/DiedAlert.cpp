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

const Screen<Dialog> waysToRevive("ReviveView");

enum Choice : int32_t { InTown, OnTheSpot };
constexpr int32_t onTheSpot = 20065, priceText = 10007;

// In battles one goes on where one fell, after a few seconds.
bool isShortBattle() {
    constexpr int32_t battles[] = {MAP_BENZHEN, MAP_SHALU_MIN, MAP_DUOBAO,     MAP_HANGHUIBOSS,
                                   MAP_SHOUWEI, Map_SangShi,   MAP_PELMAR_WAR, Map_LCZC};
    return has(battles, MapUtil::here() / 100 * 100);
}
bool isNameless() { return MapUtil::here() == MAP_ZHENGFENG || MapUtil::here() == MAP_DUOBAO; }
const char* towerEnd() { return MapUtil::here() == MAP_KFTONGTIAN ? "kuafutongshibai" : "TongTianTaShiBai"; }
// These show something else when somebody dies there.
bool hasOwnEnd() {
    constexpr int32_t scenes[] = {Map_1v1, MAP_ZHENGFENG, Map_Saiji};
    return has(scenes, MapUtil::here()) || MapUtil::isAi1V1();
}

int32_t priceNow() {
    const Value& row = table("fight_sundry")[3];
    return myself().resvenum > 0 ? 0 : row.i("gold") + std::abs(myself().resvenum) * row.i("add_gold");
}

// Tells who did it, and offers the ways back to life.
struct DiedAlert : fuhuoUI {
    int64_t whole = 0;   // seconds of the countdown
    bool rises = false;  // by itself at its end, where that costs nothing and he loses nothing by it
    Here<bool> isTold;   // a lost link doesn't let him lie there for longer
    Countdown cooltiem{then(&DiedAlert::showTime)};
    const std::string timeText = time.text(), vipText = lab_VIP.text();

    static constexpr const char* alive = "alive";

    DiedAlert() {
        click(but_1, [this] { choose(InTown); });
        click(but_2, [this] { choose(OnTheSpot); });
        cooltiem.overHandler(then([this] {
            if (rises) choose(OnTheSpot);
        }));
        follow(*this, [this] {
            return myself().resvenum > 0 ? language(10008, myself().resvenum)
                   : myself().vip > 0    ? language(priceText, priceNow())
                                         : vipText;
        }).tell([this](const std::string& price) { lab_num.text(price); });
    }

    // Nothing else brings him back to life, so nothing else takes it away.
    void close(const std::string& type = {}) override {
        if (type == alive) fuhuoUI::close(type);
    }

    void show(int64_t killer) {
        Engine3D::GRAY = true;
        if (std::exchange(*isTold, true) && isPopup() && cooltiem.left()) return;
        popup(.3);
        bool isHome = MapUtil::isBaseScene() && !isShortBattle();
        rises = !isHome;
        _text.text(message(killer));
        but_1.label(language(isShortBattle() ? 10009 : 20015));
        but_1.x(isShortBattle() ? (width() - but_1.width()) / 2 : 60);
        showIf(!isShortBattle(), but_2);
        showIf(isHome, lab_num);
        showIf(rises, time);
        whole = isShortBattle() ? 5 : 30;
        cooltiem.start(whole);
    }

    static std::string message(int64_t killer) {
        constexpr int32_t byNobody = 215084;
        Thing* thing = ThingUtil::getThingById(killer);
        auto* pet = dynamic_cast<Pet*>(thing);
        std::string name = pet ? pet->petData().ownerName : thing ? thing->data().nickname : "";
        if (pet || dynamic_cast<User*>(thing)) name = MapUtil::masked(name);
        bool isHimself = name == myself().nickname;
        if (MapUtil::here() == Map_SangShi) return thing && !isHimself ? language(180811, name) : language(215083);
        if (!thing) return language(isShortBattle() || MapUtil::here() != MAP_WAKUANG ? byNobody : 20018);
        if (isShortBattle()) return isNameless() ? language(20016) : language(180810, name);
        return MapUtil::here() == MAP_WAKUANG ? language(180812, name)
               : isNameless()                 ? language(20017)
                                              : language(180811, name);
    }

    void showTime(int64_t left) {
        constexpr int64_t toLie = 5;  // before one may rise on the spot
        Html seconds = colored("#ffe492", std::to_string(left));
        int64_t wait = rises ? toLie - (whole - left) : 0;
        time.text(!isShortBattle()                 ? Html(fillIn(timeText, {std::to_string(left)}))
                  : MapUtil::here() == Map_SangShi ? seconds + "秒后退出地图！"
                                                   : seconds + "秒后自动复活！");
        but_2.disabled(wait > 0);
        but_2.label(language(onTheSpot) + (wait > 0 ? "(" + std::to_string(wait) + ")" : ""));
    }

    void choose(Choice choice) {
        if (MapUtil::isBaseScene() && choice == OnTheSpot) return MessageAlert(rising, {.id = Again::Rise});
        if (MapUtil::here() == Map_SangShi) {
            choice = InTown;
            SendEvent(Events::bigactivity_exit);
        } else if (isShortBattle()) choice = OnTheSpot;
        SendEvent(Events::player_fuhuo, int32_t{choice});
    }
    static Asking rising() {
        if (myself().hp > 0) return {};
        return paying({MoneyUtil::Yuanbao, priceNow(), false}, language(priceText),
                      {Events::player_fuhuo, int32_t{OnTheSpot}});
    }
    void hide() {
        close(alive);
        Engine3D::GRAY = false;
        myself().fighting = false;
        cooltiem.stop();
    }
};

// Counts to three, and then the player lives again. Scripts show it.
struct FuhuoingView : fuhuozhongUI {
    Countdown left{then([this](int64_t seconds) {
        if (seconds) clip_321.index(clip_321.totalFrame() - static_cast<int>(seconds));
    })};

    FuhuoingView() {
        left.overHandler(then([] { SendEvent(Events::player_fuhuo, int32_t{OnTheSpot}); }));
        addEvent(Events::playerhpmpchange, [this] {
            if (myself().hp > 0) close();
        });
    }
    void popup(double alpha) override {
        fuhuozhongUI::popup(alpha);
        left.start(clip_321.totalFrame());
    }
};

// From the death of the player to his next life.
struct ReviveControl : BaseControl {
    int64_t jisha = 0;         // who beat him
    int32_t lastAttmyCid = 0;  // and of which kind that is
    std::shared_ptr<DiedAlert> alert = makeObject<DiedAlert>();

    ReviveControl() {
        reply(Events::player_fuhuo, *this, &ReviveControl::revived);
        reply(Events::player_fuhuo, [this](Asked<int32_t> choice) {  // he may also have been brought somewhere else
            if (choice != OnTheSpot) return showTips();
            --myself().resvenum;
            session<HookDataControl>().goOn();
        });
        refused(Events::player_fuhuo, [this](int32_t) {
            if (!avatar().isDied()) alert->hide();
            else if (!alert->isPopup()) alert->popup(.3);
            else if (!alert->cooltiem.left()) alert->cooltiem.start(alert->whole);  // then he tries again by himself
        });
        // He left a place or the game without having revived: here he may have other ways. Or he has, and a lost link
        // took the answer.
        addEvent(Events::changemapmoster, [this] {
            if (avatar().isDied()) died(0);
            else if (alert->isPopup()) alert->hide();
        });
        reply(freeRevivalsChanged, [](int32_t free) { myself().resvenum = free; });
        addEvent(Events::playerhpmpchange, [this] {
            if (myself().hp <= 0 || !alert->isPopup()) return;
            alert->hide();  // a new level or a healing has brought him back
            session<HookDataControl>().goOn();
        });
        follow(*this, [] { return myself().hp * 5 < myself().maxhp; }).tell([](bool on) {
            BasicEngine3D::current->lowHpEffect->visible(on);
        });
    }
    ~ReviveControl() override { Engine3D::GRAY = false; }

    void died(int64_t killer) {
        Thing* thing = ThingUtil::getThingById(killer);
        jisha = killer;
        lastAttmyCid = thing ? thing->data().cid : 0;
        session<ProduceingView>().close();
        session<HookDataControl>().breakOff();
        avatar().stand();
        bool isTold = MapUtil::isTower() ? session<WayOut>().isOpen() : hasOwnEnd();  // who has cleared a floor has won
        if (!isTold && MapUtil::isTower()) UIopenManager::Open({.type = towerEnd(), .action = MenuParams::OPEN});
        else if (!isTold) alert->show(killer);
        SendEvent(Events::zhanshenDie);
    }
    // Whoever lies there can be hit again.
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
    // How he could do better next time.
    void showTips() const {
        Dialog& tips = waysToRevive.shared();
        tips.tag = lastAttmyCid;
        Offering offering;
        tips.show();
    }
};

const OnFight death(1, [](PlayerData&, int64_t, int64_t hp, int32_t, int64_t killer) {
    if (hp <= 0) session<ReviveControl>().remind(killer);
});

const Controller<ReviveControl> classes;
const Registered<FuhuoingView> reviving;
const OfferAs beatenBy[] = {
    {"GlobalVar.jisha", &ReviveControl::jisha},
    {"GlobalVar.jisha=", [](int64_t who) { session<ReviveControl>().jisha = who; }},
    {"FightControl.lastAttmyCid", &ReviveControl::lastAttmyCid},
    {"FightControl.lastAttmyCid=", [](int32_t cid) { session<ReviveControl>().lastAttmyCid = cid; }}};
const OfferAs windowOfTheFallen[] = {
    {"DiedAlert.show",
     [] {
         if (session<ThingSprite>().player() && avatar().isDied()) session<ReviveControl>().remind();
     }},
    {"DiedAlert.hide", [] { session<ReviveControl>().alert->hide(); }},
};
const OfferMember countsDown("setData", [](FuhuoingView& view) { view.popup(.4); });
const Answer dead(Hooks::died, [] {
    live(avatar(), 0);
    SendEvent(Events::playerhpmpchange);
    session<ReviveControl>().remind();
});

}  // namespace
