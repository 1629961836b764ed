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

struct BossHere {
    int32_t id, lvl;
    int64_t back;  // in seconds of the server; 0 while it lives
    bool isLost;   // nobody sees it again today
};

// Bosses of the ring come at their hours.
bool isRing() { return MapUtil::here() == MAP_JIDOUBOSS || MapUtil::here() == MAP_HFJIDOU; }

BossHere bossHere(const EliteMonster& elite, int32_t lvl) {
    enum InRing : int32_t { Killed = 1, Comes };
    int32_t wait = elite.mstate;
    if (isRing() && wait == Comes) wait = secondsToNext(table("elite")[elite.mid]["interval"]);
    bool isLost = MapUtil::isTeShuMap() || (isRing() && elite.mstate == Killed);
    return {elite.mid, lvl, wait > 0 ? GlobalConfig::secondsAfter(wait) : 0, isLost};
}

class TaskGuideBenyuanItem : public renwuyindao_benyuanshendian_listUI {
public:
    TaskGuideBenyuanItem() {
        click(btn_name, [this] {
            if (auto route = RouteTarget{.scene = MapUtil::here(), .thing = boss_.id}.route())
                SendEvent(Events::player_automove, *route);
        });
        follow(*this, GlobalConfig::serverSeconds).tell([this](int32_t) { showTime(); });
    }
    void dataSource(const Value& told) override {  // a script's list
        renwuyindao_benyuanshendian_listUI::dataSource(told);
        const auto* known = findIn(session<MainControl>().JingYingMoster, told.i("id"), &EliteMonster::mid);
        dataSource(bossHere(known ? *known : EliteMonster{told.i("id")}, told.i("lvl")));
    }
    void dataSource(const BossHere& boss) {
        boss_ = boss;
        lab_name.text(table("robot")[boss.id].s("name"));
        showTime();
    }

private:
    void showTime() {
        int32_t left = boss_.back ? GlobalConfig::daojishi(boss_.back) : 0;
        lab_time1.text(!boss_.back    ? zhuanHuan(boss_.lvl)
                       : boss_.isLost ? language(Texts::bossKilled)
                       : left > 0     ? DateUtil::getPeriodTimes(left)
                                      : language(Texts::bossAppeared));
        bool isAway = boss_.back && (boss_.isLost || left > 0);
        for (Label* label : {&lab_name, &lab_time1}) label->color(isAway ? Color::PALE_RED : Color::ALIVE);
    }

    BossHere boss_{};
};

// Every few seconds it chooses a boss for the player who fights by himself and has none yet. The game leaves it at
// that: a package may lead him there, by a class with the method `onPositionHand`.
class MonterAutoBoss : public Owner {
public:
    MonterAutoBoss() { sceneLeft().add(then(&MonterAutoBoss::cleartTime)); }
    void addTimeGo() {
        constexpr int pause = 5000;
        elite_ = 0;
        doLoop(pause, &MonterAutoBoss::UpGotoTime);
    }
    void cleartTime() {
        elite_ = 0;
        clearTimer(&MonterAutoBoss::UpGotoTime);
    }

private:
    void UpGotoTime() {
        const auto& hook = session<HookDataControl>();
        if (!hook.hooking) return;
        const Animal* target = ThingUtil::getAnimalById(session<FightConfig>().selectID());
        if (!target) target = ThingUtil::getAnimalById(hook.target);
        if (target && (target->data().kind != AnKind::MONSTER || AnKind::isBoss(target->data().cid))) return;
        const Animal* best = FightConfig::getMonster();
        if (best && AnKind::isBoss(best->data().cid)) return onPositionHand(best->data().cid);
        if (!elite_) elite_ = HookDataControl::livingElite();
        if (elite_) onPositionHand(elite_);
    }
    void onPositionHand(int32_t boss) const { Extension::goOn(*this, "onPositionHand", {boss}); }

    int32_t elite_ = 0;  // the one that it has chosen
};
const Offer<&MonterAutoBoss::addTimeGo, &MonterAutoBoss::cleartTime> autoBoss;

const ScriptEvent<> s_ext_maptime("s_ext_maptime");

// Leads through a temple: who lives there, when the others come back, and the way to the next floor.
class BossGuide : public renwuyindao_ludrashendianUI {
public:
    BossGuide() {
        click(but_tuichu, [this] { leave(); });
        addEvent(Events::player_jymonster, [this](const std::vector<EliteMonster>&) { showBosses(); });
        addEvent(Events::BENYUNANTIME_UPDATE, &BossGuide::readTime);
        left_.overHandler(then([this] {
            if (timeLeft()) SendEvent(s_ext_maptime);  // else nothing had been told
        }));
        addEvent(Events::upteshu_dabaomoster, [this](int32_t boss) {
            for (EliteMonster& elite : session<MainControl>().JingYingMoster)
                if (elite.mid == boss) elite.mstate = gone;
            showBosses();
        });
    }
    // The list comes by itself as soon as the server has let the player in.
    void dataSource(const Value&) override {
        list_boss.array<TaskGuideBenyuanItem>(std::vector<BossHere>());
        lab_namehd.text(MapUtil::getScene().s("name"));
        findWay(buttons_);
        readTime();
    }

protected:
    // Seconds that the player may stay.
    virtual int32_t timeLeft() const { return myself().go_mapTime; }
    virtual void leave() { SendEvent(Events::bigactivity_exit); }
    virtual void findWay(FloorButtons& buttons) const { buttons.find(); }
    void readTime() { left_.start(timeLeft()); }

private:
    static constexpr int32_t gone = 2;

    // Where the boss of a task is fought, only some are there.
    static void markAbsent() {
        for (const Value::Field& row : table("loop_boss").fields()) {
            if (row.value.i("enter_id") != MapUtil::here()) continue;
            auto there = row.value["monster"].items();
            for (EliteMonster& elite : session<MainControl>().JingYingMoster)
                if (!any(there, [&](const Value& boss) { return boss.i() == elite.mid; })) elite.mstate = gone;
            return;
        }
    }
    void showBosses() {
        if (!parent()) return;
        if (MapUtil::isTeShuMap()) markAbsent();
        std::vector<BossHere> bosses;
        for (const EliteMonster& elite : session<MainControl>().listedElites())
            bosses.push_back(bossHere(elite, table("robot")[elite.mid].i("lvl")));
        sortBy(bosses, [](const BossHere& boss) { return std::pair(boss.back > 0, -boss.lvl); });
        list_boss.array<TaskGuideBenyuanItem>(std::move(bosses));
        if (!MapUtil::isTeShuMap() && !isRing()) session<MonterAutoBoss>().addTimeGo();
    }

    FloorButtons buttons_{*this, but_tuichu1, but_tuichu};
    Countdown left_{lab_sj, [](int64_t left) { return left ? DateUtil::getPeriodTimes(left) : ""; }};
};

struct TaskGuideLudra : BossGuide {};
// Its floors lie one behind the other, and one may stay there for a time of its own.
struct TaskGuideBenyuan : BossGuide {
    void findWay(FloorButtons& buttons) const override { buttons.find(1); }
    int32_t timeLeft() const override { return myself().benyuanTime; }
};
struct TaskGuideXiuluo : BossGuide {
    void findWay(FloorButtons& buttons) const override { buttons.find(FloorButtons::farthest, FloorButtons::First); }
};
// Of the ring, which closes for the night.
class NpcJiDouBossTaskView : public BossGuide {
public:
    NpcJiDouBossTaskView() {
        follow(*this, [this] { return timeLeft(); }).tell([this](int32_t) { readTime(); });
    }

private:
    int32_t timeLeft() const override { return openLeft(MapUtil::here(), DateUtil::getMiaoNum()); }
    void leave() override { Prompts::chuansong(102, 0); }
};
const Registered<TaskGuideLudra, TaskGuideBenyuan, TaskGuideXiuluo, NpcJiDouBossTaskView> taskGuideLudra;
const OfferMember stopsByItself("cleartTimer", [](TaskGuideBenyuanItem&) {});

}  // namespace
