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

    // The server tells once who is there.
    addEvent(Events::fubenAnimalNumChange, [this](bool isBoss) {
        int32_t &count = isBoss ? killed.bosses : killed.monsters, all = isBoss ? targets.bosses : targets.monsters;
        count = std::min(count + 1, all);
    });

    reply(enterDungeon, [this] {
        if (isEntering_) targets = killed = {};
        DialogManager::current().closeAll();  // whoever may not go in still has the list before him
    });
    reply(Events::s_exitfuben, [this] {
        avatar().stand();
        UIopenManager::closeDialog("xiuluochest");
        con.Send(Events::up_cailiaofubens);  // a reward may wait elsewhere now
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
    return targets.monsters + targets.bosses > 0 && killed.monsters == targets.monsters &&
           killed.bosses == targets.bosses;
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

void FubenDataControl::targetsCame(const Message& message) {
    Reader body(message.body);
    auto told = body.get<DungeonTargets>();
    DungeonTargets left{targets.monsters - killed.monsters, targets.bosses - killed.bosses};
    bool goesOn = told.monsters <= left.monsters && told.bosses <= left.bosses;  // he has come back into it
    if (std::exchange(isEntering_, false) || !goesOn) targets = told;
    killed = {targets.monsters - told.monsters, targets.bosses - told.bosses};
    if (dungeonOf(MapUtil::here()) == MAP_HANGHUIBOSS && body.left()) {  // of the next dungeon there is no more
        *dupHang = body.get<GuildBoss>();
        *guildEnds = GlobalConfig::secondsAfter(dupHang->time);
        SendEvent(Events::duphang_change);
    }
    SendEvent(Events::fubenAnimalNum, targets.monsters, targets.bosses);
}

void FubenDataControl::recordsCame(const std::vector<DungeonRecord>& all) {
    for (const DungeonRecord& record : all)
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
    if (auto* today = findIn(dic_, id)) (isDaily(id) ? today->clbuy : today->buynum) += count;
    SendEvent(Events::FuBenIntoInfo, id);
}

static const ScriptEvent<int32_t> XiuLuoOvers("XiuLuoOvers");
void FubenDataControl::finished(int32_t id) {
    con.Send(Events::up_cailiaofubens);  // whoever comes back hears of it once more, and it may be counted already
    killed = targets;
    *fubenOver = true;
    bool isPaid = has(ExitFubenArr, id) || has(teskelmapId, id) || id == MAP_SHOUWEI;  // nobody has to ask for it
    *prize = isPaid ? Gone : ToClaim;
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
// What is left of them today stands among the player's tasks, with all that he could buy.
struct Runs {
    int32_t x, y;  // so many, and how many there can be
};
static Runs runsToday() {
    Runs all{};
    for (int32_t id : FubenDataControl::JingYanArr) {
        const DupInfoVo* today = session<FubenDataControl>().find(id);
        const Value& row = table("duplicate")[id];
        if (!today || row.isNull()) continue;
        all.x += today->completenum;
        all.y += row.i("times") + row["buy_times"][myself().tequanLvl].i();
    }
    return all;
}
static const Goal daily(TaskDataManager::Task_FuBen, [] { return Goal::left(runsToday().x, runsToday().y); });
static const Goal seal(TaskDataManager::Task_TaFang, []() -> std::optional<GoalState> {
    const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
    if (!today) return {};
    int32_t most = DupVo(MAP_FENGMO).maxnum;
    if (today->buynum > 0) return GoalState{today->completenum, most, TaskTrackItemVO::DELIVER};
    return Goal::left(today->completenum, most);
});

// The records that scripts know. Dungeons of their own may stand there as well.
static void keep(const DupInfoVo& record) { session<FubenDataControl>().keep(record); }
struct KeptRecords : ScriptMap {
    void set(const std::string&, const ScriptValue& record) override { keep(fromScript<DupInfoVo>(record)); }
    void show(const DupInfoVo& record) { ScriptMap::set(std::to_string(record.id), kept(record, keep)); }
};
static ScriptValue dic() {
    auto all = std::make_shared<KeptRecords>();
    for (const auto& [id, record] : session<FubenDataControl>().dic()) all->show(record);
    return all;
}
static void upDateFengMoState(int32_t waits) {
    const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
    if (!today) return;
    DupInfoVo changed = *today;
    changed.buynum = waits;
    keep(changed);
}
static bool hasDefended() {
    const DupInfoVo* today = session<FubenDataControl>().find(MAP_FENGMO);
    return today && today->buynum > 0;
}
static const OfferAs records[] = {
    {"FubenDataControl.fubenDS", Told{[] { return Script::getDef("FubenDataControl"); }}},
    {"FubenDataControl.dic", Told{dic}},
    {"FubenDataControl.JingYanArr", &FubenDataControl::JingYanArr},
    {"FubenDataControl.AnimalDIC", Told{[] {  // of the one that he is in
         const DungeonTargets& all = session<FubenDataControl>().targets;
         auto dungeons = std::make_shared<ScriptMap>();
         dungeons->set(std::to_string(FubenDataControl::dungeonOf(MapUtil::here())),
                       toScript(Runs{all.monsters, all.bosses}));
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

// For scripts.
// What is left to do today, in a text.
static std::string getCloseStr() {
    constexpr int32_t leftToday = 20041;
    auto& control = session<FubenDataControl>();
    auto& tasks = session<TaskDataManager>();
    int32_t dungeons = 0;
    for (int32_t id : FubenDataControl::JingYanArr) dungeons += std::max(control.entriesLeft(DupVo(id)), 0);
    auto rounds = [&](int32_t type) {
        const auto& all = tasks.getTaskType(type);
        return all.empty() ? 0 : std::max(all.front().maxNum - all.front().num, 0);
    };
    int32_t demons = control.find(MAP_FENGMO) ? std::max(control.entriesLeft(DupVo(MAP_FENGMO)), 0) : 0;
    return language(leftToday, dungeons, demons, rounds(TaskTrackItemVO::T_routine), rounds(TaskTrackItemVO::T_loop));
}
static const Offer<getCloseStr> leftToday("TaskUtil");
static const OfferProperty ownDungeon("fubenId", [](Player&) {
    return MapUtil::isDuplicate() ? FubenDataControl::dungeonOf(MapUtil::here()) : 0;
});
static const OfferProperty isOver(
    "fubenOver", [](Player&) { return *session<FubenDataControl>().fubenOver; },
    [](Player&, bool on) { *session<FubenDataControl>().fubenOver = on; });
static const OfferAs onBlackboard("GlobalVar.dupHang", Told{[] { return *session<FubenDataControl>().dupHang; }});
