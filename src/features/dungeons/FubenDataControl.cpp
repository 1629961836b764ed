#include "features/dungeons/FubenDataControl.h"

#include "base/lists.h"
#include "base/maps.h"
#include "config/GlobalConfig.h"
#include "features/bosses/personal/events.h"
#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/guild/events.h"
#include "features/dungeons/ruins/events.h"
#include "gamedata/DupVo.h"
#include "gamedata/events.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/alerts/FubenJiShiView.h"
#include "screens/Goal.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "script/KeptRecord.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/ScriptEvents.h"
#include "velm/DialogManager.h"
#include "world/entities/events.h"
#include "world/leaving.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

const Refusal dungeonNews(Never,
                          {dungeonEnded, newGuildWave, guildGuardsChanged, dungeonFailed, guildGuardLifeChanged});

}  // namespace

FubenDataControl::FubenDataControl() {
    addEvent(Events::s_jinrufuben, [this](int32_t id) {
        isEntering_ = true;
        con.Send(enterDungeon, id);
    });
    failed(enterDungeon, [this] { isEntering_ = false; });
    addEvent(Events::s_buydupnum,
             [this](int32_t id, std::optional<int32_t> count) { con.Send(buyDungeonRuns, id, count.value_or(1)); });
    addEvent(Events::s_stopfuben, [this](int32_t runs) { con.Post(pauseDungeon, runs); });

    // The server sends the number of enemies only once. Afterwards the client counts the killed ones itself.
    addEvent(Events::fubenAnimalNumChange, [this](bool isBoss) {
        int32_t& count = isBoss ? killed.bosses : killed.monsters;
        int32_t total = isBoss ? targets.bosses : targets.monsters;
        count = std::min(count + 1, total);
    });

    reply(enterDungeon, [this] {
        if (isEntering_) {
            targets = {};
            killed = {};
        }
        // The windows close only now, so that the player still sees the list if the server refuses to let him in.
        DialogManager::current().closeAll();
    });
    reply(Events::s_exitfuben, [this] {
        avatar().stand();
        UIopenManager::closeDialog("xiuluochest");
        con.Send(Events::up_cailiaofubens);
    });
    reply(Events::s_getfubennum, *this, &FubenDataControl::stateCame);
    reply(Events::up_cailiaofubens, *this, &FubenDataControl::recordsCame);
    reply(Events::s_saodang, [this](Asked<int32_t> swept, Asked<int32_t> /*type*/) {
        if (auto* today = findIn(dic_, swept)) {
            ++today->completenum;
            SendEvent(Events::FuBenIntoInfo, swept);
        }
        con.Send(Events::up_cailiaofubens);
    });
    reply(buyDungeonRuns, *this, &FubenDataControl::bought);
    reply(Events::s_getfubenawad, [this] {
        *prize = Gone;
        SendEvent(Events::r_fubenAwad);
    });
    reply(dungeonEnded, *this, &FubenDataControl::finished);
    reply(newDungeonTargets, *this, &FubenDataControl::targetsCame);
    reply(newGuildWave, [this](const GuildWave& wave) {
        *guildWave = wave;
        if (wave.time > 0) *guildEnds = GlobalConfig::secondsAfter(wave.time);
        if (wave.curr && dungeonOf(MapUtil::here()) == MAP_SHOUWEI) session<FubenJiShiView>().showText(wave.curr);
        SendEvent(Events::setshowweidata);
    });
    reply({guildGuardsChanged, guildGuardLifeChanged}, [](int32_t) {});
    reply(dungeonFailed, [this] {
        *prize = Gone;
        SendEvent(Events::sfubenshibai);
    });
}

bool FubenDataControl::isDaily(int32_t id) { return has(JingYanArr, id); }

int32_t FubenDataControl::timeLeft() {
    int32_t limit = DupVo::limitOf(dungeonOf(MapUtil::here()));
    return limit ? std::max(limit + GlobalConfig::daojishi(session<MapData>().since), 1) : 0;
}

bool FubenDataControl::isCleared() const {
    if (targets.monsters + targets.bosses <= 0) return false;
    return killed.monsters == targets.monsters && killed.bosses == targets.bosses;
}

const DupInfoVo* FubenDataControl::find(int32_t id) const { return findIn(dic_, id); }

int32_t FubenDataControl::entriesLeft(const DupVo& dungeon) const {
    const DupInfoVo* today = find(dungeon.id);
    return today ? dungeon.maxnum + today->clbuy - today->completenum : dungeon.maxnum;
}

int32_t FubenDataControl::entriesForSale(const DupVo& dungeon) const {
    const DupInfoVo* today = find(dungeon.id);
    return today ? dungeon.clbuynum[myself().tequanLvl].i() - today->clbuy : 0;
}

// The server has sent how many enemies are alive, at the beginning of a fight or after a lost connection. In the second
// case `targets` keeps the number from the beginning, and the missing enemies count as killed.
void FubenDataControl::targetsCame(const Message& message) {
    Reader body(message.body);
    auto alive = body.get<DungeonTargets>();
    DungeonTargets lastAlive{targets.monsters - killed.monsters, targets.bosses - killed.bosses};
    bool hasMoreEnemies = alive.monsters > lastAlive.monsters || alive.bosses > lastAlive.bosses;
    bool isNewFight = isEntering_ || hasMoreEnemies;
    isEntering_ = false;
    if (isNewFight) targets = alive;
    killed = {targets.monsters - alive.monsters, targets.bosses - alive.bosses};
    // In the dungeon with the guild's boss the message also has the state of this boss.
    bool hasGuildBoss = dungeonOf(MapUtil::here()) == MAP_HANGHUIBOSS && body.left();
    if (hasGuildBoss) {
        *dupHang = body.get<GuildBoss>();
        *guildEnds = GlobalConfig::secondsAfter(dupHang->time);
        SendEvent(Events::duphang_change);
    }
    SendEvent(Events::fubenAnimalNum, targets.monsters, targets.bosses);
}

void FubenDataControl::recordsCame(const std::vector<DungeonRecord>& records) {
    for (const DungeonRecord& record : records)
        dic_[record.id] = {record.id, record.completenum, record.buynum, record.clbuy, 0, record.isfirst, 0, 0};
    SendEvent(Events::return_cailiaofubens);
}

void FubenDataControl::stateCame(const DungeonState& state) {
    dic_[state.id] = {state.id,     state.completenum, state.buynum,    0,
                      state.ishave, state.isfirst,     state.isJingyan, state.isDaoju};
    SendEvent(Events::FuBenIntoInfo, state.id);
    SendEvent(Events::GeRenFuBenIntoNum);
}

void FubenDataControl::bought(int32_t id, int32_t count) {
    if (auto* today = findIn(dic_, id)) {
        if (isDaily(id)) today->clbuy += count;
        else today->buynum += count;
    }
    SendEvent(Events::FuBenIntoInfo, id);
}

static const ScriptEvent<int32_t> XiuLuoOvers("XiuLuoOvers");
// A dungeon is finished. After a lost connection the server may send this message a second time. So the client doesn't
// count the finished dungeons itself, but asks the server for the records.
void FubenDataControl::finished(int32_t id) {
    con.Send(Events::up_cailiaofubens);
    killed = targets;
    *fubenOver = true;
    bool hasRewardToClaim = !has(ExitFubenArr, id) && !has(teskelmapId, id) && id != MAP_SHOUWEI;
    *prize = hasRewardToClaim ? ToClaim : Gone;
    SendEvent(XiuLuoOvers, id);
    SendEvent(Events::funbenOver, id);
    SendEvent(Events::teskelyijifuben_over, id);
}

static const Controller<FubenDataControl> fubenDataControl;
static const Answer loss(lossOfDungeon, []() -> std::string {
    switch (*session<FubenDataControl>().prize) {
        case FubenDataControl::ToWin: return language(Texts::askToLoseReward);
        case FubenDataControl::ToClaim: return "通关奖励还没有领取，现在离开就没有了。确定离开吗？";
        case FubenDataControl::Gone: break;
    }
    return "";
});
// The daily dungeons are shown as one task: how often the player has finished them today, and how often he could, with
// all entries that he can buy.
struct Runs {
    int32_t x, y;  // the finished and the possible ones
};
static Runs runsToday() {
    Runs runs{};
    for (int32_t id : FubenDataControl::JingYanArr) {
        const DupInfoVo* today = session<FubenDataControl>().find(id);
        const Value& row = table("duplicate")[id];
        if (!today || row.isNull()) continue;
        runs.x += today->completenum;
        runs.y += row.i("times") + row["buy_times"][myself().tequanLvl].i();
    }
    return runs;
}
static const Goal daily(TaskDataManager::Task_FuBen, [] { return Goal::left(runsToday().x, runsToday().y); });
// The seal of the demons as a task. While a reward is waiting, `buynum` is above 0.
static const Goal seal(TaskDataManager::Task_TaFang, []() -> std::optional<GoalState> {
    const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
    if (!today) return {};
    int32_t maxEntries = DupVo(MAP_FENGMO).maxnum;
    if (today->buynum > 0) return GoalState{today->completenum, maxEntries, TaskTrackItemVO::DELIVER};
    return Goal::left(today->completenum, maxEntries);
});

// The records as an object for scripts. Scripts can also add records for dungeons of their own.
static void keep(const DupInfoVo& record) { session<FubenDataControl>().keep(record); }
struct KeptRecords : ScriptMap {
    void set(const std::string&, const ScriptValue& record) override { keep(fromScript<DupInfoVo>(record)); }
    void show(const DupInfoVo& record) { ScriptMap::set(std::to_string(record.id), kept(record, keep)); }
};
static ScriptValue dic() {
    auto records = std::make_shared<KeptRecords>();
    for (const auto& [id, record] : session<FubenDataControl>().dic()) records->show(record);
    return records;
}
static void upDateFengMoState(int32_t waitingRewards) {
    const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
    if (!today) return;
    DupInfoVo changed = *today;
    changed.buynum = waitingRewards;
    keep(changed);
}
// Whether the reward for the seal of the demons is waiting.
static bool hasDefended() {
    const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
    return today && today->buynum > 0;
}
static const OfferAs records[] = {
    {"FubenDataControl.fubenDS", Told{[] { return Script::getDef("FubenDataControl"); }}},
    {"FubenDataControl.dic", Told{dic}},
    {"FubenDataControl.JingYanArr", &FubenDataControl::JingYanArr},
    {"FubenDataControl.AnimalDIC", Told{[] {  // the enemies in the present dungeon
         const DungeonTargets& enemies = session<FubenDataControl>().targets;
         auto dungeons = std::make_shared<ScriptMap>();
         dungeons->set(std::to_string(FubenDataControl::dungeonOf(MapUtil::here())),
                       toScript(Runs{enemies.monsters, enemies.bosses}));
         return ScriptValue(dungeons);
     }}},
    {"FubenDataControl.numMin", Told{[] { return runsToday().x; }}},
    {"FubenDataControl.numMax", Told{[] { return runsToday().y; }}},
    {"FubenDataControl.getDupMinMax",
     [](int32_t id) {
         const DupInfoVo* today = session<FubenDataControl>().find(id);
         return today ? Runs{today->completenum, DupVo(id).maxnum} : Runs{};
     }},
    {"FubenDataControl.isIntoFengMo", Told{[] { return MapUtil::isFengMoMap(MapUtil::here()); }}},
    {"FubenDataControl.fengmoState", Told{[] { return int32_t{hasDefended()}; }}},
    {"FubenDataControl.upDateFengMoState", upDateFengMoState, 0},
    {"FubenDataControl.getFengmoState", [] { return hasDefended() ? int32_t{TaskTrackItemVO::DELIVER} : 0; }},
};

// For scripts: a text that says how many daily dungeons, defences of the seal and tasks the player still has today.
static std::string getCloseStr() {
    constexpr int32_t leftTodayText = 20041;
    auto& control = session<FubenDataControl>();
    auto entriesLeft = [&](int32_t dungeon) { return std::max(control.entriesLeft(DupVo(dungeon)), 0); };
    auto roundsLeft = [](int32_t taskType) {
        const auto& tasks = session<TaskDataManager>().getTaskType(taskType);
        return tasks.empty() ? 0 : std::max(tasks.front().maxNum - tasks.front().num, 0);
    };
    int32_t dailyDungeons = 0;
    for (int32_t id : FubenDataControl::JingYanArr) dailyDungeons += entriesLeft(id);
    int32_t defences = control.find(MAP_FENGMO) ? entriesLeft(MAP_FENGMO) : 0;
    int32_t dailyTasks = roundsLeft(TaskTrackItemVO::T_routine), loopTasks = roundsLeft(TaskTrackItemVO::T_loop);
    return language(leftTodayText, dailyDungeons, defences, dailyTasks, loopTasks);
}
static const Offer<getCloseStr> leftToday("TaskUtil");
static const OfferProperty ownDungeon("fubenId", [](Player&) {
    return MapUtil::isDuplicate() ? FubenDataControl::dungeonOf(MapUtil::here()) : 0;
});
static const OfferProperty isOver(
    "fubenOver", [](Player&) { return *session<FubenDataControl>().fubenOver; },
    [](Player&, bool on) { *session<FubenDataControl>().fubenOver = on; });
static const OfferAs onBlackboard("GlobalVar.dupHang", Told{[] { return *session<FubenDataControl>().dupHang; }});
