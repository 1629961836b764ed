// Functions with which scripts read and change the player's tasks.
#include "features/dungeons/defence/FengMoControl.h"
#include "gamedata/events.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "script/Script.h"

namespace {

using Store = TaskDataManager;

TaskDataManager& store() { return session<Store>(); }

const Offer<&Store::updateTask, &Store::setTaskdata, &Store::upDateTaskArr, &Store::returnRichang, &Store::addLoopVo,
            Store::Task_tishi, Store::Task_zhuanzhi, Store::birnalid, Store::Task_lunHui, Store::Task_CangBaotu,
            Store::Task_FuBen, Store::Task_TaFang, Store::Task_MeiRi, Store::guangHuiId, Store::Task_xuans,
            Store::Task_Boss, Store::Vip_Task, Store::Task_skill>
    changes;
// These two functions belong to FengMoControl, but are offered under the name of the task store.
const Offer<&FengMoControl::isShowFengmoExp, &FengMoControl::getAwardNum> defence("TaskDataManager");

// Does nothing when there is no task or the task has no route, so callers can pass on the result
// of a lookup unchecked.
void goFor(const TaskTrackItemVO* task) {
    if (auto route = task ? task->autoRoute() : std::nullopt) SendEvent(Events::player_automove, *route);
}
// The progress with loop tasks, by the ids of their NPCs.
ScriptValue loopDic() {
    // Each call builds a new map, so entries that a script adds or removes don't reach the store.
    // The keys are the ids as decimal text: 451 becomes "451".
    auto loops = std::make_shared<ScriptMap>();
    for (const auto& [npc, loop] : store().loopDic) loops->set(std::to_string(npc), toScript(loop));
    return ScriptValue(std::move(loops));
}
ScriptValue richangVo() {
    const auto& daily = store().richangVo;
    // Without a daily task scripts get null instead of a record.
    if (!daily) return nullptr;
    ScriptValue record = toScript(*daily);
    // `havenum` is the result of a method, so it is added to the record by hand.
    record.object()->set("havenum", daily->havenum());
    return record;
}
const OfferAs more[] = {
    {"TaskDataManager.loopDic", Told{loopDic}},
    {"TaskDataManager.richangVo", Told{richangVo}},
    {"TaskDataManager.returnrcVo", [](RichangVo daily, std::optional<bool>) { store().returnrcVo(daily); }},
    {"TaskDataManager.setLoopState",
     [](int32_t task, int32_t state) -> std::optional<LoopVo> {
         // The map is keyed by NPC, so the task has to be searched for among the values. The
         // reference makes the new state stay in the store, and the result already contains it.
         // Without a match nothing changes and the result is empty.
         for (auto& [npc, loop] : store().loopDic)
             if (loop.taskid == task) {
                 loop.state = state;
                 return loop;
             }
         return {};
     }},
    // Returns whether the main task asks the player to wear pieces of equipment.
    {"TaskDataManager.updateTaskOther",
     [](std::string) {
         // Read before the update, so the answer describes the pieces as they stood when the
         // script called.
         bool asksForPieces = store().wornPieces().has_value();
         store().updateTaskOther();
         return asksForPieces;
     }},
    // How many escorts the player can do in a day: alone if `kind` is 1, otherwise for his guild.
    {"TaskDataManager.getchargeDartMaxNum",
     [](int32_t kind) {
         constexpr int32_t usual = 3;
         const Value &rules = table("escort"), &rulesOfKind = rules[kind == 1 ? "single" : "league"];
         // If the table has no part for this kind, `time` is taken from the table itself. A result
         // of 0 counts as not set and gives 3.
         int32_t most = (rulesOfKind.isNull() ? rules : rulesOfKind).i("time");
         return most ? most : usual;
     }},
    {"TaskDataManager.exeTruckTask", [](TaskTrackItemVO task) { goFor(&task); }},
    {"TaskDataManager.exeTruckTaskAuto", [] { goFor(store().getTruckTask()); }},
    {"TaskDataManager.exeRoutineTaskAuto", [] { goFor(store().getRichangVo()); }},
    {"TaskConfig.getTaskFileName",
     [](int32_t id) -> ScriptValue {
         // The type follows from the id alone, so a temporary task with nothing but `tID` is
         // enough to ask for it. A type without an entry in TASK_FILE_NAME gives an empty string
         // instead of undefined.
         auto type = std::to_string(TaskTrackItemVO{.tID = id}.typeindex());
         ScriptValue file = Script::getDef("TaskConfig").get("TASK_FILE_NAME").get(type);
         return file.isUndefined() ? "" : file;
     }},
};
const OfferRecord<LoopVo> loopRecord;
const OfferRecord<RichangVo> dailyRecord;

}  // namespace
