#include "features/bosses/hub/BossTiaoZhanMangeS.h"

#include "base/lists.h"
#include "base/maps.h"
#include "base/number.h"
#include "config/GlobalConfig.h"
#include "features/bosses/drops/events.h"
#include "features/bosses/hub/events.h"
#include "features/bosses/personal/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/Script.h"
#include "script/ScriptDetails.h"
#include "session/events.h"
#include "world/entities/events.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "world/replication/FlyControl.h"

namespace {

// A range of levels from a table, and the player's level to compare with it. The size of the lower bound says which
// level is meant: above 10000 the level of his cycle, above 1000 his transmigrations, otherwise the level of his role.
struct LevelRange {
    int32_t own, low, high;
};
LevelRange rangeOf(const Value& levels) {
    constexpr int32_t transmigrations = 1000, cycles = 10000;
    int32_t low = levels[0].i(), high = levels[1].i();
    if (low > cycles) return {myself().lunlvl, low % cycles, high % cycles};
    if (low > transmigrations) return {myself().trangeLvl, low % transmigrations, high % transmigrations};
    return {myself().lvl, low, high};
}

}  // namespace

// Sends the commands for other features, and keeps the server's answers: when bosses come back, for which of them the
// player has a reminder, and how strong they have become.
BossTiaoZhanMangeS::BossTiaoZhanMangeS() {
    // Other features ask when bosses come back, and switch reminders on or off.
    addEvent(Events::boss_refresh_info,
             [this](std::optional<int32_t> kind) { con.Send(listBossLives, kind.value_or(BossLives::Ordinary)); });
    addEvent(Events::sendBosstixing, [this](int32_t boss, bool on) { con.Send(remindOfBoss, boss, int32_t{on}); });

    // The player has reached a new level. Reminders for bosses that are too weak for it are switched off.
    addEvent({Events::playerlvlup, Events::renturnchangetranlvl}, &BossTiaoZhanMangeS::BossTiXingCan);
    // The server has sent when the bosses of one kind come back.
    reply(listBossLives, [this](const BossLives& lives) {
        if (lives.kind == BossLives::World) return;  // WorldDataMange keeps these
        allBossrrd_[lives.kind] = lives.bosses;
        if (lives.kind == BossLives::Island) SendEvent(Events::refresh_birnalbossdata);
        SendEvent(Events::refreshBossTiaoZhanBossData, allBossrrd(), lives.kind);
        SendEvent(Events::bosstixing_infos);
    });
    reply(remindOfBoss, [this](const std::vector<int32_t>& bosses) {
        bossTixing = bosses;
        BossTiXingCan();
        SendEvent(Events::bosstixing_infos);
    });
    // The server has refused to change a reminder, so the windows show its old state again.
    refused(remindOfBoss, [] { SendEvent(Events::bosstixing_infos); });

    // The stars, which show how strong a boss has become, and the rare items that players have got.
    reply(Events::sendanimerxing_lvl, [this](const BossStars& stars) {
        bossXingObj_[{stars.mapid, stars.monsid}] = stars.xinglvl;
        SendEvent(Events::upanimer_xinglvldata, stars);
        SendEvent(Events::upanimer_xinglvldatafb, stars);
    });
    reply(Events::s_jipindiaoluo, [](const std::vector<RareDrop>& drops) { SendEvent(Events::r_jipindiaoluo, drops); });
    addEvent(Events::boss_died, &BossTiaoZhanMangeS::changeTishiBoss);
}

void BossTiaoZhanMangeS::start() {
    for (int32_t kind : {BossLives::Ordinary, BossLives::World, BossLives::Island}) con.Send(listBossLives, kind);
    con.Send(remindOfBoss, 0, 0);
}

BossTiaoZhanMangeS::Entry BossTiaoZhanMangeS::entryIn(const Value& record) {
    constexpr int32_t killed = 2;
    return {record.i("id"), &table("scene_elite")[record.i("id")], record.i("st") == killed};
}

std::map<int32_t, std::string> BossTiaoZhanMangeS::getTabrr(Set set) const {
    std::map<int32_t, std::string> pages;
    for (const Value::Field& row : table("scene_elite").fields())
        if (isIn(row, set)) pages.try_emplace(row.value.i("yeqian", 1), row.value.s("yeqianname"));
    return pages;
}

// The column "xunluzb" names the scene from which the player is led to the boss. If it is empty, the boss counts as
// killed only when it is in none of its scenes.
std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::allOf(Set set, int32_t page) const {
    std::vector<Entry> bosses;
    for (const Value::Field& field : table("scene_elite").fields()) {
        const Value& row = field.value;
        if (!isIn(field, set) || row.i("yeqian", 1) != page) continue;
        auto isAlive = [&](const Value& scene) { return !getDieTimeNum(set, field.key.i(), scene.i()); };
        const Value& mainScene = row["xunluzb"][0];
        bool isKilled = mainScene.isNull() ? !any(row["scene"].items(), isAlive) : !isAlive(mainScene);
        bosses.push_back({field.key.i(), &row, isKilled});
    }
    return bosses;
}

// Returns the bosses of a page in the order of the lists, without those that are too weak for the player's level.
std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::getDatarr(Set set, int32_t page) const {
    std::vector<Entry> bosses = allOf(set, page);
    drop(bosses, [](const Entry& boss) {
        bool isMissing = table("robot")[boss.id].isNull();  // the table of monsters lacks it
        bool isTooWeak = !bossReachLvl((*boss.row)["lvl_xianshi"]);
        return isMissing || isTooWeak;
    });
    // Killed bosses stand last, except in the set for levels.
    sortBy(bosses, [set](const Entry& boss) {
        bool standsLast = set != ForLevels && boss.isKilled;
        return std::pair(standsLast, boss.row->i("sort"));
    });
    return bosses;
}

// Returns the bosses that players of all servers hunt together. Those that are alive stand first.
std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::foreign() const {
    constexpr auto foreignSet = static_cast<Set>(1);
    const std::vector<BossLife>& lives = valueIn(allBossrrd_, BossLives::Foreign);
    // For other bosses `lasttime` says when they come back. For these it says until when they are there, or 0.
    auto isAlive = [&](int32_t boss) {
        const BossLife* life = findIn(lives, boss, &BossLife::id);
        return life && any(life->arr, [](const BossLife::Place& place) { return place.lasttime > 0; });
    };
    std::vector<Entry> bosses;
    for (const Value::Field& field : table("scene_elite").fields()) {
        if (!isIn(field, foreignSet)) continue;
        int32_t boss = field.key.i();
        bool isMissing = table("robot")[boss].isNull();  // the table of monsters lacks it
        if (isMissing) continue;
        bosses.push_back({boss, &field.value, !isAlive(boss)});
    }
    sortBy(bosses, [](const Entry& boss) { return std::pair(boss.isKilled, boss.row->i("sort")); });
    return bosses;
}

int32_t BossTiaoZhanMangeS::getDieTimeNum(int32_t boss, int32_t scene) const {
    for (const auto& [kind, bosses] : allBossrrd_)
        for (const BossLife& life : bosses)
            for (const BossLife::Place& place : life.arr)
                if (life.id == boss && place.mapID == scene && GlobalConfig::daojishi(place.lasttime) > 0)
                    return place.lasttime;
    return 0;
}

int32_t BossTiaoZhanMangeS::getDieTimeNum(Set set, int32_t boss, int32_t scene) const {
    bool isFirstDay = !DateUtil::kfDayNum();
    return set == ForLevels && isFirstDay ? 0 : getDieTimeNum(boss, scene);
}

bool BossTiaoZhanMangeS::isKnown(int32_t boss) const {
    return any(allBossrrd_, [boss](const auto& kind) {
        return any(kind.second, [boss](const BossLife& life) { return life.id == boss; });
    });
}

std::vector<std::vector<BossLife>> BossTiaoZhanMangeS::allBossrrd() const {
    std::vector<std::vector<BossLife>> lists;
    for (int32_t kind : {BossLives::Ordinary, BossLives::Foreign, BossLives::Island})
        lists.push_back(valueIn(allBossrrd_, kind));
    for (auto& bosses : lists)
        sortBy(bosses, [](const BossLife& boss) { return table("scene_elite")[boss.id].i("sort"); });
    return lists;
}

bool BossTiaoZhanMangeS::walk(int32_t scene, int32_t boss) {
    if (scene != MapUtil::here()) return false;
    if (auto route = RouteTarget{.scene = scene, .thing = boss}.route()) SendEvent(Events::player_automove, *route);
    return true;
}

void BossTiaoZhanMangeS::ride(int32_t station, int index, int32_t scene, int32_t boss) {
    session<FlyControl>().chuansong(station, index, 0, RouteTarget{.scene = scene, .thing = boss}.route());
}

bool BossTiaoZhanMangeS::isIn(const Value::Field& row, Set set) {
    constexpr int32_t firstBoss = 100000000;  // rows with smaller numbers are about scenes
    return row.key.i() > firstBoss && row.value.i("type") == set;
}

// Returns how many seconds are left until a scene is opened on this server, or 0 if it is open. The day is in the row
// of the first station that leads to the scene: "kaifu_zhihou" counts the days from the opening of the server, and
// "hefu_zhihou" from its last merge.
int64_t BossTiaoZhanMangeS::openTime(int32_t scene) {
    constexpr int64_t secondsPerDay = 86400;
    for (const Value::Field& station : table("post").fields()) {
        const Value& row = station.value;
        bool leadsThere = any(row["scene"].items(), [&](const Value& goal) { return goal.i() == scene; });
        if (!leadsThere) continue;
        bool isSinceOpening = row.i("kaifu_zhihou") > 0;
        int32_t firstDay = row.i(isSinceOpening ? "kaifu_zhihou" : "hefu_zhihou");
        int32_t today = (isSinceOpening ? DateUtil::kfDayNum() : DateUtil::openday()) + 1;
        if (today >= firstDay) return 0;
        int64_t secondsSinceOpening = DateUtil::opedDayNum();
        return std::max<int64_t>((firstDay - 1) * secondsPerDay - secondsSinceOpening, 0);
    }
    return 0;
}

int32_t BossTiaoZhanMangeS::starsOf(int32_t boss, int32_t scene) const { return valueIn(bossXingObj_, {scene, boss}); }
std::map<int32_t, int32_t> BossTiaoZhanMangeS::bossXingObj() const {
    std::map<int32_t, int32_t> starsByNumber;
    for (const auto& [place, stars] : bossXingObj_) {
        auto [scene, boss] = place;
        starsByNumber[scene + boss] = stars;
    }
    return starsByNumber;
}

bool BossTiaoZhanMangeS::bossReachLvl(const Value& levels) {
    auto [own, low, high] = rangeOf(levels);
    return levels.isNull() || own <= std::max(low, high);
}
bool BossTiaoZhanMangeS::bossCanlvl(const Value& levels) {
    auto [own, low, high] = rangeOf(levels);
    return levels.isNull() || (low <= own && own <= high);
}

// Returns the main task that sends the player to a certain boss, or null. It is also null until the boss's scene is
// open, and while the player can't pay for the way: then he may hunt other bosses.
static const TaskTrackItemVO* hunt() {
    constexpr int32_t huntingTask = 100000128;
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    if (!task || task->tID != huntingTask || task->tState >= TaskTrackItemVO::DELIVER) return nullptr;
    int32_t station = table("loop_boss")[huntingTask].i("enter_id");
    const Value& boss = table("scene_elite")[task->row()["execute"]["kill"][0].i("monster")];
    bool canPay = FlyToMapControl::chuansongBoo(station, 0, Silently);
    bool isOpen = !BossTiaoZhanMangeS::openTime(boss["scene"][0].i());
    return canPay && isOpen ? task : nullptr;
}
int32_t BossTiaoZhanMangeS::huntStation() { return hunt() ? table("loop_boss")[hunt()->tID].i("enter_id") : 0; }
int32_t BossTiaoZhanMangeS::huntedBoss() { return hunt() ? hunt()->row()["execute"]["kill"][0].i("monster") : 0; }

bool BossTiaoZhanMangeS::wantsToHear(int32_t boss) const { return has(bossTixing, boss); }

// Some bosses are copies of a boss in the lists, with another number. Returns the listed one, or `boss` itself.
static int32_t listed(int32_t boss) {
    bool isListed = !table("scene_elite")[boss].isNull();
    int32_t original = isListed ? 0 : table("robot")[boss].i("jid");
    return table("scene_elite")[original].isNull() ? boss : original;
}
int BossTiaoZhanMangeS::tabOf(int32_t boss) {
    const Value& row = table("scene_elite")[listed(boss)];
    if (row.isNull() || !bossReachLvl(row["lvl_xianshi"])) return 0;
    switch (row.i("type")) {
        case ForLevels: return 1;
        case Classic: return 2;
        case Island: return 5;
        default: return 0;
    }
}
int BossTiaoZhanMangeS::getIndexs(int32_t boss) {
    int tab = tabOf(boss);
    if (!tab) return 0;
    boss = listed(boss);
    const Value& row = table("scene_elite")[boss];
    auto pages = getTabrr(static_cast<Set>(row.i("type")));
    kfBossIndex = static_cast<int>(std::distance(pages.begin(), pages.find(row.i("yeqian", 1))));
    gotoIndex = boss;
    return tab;
}

void BossTiaoZhanMangeS::openYongZhe(std::span<const std::string_view> link) {
    enum Field : size_t { Panel, Tab, Feature, Page, FieldCount };
    if (link.size() < FieldCount || link[Panel] != "yongzhezhilu") return;
    int32_t page = toInt(toNumber(link[Page]));
    if (!SystemOpen::PageOpen(std::string(link[Feature]), page, Aloud)) return;
    kfBossIndex = page;
    UIopenManager::Open({"yongzhezhilu", toInt(toNumber(link[Tab])), MenuParams::OPEN});
}

// A boss was killed. The server doesn't send when it comes back, so the time is taken from the table.
void BossTiaoZhanMangeS::changeTishiBoss(int32_t scene, int32_t boss) {
    bool areBossesListed = !table("kuafuqufen")[scene].isNull();
    if (!areBossesListed) return;
    boss = listed(boss);
    const Value& row = table("scene_elite")[boss];
    auto returnTime = GlobalConfig::secondsAfter(row.i("time"));
    for (auto& [kind, bosses] : allBossrrd_)
        for (BossLife& life : bosses) {
            if (life.id != boss) continue;
            if (kind == BossLives::Foreign) continue;  // these don't come back on the same day
            if (auto* place = findIn(life.arr, scene, &BossLife::Place::mapID)) place->lasttime = returnTime;
            else life.arr.push_back({scene, returnTime});
        }
    SendEvent(Events::refresh_birnalbossdata);
    if (!row.isNull()) SendEvent(Events::bosstixing_infos);
}

// Switches off the reminders for bosses that have become too weak for the player's level. Each call removes one boss:
// the server answers with the new list, and then this function is called again.
void BossTiaoZhanMangeS::BossTiXingCan() {
    for (int32_t boss : bossTixing) {
        const Value& row = table("scene_elite")[boss];
        bool isUnsuited = row.i("type") == ForLevels && !bossCanlvl(row["lvl_xianshi"]);
        if (isUnsuited) return SendEvent(Events::sendBosstixing, boss, false);
    }
}

static const Controller<BossTiaoZhanMangeS> bossTiaoZhanMangeS;

const Value& dropsToday(const Value& days, const Value& drops) {
    if (!days.size()) return drops;
    return drops[std::max(MoreUtil::rankOf(days, DateUtil::kfDayNum() + 1), 0)];
}

static const OfferAs heroRoad("ScriptViewUtil.openYongZhe", [](std::string tab, std::string feature, std::string page) {
    const std::string_view link[] = {"yongzhezhilu", tab, feature, page};
    session<BossTiaoZhanMangeS>().openYongZhe(link);
});
static const Offer<&BossTiaoZhanMangeS::bossTixing> onBlackboard("GlobalVar");
// Adds to each boss what scripts expect in its record.
static void addCounts(const ScriptValue& lists) {
    for (const ScriptValue& bosses : shapes::listOf(lists)->items)
        ScriptDetails::each(bosses, [](ScriptObject& boss, int) {
            boss.set("mapNum", boss.get("arr").get("length"));
            boss.set("type", "boss_liebiao");
            boss.set("sort", toScript(table("scene_elite")[boss.get("id").whole()].i("sort")));
        });
}
static const ScriptDetails counts({"refreshBossTiaoZhanBossData"},
                                  [](const ScriptArgs& values) { addCounts(values[0]); });
static const Told bossesAlive{[] {
    ScriptValue lists = toScript(session<BossTiaoZhanMangeS>().allBossrrd());
    addCounts(lists);
    return lists;
}};
static const OfferAs moreOnBlackboard[] = {
    {"BossTiaoZhanMange.Instance", Told{[] { return Script::getDef("BossTiaoZhanMangeS"); }}},
    {"GlobalVar.allBossrrd", bossesAlive},
    {"GlobalVar.bossListMoster", bossesAlive},
    {"GlobalVar.kfBossIndex", &BossTiaoZhanMangeS::kfBossIndex},
    {"GlobalVar.kfBossIndex=", [](int page) { session<BossTiaoZhanMangeS>().kfBossIndex = page; }},
};
