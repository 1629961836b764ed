#include "session/MainControl.h"

#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "screens/panels/DayAlertView.h"
#include "screens/TaskDataManager.h"
#include "world/map/MapUtil.h"

namespace {

// Whoever counts days or shows what is on today.
constexpr Event newCalendar[] = {"upyoushangbtn",      "upyoushangrongyao", "UPDATE_HUODONG_PROMPT",
                                 "send_zhengfu_infos", "upmibao_btnsdatas", "up_gongnengzonglan_btn"};
constexpr Event newDay[] = {"send_xinhuodonglist", "clearmofang",         "qifu_sendalldata",      "HERO_INFO",
                            "upmibao_btnsdatas",   "send_xingdabaoinfo",  "UPDATE_HUODONG_PROMPT", "s_tongtianxinxi",
                            "s_richang",           "return_hero_chongzhi"};
constexpr int dayAlertDelay = 500, afterMidnight = 5100;  // milliseconds: the server is done with the day by then
constexpr int64_t day = 86400000;
constexpr int32_t bag = 20000, demonTower = 24301;
constexpr int32_t island = 13500, villa = 5;  // a kind of scene; their tasks come again each day
constexpr int32_t guildEscort = 710000002;    // has a message of its own

// Windows that show the bosses of their own scenes.
struct BossWindow {
    int32_t first, last;
    Event event;
};
constexpr BossWindow bossWindows[] = {
    {10903, 10904, "upteshu_mapdate"},
    {11600, 11699, "up_shenweiboss"},
    {11900, 11999, "up_jidouboss"},
    {11800, 11899, "up_shourenboss"},
};

}  // namespace

MainControl::MainControl() {
    request("s_xuanshang", 101700);
    request<int32_t>("into_Battlefield", 102204);
    request("s_gongxunxinxi", 103206);
    addEvent("sgetmosterfash", [this](std::optional<int32_t> scene) {
        if (scene.value_or(0)) con.Send(100131, *scene);
        else con.Send(100131);
    });
    // Who asks sooner is answered for the scene that he came from.
    reply<Always>(500009, [] { SendEvent("sgetmosterfash"); });
    addEvent("charge_dart", [this](int32_t type) {
        if (type != 1) con.Send(100931, type);
    });
    reply<Silent>(500639, *this, &MainControl::calendarCame);
    reply(500131, *this, &MainControl::elitesCame);
    reply(501700, *this, &MainControl::bountiesCame);
    reply(500931, [](const Escort& escort) {
        if (escort.taskID != guildEscort) SendEvent("r_charge_dart", escort);
    });
    waitForMidnight();
}

void MainControl::initData() {
    con.Send(100639);
    for (Event event : {Event("s_gongxunxinxi"), Event("s_xuanshang"), Event("s_tongtianxinxi")}) SendEvent(event);
}

void MainControl::calendarCame(const OpenData& dates) {
    DateUtil::openData() = dates;
    for (Event event : newCalendar) SendEvent(event);
    doOnce(dayAlertDelay, [] { session<DayAlertView>().cheak(); });
}

void MainControl::waitForMidnight() {
    int64_t now = static_cast<int64_t>(DateUtil::getMiaoNum()) * 1000;
    doOnce(static_cast<int>(day - now) + afterMidnight, &MainControl::zeroClear);
}

void MainControl::zeroClear() {
    waitForMidnight();
    SendEvent("zeroclear_event");
    SendEvent("s_itemlistbuyseq", bag);
    SendEvent("setshenmiaward", demonTower);
    for (Event event : newDay) SendEvent(event);
    if (MapUtil::here() == island || MapUtil::isShowJinYing() == villa) SendEvent("S_set_Loop");
    session<DayAlertView>().cheak();
    con.Send(100639);
}

void MainControl::elitesCame(int32_t, const std::vector<EliteMonster>& monsters) {
    JingYingMoster = monsters;
    int32_t here = MapUtil::here(), type = MapUtil::isShowJinYing();
    bool isShown = table("scene_elite")[here].b("show");
    if (isShown || type == 1 || type == 5) SendEvent("BossTimeUpdate", monsters);
    for (const BossWindow& window : bossWindows)
        if (here >= window.first && here <= window.last) SendEvent(window.event, monsters);
    if (type == 1) SendEvent("updateLuDraBossData", here, monsters);
    if (type == 5) SendEvent("uppelmarbossdata", here, monsters);
    if (type == 6) SendEvent("upmijing_bossdata");
    SendEvent("player_jymonster", monsters);
}

void MainControl::bountiesCame(int32_t free, int32_t bought, int32_t done, const std::vector<Bounty>& bounties) {
    std::vector<TaskTrackItemVO> tasks;
    for (const Bounty& bounty : bounties)
        if (bounty.type == TaskTrackItemVO::ACCEPTED || bounty.type == TaskTrackItemVO::DELIVER)
            tasks.push_back({.tID = bounty.id, .tState = bounty.type, .exeType = TaskTrackItemVO::U_ADD});
    auto& all = session<TaskDataManager>();
    all.upDateTaskArr(TaskTrackItemVO::T_fuben, tasks);  // they share a list
    all.showGoal(TaskDataManager::Task_xuans, done, table("token").i("max_cnt"));
    SendEvent("r_xuanshangnum", free, bought, done);
    SendEvent("r_xuanshang", bounties);
}
