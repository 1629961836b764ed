#include "session/MainControl.h"

#include "base/lists.h"
#include "combat/HookDataControl.h"
#include "combat/SkillStore.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "login/TamselUtil.h"
#include "screens/Goal.h"
#include "screens/panels/DayAlertView.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/ScriptEvents.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/replication/messages.h"

namespace {

const Refusal calendar(Silent, {Events::s_opendtimenums});

const ScriptEvent<std::vector<EliteMonster>> BossTimeUpdate("BossTimeUpdate");
const ScriptEvent<std::vector<EliteMonster>> upteshu_mapdate("upteshu_mapdate");
const ScriptEvent<std::vector<EliteMonster>> up_jidouboss("up_jidouboss");
const ScriptEvent<int32_t, std::vector<EliteMonster>> updateLuDraBossData("updateLuDraBossData");
const ScriptEvent<> upmijing_bossdata("upmijing_bossdata");
const ScriptEvent<> upmibao_btnsdatas("upmibao_btnsdatas");
const ScriptEvent<> up_gongnengzonglan_btn("up_gongnengzonglan_btn");
// Whoever counts days or shows what is on today.
const EventOf<> newCalendar[] = {Events::upyoushangbtn, Events::upyoushangrongyao, Events::send_zhengfu_infos,
                                 upmibao_btnsdatas, up_gongnengzonglan_btn};
constexpr int together = 300;               // milliseconds
constexpr int32_t guildEscort = 710000002;  // has a message of its own

// Windows that show the bosses of their own scenes.
struct BossWindow {
    int32_t first, last;
    EventOf<std::vector<EliteMonster>> event;
};
const BossWindow bossWindows[] = {
    {MAP_TESHU, MAP_TESHU1, upteshu_mapdate},          {MAP_SHENWEI, MAP_SHENWEI + 99, Events::up_shenweiboss},
    {MAP_JIDOUBOSS, MAP_JIDOUBOSS + 99, up_jidouboss}, {MAP_SHOUREN, MAP_SHOUREN + 99, Events::up_shourenboss},
    {MAP_XIULUO, MAP_XIULUO, Events::up_xiuluoboss},   {MAP_MOFANGBOSS, MAP_MOFANGBOSS, Events::up_mofengboss},
};

// What windows show in red, keep grey or offer to one class alone follows from these.
auto standing() {
    const PlayerData& me = myself();
    auto learned = std::ranges::count_if(session<SkillStore>().getSkill(), [](const auto& it) { return it->lvl > 0; });
    return std::tuple(me.lvl, me.trangeLvl, me.lunlvl, me.vip, me.vipLeftTime > 0, me.tequanLvl, me.faction, learned,
                      MapUtil::getScenceType());
}

void tellWindows(int32_t here, int32_t type, const std::vector<EliteMonster>& monsters) {
    enum { Temple = 1, Villa = 5, Realm = 6 };
    if (table("scene_elite")[here].b("show")) SendEvent(BossTimeUpdate, monsters);
    for (const BossWindow& window : bossWindows)
        if (here >= window.first && here <= window.last) return SendEvent(window.event, monsters);
    if (type == Temple) SendEvent(updateLuDraBossData, here, monsters);
    if (type == Realm) SendEvent(upmijing_bossdata);
    if (type == Villa) SendEvent(Events::uppelmarbossdata, here, monsters);
    if (type == Temple || type == Villa) SendEvent(BossTimeUpdate, monsters);
}

void tellCalendar() {
    for (EventOf<> event : newCalendar) SendEvent(event);
}

const Answer elite(HookDataControl::livingElite, []() -> int32_t {
    const auto& elites = session<MainControl>().JingYingMoster;
    auto living = std::ranges::find(elites, 0, &EliteMonster::mstate);
    return living == elites.end() ? 0 : living->mid;
});
const Controller<MainControl> mainControl;
const Goal bounties(TaskDataManager::Task_xuans,
                    [] { return Goal::left(session<MainControl>().bountiesDone, table("token").i("max_cnt")); });

}  // namespace

MainControl::MainControl() {
    sceneLeft().add(then([this] { JingYingMoster.clear(); }));
    addEvent(Events::sgetmosterfash, [this](std::optional<int32_t> scene) {
        constexpr Command<Elites()> listElitesHere{listElites.id};  // the server knows the player's scene
        if (scene.value_or(0)) con.Send(listElites, *scene);
        else con.Send(listElitesHere, Aside{MapUtil::here()});
    });
    // Who asks sooner is answered for the scene that he came from.
    reply(beReady, [] { SendEvent(Events::sgetmosterfash); });
    addEvent(Events::boss_died, [](int32_t scene, int32_t) {
        if (scene == MapUtil::here()) SendEvent(Events::sgetmosterfash);
    });
    addEvent(Events::charge_dart, [this](int32_t type) {
        if (type != 1) con.Send(beginEscort, type);
    });
    addEvent(Events::s_fistchongzhitequan,
             [] { TamselUtil::SuperVip(myself().tequanLvl, session<GameStatic>().chongzhiNum); });
    doFrameOnce(1, [] { tellCalendar(); });  // the first one was there before everybody who hears of it
    reply(Events::s_opendtimenums, [] { tellCalendar(); });
    follow(*this, &standing).tell([this](const auto&) { doOnce(together, &MainControl::standingChanged); });
    follow(*this, &DayAlertView::due).tell([](const Value* announced) {
        if (announced) session<DayAlertView>().announce();
    });
    reply(listElites, *this, &MainControl::elitesCame);
    reply(Events::s_xuanshang, *this, &MainControl::bountiesCame);
    reply(beginEscort, [](const Escort& escort) {
        if (escort.taskID != guildEscort) SendEvent(Events::r_charge_dart, escort);
    });
    today_ = GlobalConfig::date();
    doLoop(1000, &MainControl::watch);
}

// The clock is set anew by each heartbeat, and a device may sleep: no timer knows how long it is until something.
void MainControl::watch() {
    if (ServerConfig::serverErr) return;  // who asks now isn't heard
    if (today_ != GlobalConfig::date()) zeroClear();
    if (eliteBack_ && GlobalConfig::daojishi(eliteBack_) <= 0) {
        eliteBack_ = 0;
        SendEvent(Events::sgetmosterfash);
    }
}

// Another day: everybody asks the server anew, as after a lost link.
void MainControl::zeroClear() {
    today_ = GlobalConfig::date();
    session().start();
    SendEvent(Events::zeroclear_event);
    SendEvent(Events::clearmofang);
    SendEvent(Events::setshenmiaward);
    UIopenManager::showAnew();
    session<DayAlertView>().announce();
}

// Several levels in a row count as one, and on the way into a scene nobody is answered.
void MainControl::standingChanged() {
    session<MapData>().sceneReady ? UIopenManager::showAnew() : doOnce(together, &MainControl::standingChanged);
}

// Of another scene they are for the page that has asked. Nobody tells when one is back.
void MainControl::elitesCame(int32_t, const std::vector<EliteMonster>& monsters, Asked<int32_t> scene) {
    int32_t here = MapUtil::here(), type = MapUtil::isShowJinYing();
    if (scene != here) return;
    JingYingMoster = monsters;
    // Their states say nothing of the time.
    bool isByHours = type == 5 || MapUtil::isTeShuMap() || here / 100 == MAP_JIDOUBOSS / 100;
    int32_t wait = 0;
    for (const EliteMonster& monster : monsters)
        if (int32_t away = isByHours ? std::min(monster.mstate, 1) * 60 : monster.mstate; away > 0)
            wait = wait ? std::min(wait, away) : away;
    eliteBack_ = wait ? GlobalConfig::secondsAfter(wait) : 0;
    tellWindows(here, type, monsters);
    SendEvent(Events::player_jymonster, monsters);
}

std::vector<EliteMonster> MainControl::listedElites() const {
    auto named = table("scene_elite")[MapUtil::here()]["id"].items();
    std::vector<EliteMonster> all = JingYingMoster;
    drop(all, [&](const EliteMonster& elite) {
        bool isNamed = any(named, [&](const Value& boss) { return boss.i() == elite.mid; });
        return !isNamed || table("robot")[elite.mid].isNull();
    });
    return all;
}

void MainControl::bountiesCame(int32_t free, int32_t bought, int32_t done, const std::vector<Bounty>& bounties) {
    std::vector<TaskTrackItemVO> tasks;
    for (const Bounty& bounty : bounties)
        if (bounty.type == TaskTrackItemVO::ACCEPTED || bounty.type == TaskTrackItemVO::DELIVER)
            tasks.push_back({.tID = bounty.id, .tState = bounty.type, .exeType = TaskTrackItemVO::U_ADD});
    session<TaskDataManager>().upDateTaskArr(TaskTrackItemVO::T_fuben, tasks);  // they share a list
    bountiesDone = done;
    SendEvent(Events::r_xuanshangnum, free, bought, done);
    SendEvent(Events::r_xuanshang, bounties);
}
