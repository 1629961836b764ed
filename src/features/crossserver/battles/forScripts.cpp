// What scripts find behind KuaFuDataControl and SaiJiControl, as far as others keep it here: duels, dungeons for teams,
// and how a battle goes.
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
// Beside a duel a panel of a package may say when it begins.
struct DuelRecord : ScriptMap {
    void set(const std::string& name, const ScriptValue& value) override {
        ScriptMap::set(name, value);
        if (name != "pkstate") return;
        if (value.truthy()) session<FightConfig>().beginDuel();
        else BattlePhases::here().pkstate = false;
    }
};
ScriptValue battleOf(const KuaFuDataControl::Battle& battle) {
    ScriptValue state = fromValue(stateOf(battle));
    auto record = battle.id == Map_1v1 ? std::shared_ptr<ScriptMap>(std::make_shared<DuelRecord>())
                                       : std::make_shared<ScriptMap>();
    for (const std::string& name : state.object()->keys()) record->set(name, state.get(name));
    record->set("reday_time", battle.toBegin());
    record->set("start_time", battle.toEnd() - battle.toBegin());
    if (battle.id == Map_1v1) record->ScriptMap::set("pkstate", BattlePhases::here().pkstate);
    return ScriptValue(std::move(record));
}
ScriptValue kuafuDic() {
    auto all = std::make_shared<ScriptMap>();
    for (const auto& [id, battle] : control().kuafuDic) all->set(std::to_string(id), battleOf(battle));
    for (int32_t id : teams().FubenList()) all->set(std::to_string(id), fromValue(stateOf(teams().stateOf(id))));
    return ScriptValue(std::move(all));
}

// Who fights here, and the player's own place among them.
ScriptValue sangShiData() {
    ScriptValue board = toScript(*control().sangShiData);
    if (MapUtil::isTuanDuiFu()) {
        board.object()->set("list", toScript(teams().scores->list));
        board.object()->set("teamId", toScript(teams().scores->teamId));
    }
    ScriptDetails::each(board.get("list"), [&](ScriptObject& row, int place) {
        row.set("index", place + 1);
        row.set("num", place);
        if (row.get("id").number() != static_cast<double>(myself().id)) return;
        board.object()->set("jifen", row.get("jifen"));
        board.object()->set("index", place + 1);
    });
    return board;
}

// Rows of the table, with how far he is.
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
    {"KuaFuDataControl.sangShiData=", [](ScriptValue) { *control().sangShiData = {}; }},  // they begin one with zeros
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
