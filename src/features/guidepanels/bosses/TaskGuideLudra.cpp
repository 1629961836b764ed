#include "combat/FightConfig.h"
#include "combat/HookDataControl.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/SceneHours.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "renwuyindao_benyuanshendian_listUI.h"
#include "renwuyindao_ludrashendianUI.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Countdown.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/events.h"
#include "session/guide/floors.h"
#include "session/MainControl.h"
#include "world/entities/events.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/replication/events.h"

namespace {

// A boss of the present scene.
struct BossHere {
    int32_t id, lvl;
    int64_t comesBackAt;  // the server's time in seconds; 0 while the boss is alive
    bool isGone;          // the boss doesn't come back while the player is here
};

// Whether the player is in the ring (激斗场), where the bosses come at certain hours.
bool isRing() { return MapUtil::here() == MAP_JIDOUBOSS || MapUtil::here() == MAP_HFJIDOU; }

// Makes the row of a boss from what the server has sent about it.
BossHere bossHere(const EliteMonster& elite, int32_t lvl) {
    enum StateInRing : int32_t { Killed = 1, Coming };
    int32_t secondsAway = elite.mstate;  // in the ring the server sends a StateInRing instead
    if (isRing() && elite.mstate == Coming) secondsAway = secondsToNext(table("elite")[elite.mid]["interval"]);
    bool isGone = MapUtil::isTeShuMap() || (isRing() && elite.mstate == Killed);
    return {elite.mid, lvl, secondsAway > 0 ? GlobalConfig::secondsAfter(secondsAway) : 0, isGone};
}

// A boss with the time until it comes back. A tap leads the player to the boss.
class TaskGuideBenyuanItem : public renwuyindao_benyuanshendian_listUI {
public:
    TaskGuideBenyuanItem() {
        click(backgroundImage, [this] {
            auto route = RouteTarget{.scene = MapUtil::here(), .thing = boss_.id}.route();
            if (route) SendEvent(Events::player_automove, *route);
        });
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { showTime(); });
    }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        renwuyindao_benyuanshendian_listUI::dataSource(record);
        const auto* known = findIn(session<MainControl>().JingYingMoster, record.i("id"), &EliteMonster::mid);
        dataSource(bossHere(known ? *known : EliteMonster{record.i("id")}, record.i("lvl")));
    }
    void dataSource(const BossHere& boss) {
        boss_ = boss;
        nameLabel.text(table("robot")[boss.id].s("name"));
        showTime();
    }

private:
    void showTime() {
        int32_t secondsAway = boss_.comesBackAt ? GlobalConfig::daojishi(boss_.comesBackAt) : 0;
        bool isAway = boss_.comesBackAt && (boss_.isGone || secondsAway > 0);
        stateLabel.text(stateText(secondsAway));
        for (Label* label : {&nameLabel, &stateLabel}) label->color(isAway ? Color::PALE_RED : Color::ALIVE);
    }
    // The text beside the boss's name: the level of a living boss, and for a dead one the time until it comes back, or
    // that it was killed.
    std::string stateText(int32_t secondsAway) const {
        if (!boss_.comesBackAt) return zhuanHuan(boss_.lvl);
        if (boss_.isGone) return language(Texts::bossKilled);
        return secondsAway > 0 ? DateUtil::getPeriodTimes(secondsAway) : language(Texts::bossAppeared);
    }

    BossHere boss_{};
};

// For scripts: looks for a boss every few seconds while the player fights automatically, and then calls the method
// onPositionHand() of a script, which can lead the player to the boss. Without such a script nothing happens.
class MonterAutoBoss : public Owner {
public:
    MonterAutoBoss() { sceneLeft().add(then(&MonterAutoBoss::cleartTime)); }
    void addTimeGo() {
        constexpr int interval = 5000;  // in milliseconds
        elite_ = 0;
        doLoop(interval, &MonterAutoBoss::findBoss);
    }
    void cleartTime() {
        elite_ = 0;
        clearTimer(&MonterAutoBoss::findBoss);
    }

private:
    // Does nothing while the player fights a boss or another player. Otherwise it chooses the nearest boss that he can
    // see. If he sees none, it chooses a living boss of the scene.
    void findBoss() {
        const auto& autoFight = session<HookDataControl>();
        if (!autoFight.hooking) return;
        const Animal* target = ThingUtil::getAnimalById(session<FightConfig>().selectID());
        if (!target) target = ThingUtil::getAnimalById(autoFight.target);
        bool isCommonMonster = target && target->data().kind == AnKind::MONSTER && !AnKind::isBoss(target->data().cid);
        if (target && !isCommonMonster) return;
        const Animal* nearest = FightConfig::getMonster();
        if (nearest && AnKind::isBoss(nearest->data().cid)) return onPositionHand(nearest->data().cid);
        if (!elite_) elite_ = HookDataControl::livingElite();
        if (elite_) onPositionHand(elite_);
    }
    void onPositionHand(int32_t boss) const { Extension::goOn(*this, "onPositionHand", {boss}); }

    int32_t elite_ = 0;  // the boss that was chosen last, or 0
};
const Offer<&MonterAutoBoss::addTimeGo, &MonterAutoBoss::cleartTime> autoBoss;

const ScriptEvent<> s_ext_maptime("s_ext_maptime");

// The panel at the left edge of the screen in a temple with bosses. It shows when each boss comes back, how long the
// player may stay, and a button that leads to the next floor.
class BossGuide : public renwuyindao_ludrashendianUI {
public:
    // Keeps the list of the bosses and the time that the player may stay up to date.
    BossGuide() {
        click(leaveButton, [this] { leave(); });
        // The server has sent the bosses of the scene, or the time that the player may stay.
        addEvent(Events::player_jymonster, [this](const std::vector<EliteMonster>&) { showBosses(); });
        addEvent(Events::BENYUNANTIME_UPDATE, &BossGuide::readTime);
        // Scripts are told when the player's time is over. Without a time from the server (0) he may stay.
        stayLeft_.overHandler(then([this] {
            if (secondsToStay()) SendEvent(s_ext_maptime);
        }));
        // The player has defeated a boss.
        addEvent(Events::upteshu_dabaomoster, [this](int32_t boss) {
            for (EliteMonster& elite : session<MainControl>().JingYingMoster)
                if (elite.mid == boss) elite.mstate = away;
            showBosses();
        });
    }
    // The list is filled when the server sends the bosses of the scene.
    void dataSource(const Value&) override {
        bossList.array<TaskGuideBenyuanItem>(std::vector<BossHere>());
        sceneLabel.text(MapUtil::getScene().s("name"));
        findWay(buttons_);
        readTime();
    }

protected:
    // How long the player may stay in the scene; 0 if the server has sent no time.
    virtual int32_t secondsToStay() const { return myself().go_mapTime; }
    virtual void leave() { SendEvent(Events::bigactivity_exit); }
    virtual void findWay(FloorButtons& buttons) const { buttons.find(); }
    void readTime() { stayLeft_.start(secondsToStay()); }

private:
    static constexpr int32_t away = 2;

    // In the scene of a main task only the bosses of this task are there. Marks all other bosses of the list as away.
    static void markAbsent() {
        for (const Value::Field& row : table("loop_boss").fields()) {
            if (row.value.i("enter_id") != MapUtil::here()) continue;
            auto present = row.value["monster"].items();
            for (EliteMonster& elite : session<MainControl>().JingYingMoster) {
                bool isPresent = any(present, [&](const Value& boss) { return boss.i() == elite.mid; });
                if (!isPresent) elite.mstate = away;
            }
            return;
        }
    }
    // Living bosses stand first, beginning with the highest level.
    void showBosses() {
        if (!parent()) return;
        if (MapUtil::isTeShuMap()) markAbsent();
        std::vector<BossHere> bosses;
        for (const EliteMonster& elite : session<MainControl>().listedElites())
            bosses.push_back(bossHere(elite, table("robot")[elite.mid].i("lvl")));
        sortBy(bosses, [](const BossHere& boss) { return std::pair(boss.comesBackAt > 0, -boss.lvl); });
        bossList.array<TaskGuideBenyuanItem>(std::move(bosses));
        if (!MapUtil::isTeShuMap() && !isRing()) session<MonterAutoBoss>().addTimeGo();
    }

    FloorButtons buttons_{*this, nextFloorButton, leaveButton};
    Countdown stayLeft_{timeLabel, [](int64_t left) { return left ? DateUtil::getPeriodTimes(left) : ""; }};
};

struct TaskGuideLudra : BossGuide {};
// The temple of the origin (本源神殿). Its gates lead only one floor up. The time that the player may stay here is
// counted separately from that for the other temples.
struct TaskGuideBenyuan : BossGuide {
    void findWay(FloorButtons& buttons) const override { buttons.find(1); }
    int32_t secondsToStay() const override { return myself().benyuanTime; }
};
// The temple of Xiuluo. If several NPCs lead to another floor, the button leads to the first one.
struct TaskGuideXiuluo : BossGuide {
    void findWay(FloorButtons& buttons) const override { buttons.find(FloorButtons::farthest, FloorButtons::First); }
};
// The ring (激斗场), which is only open at certain hours. The player may stay until it closes.
class NpcJiDouBossTaskView : public BossGuide {
public:
    NpcJiDouBossTaskView() {
        follow(*this, [this] { return secondsToStay(); }).tell([this](int32_t) { readTime(); });
    }

private:
    int32_t secondsToStay() const override { return openLeft(MapUtil::here(), DateUtil::getMiaoNum()); }
    void leave() override {
        constexpr int32_t campStation = 102;
        Prompts::chuansong(campStation, 0);
    }
};
const Registered<TaskGuideLudra, TaskGuideBenyuan, TaskGuideXiuluo, NpcJiDouBossTaskView> taskGuideLudra;
// Scripts call this function to stop the countdown in a row of the list. It does nothing, because the countdown stops
// when the row is removed.
const OfferMember stopsByItself("cleartTimer", [](TaskGuideBenyuanItem&) {});

}  // namespace
