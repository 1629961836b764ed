// For scripts: the members of KuaFuDataControl and SaiJiControl that are kept by other classes here. These are the data
// of duels and of dungeons for teams, and the phases of a battle.
#include "combat/attackRules.h"
#include "combat/FightConfig.h"
#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/season/SaiJiControl.h"
#include "features/dungeons/team/TeamFuBenControl.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "world/map/MapUtil.h"

namespace {

KuaFuDataControl& control() { return session<KuaFuDataControl>(); }
DuelControl& duels() { return session<DuelControl>(); }
TeamFuBenControl& teams() { return session<TeamFuBenControl>(); }

Value stateOf(const BattlegroundState& state) {
    Value divisions = Value::list();
    for (int32_t count : state.numArr) divisions.push(count);
    return Value::object({{"state", state.state},
                          {"awardnum", state.awardnum},
                          {"jifen", state.jifen},
                          {"state2", state.state2},
                          {"state3", state.state3},
                          {"numArr", divisions}});
}
// The state of the duels. When a script sets its field `pkstate`, a duel begins or ends.
struct DuelRecord : ScriptMap {
    void set(const std::string& name, const ScriptValue& value) override {
        ScriptMap::set(name, value);
        if (name != "pkstate") return;
        if (value.truthy()) session<FightConfig>().beginDuel();
        else BattlePhases::here().pkstate = false;
    }
};
// The state of a battleground as a record for scripts.
ScriptValue battleOf(const KuaFuDataControl::Battle& battle) {
    bool isDuel = battle.id == Map_1v1;
    auto record = isDuel ? std::shared_ptr<ScriptMap>(std::make_shared<DuelRecord>()) : std::make_shared<ScriptMap>();
    ScriptValue state = fromValue(stateOf(battle));
    for (const std::string& name : state.object()->keys()) record->set(name, state.get(name));
    record->set("reday_time", battle.toBegin());
    record->set("start_time", battle.toEnd() - battle.toBegin());
    // DuelRecord::set() would begin a duel.
    if (isDuel) record->ScriptMap::set("pkstate", BattlePhases::here().pkstate);
    return ScriptValue(std::move(record));
}
ScriptValue kuafuDic() {
    auto battlegrounds = std::make_shared<ScriptMap>();
    for (const auto& [id, battle] : control().kuafuDic) battlegrounds->set(std::to_string(id), battleOf(battle));
    for (int32_t id : teams().FubenList())
        battlegrounds->set(std::to_string(id), fromValue(stateOf(teams().stateOf(id))));
    return ScriptValue(std::move(battlegrounds));
}

// Returns the scores of the present fight as a record for scripts. It has a list of players, and the player's own
// points ("jifen") and place ("index"). In a dungeon for teams the list comes from TeamFuBenControl.
ScriptValue sangShiData() {
    ScriptValue scores = toScript(*control().sangShiData);
    if (MapUtil::isTuanDuiFu()) {
        scores.object()->set("list", toScript(teams().scores->list));
        scores.object()->set("teamId", toScript(teams().scores->teamId));
    }
    ScriptDetails::each(scores.get("list"), [&](ScriptObject& player, int row) {
        int place = row + 1;
        player.set("index", place);
        player.set("num", row);
        bool isMyself = player.get("id").number() == static_cast<double>(myself().id);
        if (!isMyself) return;
        scores.object()->set("jifen", player.get("jifen"));
        scores.object()->set("index", place);
    });
    return scores;
}

// The player's tasks for duels: their rows in the table, with his progress. List 0 has the tasks of the day, list 1
// those of the season.
template <size_t list> std::vector<Value> duelTasks() {
    std::vector<Value> rows;
    for (const DuelControl::Task& task : duels().tasks[list]) {
        Value& row = rows.emplace_back(*task.row);
        row.set("overnum", task.overnum);
        row.set("state", task.state);
    }
    return rows;
}

const Offer<&KuaFuDataControl::s_State, &KuaFuDataControl::s_SangshiList, &KuaFuDataControl::getAwardNum,
            &KuaFuDataControl::getNpcState, &KuaFuDataControl::openBaoXiang, &KuaFuDataControl::intoBattID>
    ofBattles;
const OfferProperty nextBattle("continueMateBattID", &KuaFuDataControl::continueMateBattID);
const OfferAs battlesAndDuels[] = {
    {"KuaFuDataControl.kuafuDic", Told{kuafuDic}},
    {"KuaFuDataControl._Matestage", Told{[] { return control().mateStage; }}},
    {"KuaFuDataControl.continueMateBattID", &KuaFuDataControl::continueMateBattID},
    {"KuaFuDataControl.continueMateBattID=", [](int32_t id) { control().continueMateBattID = id; }},
    {"KuaFuDataControl.sangShiData", Told{sangShiData}},
    // Scripts set this to clear the scores when a fight begins. The value that they set isn't used.
    {"KuaFuDataControl.sangShiData=", [](ScriptValue) { *control().sangShiData = {}; }},
    {"KuaFuDataControl.clearData", [] { *control().sangShiData = {}; }},
    {"KuaFuDataControl.winState", Told{[] { return *control().winState; }}},
    {"KuaFuDataControl.s_zhanLing", [](int32_t npc) { control().s_zhanLing(npc); }, 0},
    {"KuaFuDataControl.baoxiangData", Told{[] {
         ScriptValue chest = toScript(control().baoxiangData);
         chest.object()->set("num", toScript(control().baoxiangData.arr.size()));
         return chest;
     }}},

    {"KuaFuDataControl.isTuanDuiFu", &MapUtil::isTuanDuiFu},
    {"KuaFuDataControl.teamFubenSate", Told{[] { return int{teams().isWaiting()}; }}},
    {"KuaFuDataControl.ExitTuanDuiFuBen", [](int32_t id) { teams().ExitTuanDuiFuBen(id); }},
    {"KuaFuDataControl.sendFubenPaiMing", [](int32_t id) { teams().sendFubenPaiMing(id); }},
    {"KuaFuDataControl.sendFuBenNpc", [] { teams().sendFuBenNpc(); }},
    {"KuaFuDataControl.teamFubenId", Told{[] { return teams().scores->teamId; }}},
    {"KuaFuDataControl.fubenJihuo", Told{[] { return BattlePhases::here().fubenJihuo; }}},

    {"KuaFuDataControl.money", Told{[] { return duels().money; }}},
    {"KuaFuDataControl.getJifen", &DuelControl::getJifen},
    {"KuaFuDataControl.getMaxJIFEN", [] { return duels().getMaxJIFEN(); }},
    {"KuaFuDataControl.jifenArr", Told{&DuelControl::jifenArr}},
    {"KuaFuDataControl.getIndexByJifen", &DuelControl::getIndexByJifen},
    {"KuaFuDataControl.getDwStrByjifen", &DuelControl::getDwStrByjifen},
    {"KuaFuDataControl.getStrByIndex", &DuelControl::getStrByIndex},
    {"KuaFuDataControl.dayArr", Told{duelTasks<0>}},
    {"KuaFuDataControl.saiJiArr", Told{duelTasks<1>}},
    {"KuaFuDataControl.taskTishi", Told{[] {
         return std::vector{duels().taskTishi(0), duels().taskTishi(1)};
     }}},

    {"SaiJiControl.getDataObj", [] { return battleOf(SaiJiControl::getDataObj()); }},
};

}  // namespace
