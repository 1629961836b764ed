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

// The lower bound says which of the player's levels counts.
struct LevelRange {
    int32_t own, low, high;
};
LevelRange rangeOf(const Value& levels) {
    constexpr int32_t reborn = 1000, inCycle = 10000;
    int32_t low = levels[0].i(), high = levels[1].i();
    if (low > inCycle) return {myself().lunlvl, low % inCycle, high % inCycle};
    if (low > reborn) return {myself().trangeLvl, low % reborn, high % reborn};
    return {myself().lvl, low, high};
}

}  // namespace

BossTiaoZhanMangeS::BossTiaoZhanMangeS() {
    addEvent(Events::boss_refresh_info,
             [this](std::optional<int32_t> kind) { con.Send(listBossLives, kind.value_or(BossLives::Ordinary)); });
    addEvent(Events::sendBosstixing, [this](int32_t boss, bool on) { con.Send(remindOfBoss, boss, int32_t{on}); });
    addEvent({Events::playerlvlup, Events::renturnchangetranlvl}, &BossTiaoZhanMangeS::BossTiXingCan);
    reply(listBossLives, [this](const BossLives& lives) {
        if (lives.kind == BossLives::World) return;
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
    refused(remindOfBoss, [] { SendEvent(Events::bosstixing_infos); });  // what was ticked is as it was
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

BossTiaoZhanMangeS::Entry BossTiaoZhanMangeS::entryIn(const Value& told) {
    constexpr int32_t killed = 2;
    return {told.i("id"), &table("scene_elite")[told.i("id")], told.i("st") == killed};
}

std::map<int32_t, std::string> BossTiaoZhanMangeS::getTabrr(Set set) const {
    std::map<int32_t, std::string> pages;
    for (const Value::Field& row : table("scene_elite").fields())
        if (isIn(row, set)) pages.try_emplace(row.value.i("yeqian", 1), row.value.s("yeqianname"));
    return pages;
}

std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::allOf(Set set, int32_t page) const {
    std::vector<Entry> all;
    for (const Value::Field& field : table("scene_elite").fields()) {
        const Value& row = field.value;
        if (!isIn(field, set) || row.i("yeqian", 1) != page) continue;
        const Value& lair = row["xunluzb"][0];
        auto isThere = [&](const Value& scene) { return !getDieTimeNum(set, field.key.i(), scene.i()); };
        bool isKilled = lair.isNull() ? !any(row["scene"].items(), isThere) : !isThere(lair);
        all.push_back({field.key.i(), &row, isKilled});
    }
    return all;
}

std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::getDatarr(Set set, int32_t page) const {
    std::vector<Entry> all = allOf(set, page);
    drop(all, [](const Entry& entry) {
        return table("robot")[entry.id].isNull() || !bossReachLvl((*entry.row)["lvl_xianshi"]);
    });
    sortBy(all,
           [set](const Entry& entry) { return std::pair(set != ForLevels && entry.isKilled, entry.row->i("sort")); });
    return all;
}

// Their times say until when they are there.
std::vector<BossTiaoZhanMangeS::Entry> BossTiaoZhanMangeS::foreign() const {
    constexpr auto foreignSet = static_cast<Set>(1);
    auto known = allBossrrd_.find(BossLives::Foreign);
    std::vector<Entry> all;
    for (const Value::Field& field : table("scene_elite").fields()) {
        if (!isIn(field, foreignSet) || table("robot")[field.key.i()].isNull()) continue;
        bool isThere = known != allBossrrd_.end() && any(known->second, [&](const BossLife& life) {
                           return life.id == field.key.i() &&
                                  any(life.arr, [](const BossLife::Place& place) { return place.lasttime > 0; });
                       });
        all.push_back({field.key.i(), &field.value, !isThere});
    }
    sortBy(all, [](const Entry& entry) { return std::pair(entry.isKilled, entry.row->i("sort")); });
    return all;
}

int32_t BossTiaoZhanMangeS::getDieTimeNum(int32_t boss, int32_t scene) const {
    for (const auto& [kind, bosses] : allBossrrd_)
        for (const BossLife& life : bosses)
            for (const BossLife::Place& place : life.arr)
                if (life.id == boss && place.mapID == scene && GlobalConfig::daojishi(place.lasttime) > 0)
                    return place.lasttime;
    return 0;
}

// On the first day of a server nobody shall be told that he came too late for those of his level.
int32_t BossTiaoZhanMangeS::getDieTimeNum(Set set, int32_t boss, int32_t scene) const {
    return set == ForLevels && !DateUtil::kfDayNum() ? 0 : getDieTimeNum(boss, scene);
}

bool BossTiaoZhanMangeS::isKnown(int32_t boss) const {
    return any(allBossrrd_, [boss](const auto& kind) {
        return any(kind.second, [boss](const BossLife& life) { return life.id == boss; });
    });
}

std::vector<std::vector<BossLife>> BossTiaoZhanMangeS::allBossrrd() const {
    std::vector<std::vector<BossLife>> all;
    for (int32_t kind : {BossLives::Ordinary, BossLives::Foreign, BossLives::Island})
        all.push_back(valueIn(allBossrrd_, kind));
    for (auto& bosses : all)
        sortBy(bosses, [](const BossLife& boss) { return table("scene_elite")[boss.id].i("sort"); });
    return all;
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
    constexpr int32_t firstBoss = 100000000;  // smaller numbers in the table are scenes
    return row.key.i() > firstBoss && row.value.i("type") == set;
}

// The first station that leads there says from which day on, of the server or of its merge.
int64_t BossTiaoZhanMangeS::openTime(int32_t scene) {
    constexpr int64_t day = 86400;
    for (const Value::Field& station : table("post").fields()) {
        const Value& row = station.value;
        if (!any(row["scene"].items(), [&](const Value& one) { return one.i() == scene; })) continue;
        int32_t sinceOpening = row.i("kaifu_zhihou"), first = sinceOpening > 0 ? sinceOpening : row.i("hefu_zhihou");
        int32_t today = (sinceOpening > 0 ? DateUtil::kfDayNum() : DateUtil::openday()) + 1;
        return today >= first ? 0 : std::max<int64_t>(first * day - DateUtil::opedDayNum() - day, 0);
    }
    return 0;
}

int32_t BossTiaoZhanMangeS::starsOf(int32_t boss, int32_t scene) const { return valueIn(bossXingObj_, {scene, boss}); }
std::map<int32_t, int32_t> BossTiaoZhanMangeS::bossXingObj() const {
    std::map<int32_t, int32_t> all;
    for (const auto& [place, stars] : bossXingObj_) all[place.first + place.second] = stars;
    return all;
}

bool BossTiaoZhanMangeS::bossReachLvl(const Value& levels) {
    auto [own, low, high] = rangeOf(levels);
    return levels.isNull() || own <= std::max(low, high);
}
bool BossTiaoZhanMangeS::bossCanlvl(const Value& levels) {
    auto [own, low, high] = rangeOf(levels);
    return levels.isNull() || (low <= own && own <= high);
}

// Until its boss can be reached, and while he can't pay for the way there, he may look for others.
static const TaskTrackItemVO* hunt() {
    constexpr int32_t id = 100000128;
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    if (!task || task->tID != id || task->tState >= TaskTrackItemVO::DELIVER) return nullptr;
    const Value& boss = table("scene_elite")[task->row()["execute"]["kill"][0].i("monster")];
    bool isPaid = FlyToMapControl::chuansongBoo(table("loop_boss")[id].i("enter_id"), 0, Silently);
    return isPaid && !BossTiaoZhanMangeS::openTime(boss["scene"][0].i()) ? task : nullptr;
}
int32_t BossTiaoZhanMangeS::huntStation() { return hunt() ? table("loop_boss")[hunt()->tID].i("enter_id") : 0; }
int32_t BossTiaoZhanMangeS::huntedBoss() { return hunt() ? hunt()->row()["execute"]["kill"][0].i("monster") : 0; }

bool BossTiaoZhanMangeS::wantsToHear(int32_t boss) const { return has(bossTixing, boss); }

// Some look like the one that the lists know.
static int32_t listed(int32_t boss) {
    int32_t look = table("scene_elite")[boss].isNull() ? table("robot")[boss].i("jid") : 0;
    return table("scene_elite")[look].isNull() ? boss : look;
}
// None lists those that he has outgrown.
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
    enum Field : size_t { Panel, Tab, Feature, Page, Count };
    if (link.size() < Count || link[Panel] != "yongzhezhilu") return;
    int32_t page = toInt(toNumber(link[Page]));
    if (!SystemOpen::PageOpen(std::string(link[Feature]), page, Aloud)) return;
    kfBossIndex = page;
    UIopenManager::Open({"yongzhezhilu", toInt(toNumber(link[Tab])), MenuParams::OPEN});
}

// The server tells of the killing, and not again when it comes back. It tells of scenes, too, that no list is about.
void BossTiaoZhanMangeS::changeTishiBoss(int32_t scene, int32_t boss) {
    if (table("kuafuqufen")[scene].isNull()) return;
    boss = listed(boss);
    const Value& row = table("scene_elite")[boss];
    auto back = GlobalConfig::secondsAfter(row.i("time"));
    for (auto& [kind, bosses] : allBossrrd_)
        for (BossLife& life : bosses) {
            if (life.id != boss || kind == BossLives::Foreign) continue;
            if (auto* place = findIn(life.arr, scene, &BossLife::Place::mapID)) place->lasttime = back;
            else life.arr.push_back({scene, back});
        }
    SendEvent(Events::refresh_birnalbossdata);
    if (!row.isNull()) SendEvent(Events::bosstixing_infos);
}

// Whoever has grown doesn't care any more. One goes at a time: the answer brings the list anew.
void BossTiaoZhanMangeS::BossTiXingCan() {
    for (int32_t boss : bossTixing)
        if (const Value& row = table("scene_elite")[boss];
            row.i("type") == ForLevels && !bossCanlvl(row["lvl_xianshi"]))
            return SendEvent(Events::sendBosstixing, boss, false);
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
