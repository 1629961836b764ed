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

// Events to which only downloaded scripts listen. Most of them tell a window about the bosses of one kind of scene.
const ScriptEvent<std::vector<EliteMonster>> BossTimeUpdate("BossTimeUpdate");
const ScriptEvent<std::vector<EliteMonster>> upteshu_mapdate("upteshu_mapdate");
const ScriptEvent<std::vector<EliteMonster>> up_jidouboss("up_jidouboss");
const ScriptEvent<int32_t, std::vector<EliteMonster>> updateLuDraBossData("updateLuDraBossData");
const ScriptEvent<> upmijing_bossdata("upmijing_bossdata");
const ScriptEvent<> upmibao_btnsdatas("upmibao_btnsdatas");
const ScriptEvent<> up_gongnengzonglan_btn("up_gongnengzonglan_btn");
// The events that are sent when the server has sent the calendar of activities. Their listeners count days or show
// today's activities.
const EventOf<> newCalendar[] = {Events::upyoushangbtn, Events::upyoushangrongyao, Events::send_zhengfu_infos,
                                 upmibao_btnsdatas, up_gongnengzonglan_btn};
constexpr int updatePause = 300;            // milliseconds; changes within this time update the windows only once
constexpr int32_t guildEscort = 710000002;  // the task of the guild's cart, which has a message of its own

// The event for the window with the bosses of these scenes.
struct BossWindow {
    int32_t first, last;
    EventOf<std::vector<EliteMonster>> event;
};
const BossWindow bossWindows[] = {
    {MAP_TESHU, MAP_TESHU1, upteshu_mapdate},          {MAP_SHENWEI, MAP_SHENWEI + 99, Events::up_shenweiboss},
    {MAP_JIDOUBOSS, MAP_JIDOUBOSS + 99, up_jidouboss}, {MAP_SHOUREN, MAP_SHOUREN + 99, Events::up_shourenboss},
    {MAP_XIULUO, MAP_XIULUO, Events::up_xiuluoboss},   {MAP_MOFANGBOSS, MAP_MOFANGBOSS, Events::up_mofengboss},
};

// The values of the player's role that many windows depend on. When one of them changes, the open windows are shown
// anew.
auto valuesForWindows() {
    const PlayerData& me = myself();
    auto learnedSkills =
        std::ranges::count_if(session<SkillStore>().getSkill(), [](const auto& skill) { return skill->lvl > 0; });
    return std::tuple(me.lvl, me.trangeLvl, me.lunlvl, me.vip, me.vipLeftTime > 0, me.tequanLvl, me.faction,
                      learnedSkills, MapUtil::getScenceType());
}

// The kinds of scenes with elite monsters whose windows are updated here. MapUtil::isShowJinYing() returns the kind of
// a scene.
enum EliteScene : int32_t { Temple = 1, Villa = 5, Realm = 6 };

// Sends the elite monsters of the scene to the windows that show them.
void tellWindows(int32_t here, int32_t type, const std::vector<EliteMonster>& monsters) {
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

const Answer livingElite(HookDataControl::livingElite, []() -> int32_t {
    const auto& elites = session<MainControl>().JingYingMoster;
    auto living = std::ranges::find(elites, 0, &EliteMonster::mstate);
    return living == elites.end() ? 0 : living->mid;
});
const Controller<MainControl> mainControl;
const Goal bounties(TaskDataManager::Task_xuans,
                    [] { return Goal::left(session<MainControl>().bountiesDone, table("token").i("max_cnt")); });

}  // namespace

// Hears the server's answers, and watches what all windows depend on: the date, and the player's level and class.
MainControl::MainControl() {
    hearElites();
    hearEscorts();
    // After a purchase the customer service for players who buy many ingots is told how many the player has bought.
    addEvent(Events::s_fistchongzhitequan,
             [] { TamselUtil::SuperVip(myself().tequanLvl, session<GameStatic>().chongzhiNum); });
    // The first calendar has come before the listeners of these events were made, so the events are sent again.
    doFrameOnce(1, [] { tellCalendar(); });
    reply(Events::s_opendtimenums, [] { tellCalendar(); });  // a new calendar has come
    follow(*this, &valuesForWindows).tell([this](const auto&) { doOnce(updatePause, &MainControl::standingChanged); });
    follow(*this, &DayAlertView::due).tell([](const Value* announced) {
        if (announced) session<DayAlertView>().announce();
    });
    reply(Events::s_xuanshang, *this, &MainControl::bountiesCame);
    today_ = GlobalConfig::date();
    doLoop(1000, &MainControl::watch);
}

// Asks the server for the elite monsters in each new scene, after the death of one, and when a window wants them.
void MainControl::hearElites() {
    sceneLeft().add(then([this] { JingYingMoster.clear(); }));
    addEvent(Events::sgetmosterfash, &MainControl::askForElites);
    // The server answers for the scene in which it sees the player, so it is asked after the new scene is ready.
    reply(beReady, [] { SendEvent(Events::sgetmosterfash); });
    addEvent(Events::boss_died, [](int32_t scene, int32_t) {
        if (scene == MapUtil::here()) SendEvent(Events::sgetmosterfash);
    });
    reply(listElites, *this, &MainControl::elitesCame);
}

// Begins the player's escort of a cart (押镖). The escort of the guild's cart has commands of its own.
void MainControl::hearEscorts() {
    addEvent(Events::charge_dart, [this](int32_t type) {
        constexpr int32_t ofGuild = 1;
        if (type != ofGuild) con.Send(beginEscort, type);
    });
    reply(beginEscort, [](const Escort& escort) {
        if (escort.taskID != guildEscort) SendEvent(Events::r_charge_dart, escort);
    });
}

// Asks for the elite monsters of a scene, or of the present one.
void MainControl::askForElites(std::optional<int32_t> scene) {
    constexpr Command<Elites()> listElitesHere{listElites.id};  // without a scene the server takes the player's own
    if (scene.value_or(0)) con.Send(listElites, *scene);
    else con.Send(listElitesHere, Aside{MapUtil::here()});
}

// Called each second: finds out whether a new day has begun, or an elite monster has appeared again. A timer for the
// whole time would be wrong, because the server corrects the clock, and the device may sleep.
void MainControl::watch() {
    if (ServerConfig::serverErr) return;  // without a connection the server can't be asked
    if (today_ != GlobalConfig::date()) zeroClear();
    if (eliteBack_ && GlobalConfig::daojishi(eliteBack_) <= 0) {
        eliteBack_ = 0;
        SendEvent(Events::sgetmosterfash);
    }
}

// A new day has begun. Everything is asked of the server again, as after a lost connection.
void MainControl::zeroClear() {
    today_ = GlobalConfig::date();
    session().start();
    SendEvent(Events::zeroclear_event);
    SendEvent(Events::clearmofang);
    SendEvent(Events::setshenmiaward);
    UIopenManager::showAnew();
    session<DayAlertView>().announce();
}

// Shows the open windows anew. On the way into another scene that waits, because the server doesn't answer then.
void MainControl::standingChanged() {
    if (session<MapData>().sceneReady) UIopenManager::showAnew();
    else doOnce(updatePause, &MainControl::standingChanged);
}

// The seconds until the first of the dead monsters appears again, 0 when all are alive. In some scenes `mstate` is only
// 1 for a dead monster and doesn't tell the time. Then the server is asked again after a minute.
static int32_t secondsToNext(const std::vector<EliteMonster>& monsters, bool hasTimes) {
    constexpr int32_t minute = 60;
    int32_t shortest = 0;
    for (const EliteMonster& monster : monsters) {
        int32_t seconds = hasTimes ? monster.mstate : std::min(monster.mstate, 1) * minute;
        if (seconds > 0) shortest = shortest ? std::min(shortest, seconds) : seconds;
    }
    return shortest;
}

// The server has sent the elite monsters of a scene. Those of other scenes are for the window that has asked for them.
void MainControl::elitesCame(int32_t, const std::vector<EliteMonster>& monsters, Asked<int32_t> scene) {
    int32_t here = MapUtil::here(), type = MapUtil::isShowJinYing();
    if (scene != here) return;
    JingYingMoster = monsters;
    bool hasTimes = type != Villa && !MapUtil::isTeShuMap() && here / 100 != MAP_JIDOUBOSS / 100;
    int32_t seconds = secondsToNext(monsters, hasTimes);
    eliteBack_ = seconds ? GlobalConfig::secondsAfter(seconds) : 0;
    tellWindows(here, type, monsters);
    SendEvent(Events::player_jymonster, monsters);
}

std::vector<EliteMonster> MainControl::listedElites() const {
    auto listed = table("scene_elite")[MapUtil::here()]["id"].items();
    std::vector<EliteMonster> elites = JingYingMoster;
    drop(elites, [&](const EliteMonster& elite) {
        bool isListed = any(listed, [&](const Value& boss) { return boss.i() == elite.mid; });
        return !isListed || table("robot")[elite.mid].isNull();
    });
    return elites;
}

// The server has sent the bounties. `free` is how often the player can still get new ones for nothing, `bought` is how
// often he has paid for new ones, and `done` is how many he has finished today. Accepted bounties are shown in his list
// of tasks.
void MainControl::bountiesCame(int32_t free, int32_t bought, int32_t done, const std::vector<Bounty>& bounties) {
    std::vector<TaskTrackItemVO> tasks;
    for (const Bounty& bounty : bounties) {
        bool isAccepted = bounty.type == TaskTrackItemVO::ACCEPTED || bounty.type == TaskTrackItemVO::DELIVER;
        if (isAccepted) tasks.push_back({.tID = bounty.id, .tState = bounty.type, .exeType = TaskTrackItemVO::U_ADD});
    }
    session<TaskDataManager>().upDateTaskArr(TaskTrackItemVO::T_fuben, tasks);  // in the same part as dungeon tasks
    bountiesDone = done;
    SendEvent(Events::r_xuanshangnum, free, bought, done);
    SendEvent(Events::r_xuanshang, bounties);
}
