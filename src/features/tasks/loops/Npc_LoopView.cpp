#include "base/maps.h"
#include "features/tasks/tracker/events.h"
#include "features/tasks/tracker/MobileTaskItem.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "npc_bndcmUI.h"
#include "screens/Deal.h"
#include "screens/events.h"
#include "screens/panels/NpcPage.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"

namespace {

using Task = TaskTrackItemVO;

constexpr int32_t askedFor = 215441, forPrivileged = 215440, goThere = 21483;

// Some NPCs have a task again as soon as the last one is done, so many times a day.
class Npc_LoopView : public npc_bndcmUI {
public:
    Npc_LoopView() {
        click(but_queding, &Npc_LoopView::accept);
        click(btn_yijian, &Npc_LoopView::yijian);
        click(but_jixu, &Npc_LoopView::jixuTask);
        click(but_pt, &Npc_LoopView::s_complete);
        click(but_san, &Npc_LoopView::lingqu);
        redrawOn(Events::updateloopview, &Npc_LoopView::setState);
    }
    void dataSource(const Value& npc) override {
        npc_ = npc.i("npcid");
        lab_yb.text(row()["bind_gold"][1].s());
        clip_qianbi.index(MoneyUtil::MoneyIconIndex(row()["bind_gold"][0].i()));
        for (UILabel* label : {&lab_cs, &lab_jl}) label->fillIn(TaskDataManager::getLoopMaxnumByNpc(npc_));
        setAwaditem(extra_, row()["award_item"], row()["award_num"]);
        setState();
    }

private:
    const Value& row() const { return table("loop_award")[npc_]; }
    const LoopVo* loop() const { return findIn(session<TaskDataManager>().loopDic, npc_); }
    bool hasRounds() const { return !loop() || loop()->num < loop()->maxNum; }
    static bool hasPrivilege(const char* name) { return session<UserData>().getCurrTeQuan().b(name); }
    bool mayFinish() const { return hasPrivilege("birnal_wancheng") || reachLvl(row().i("wancheng_level"), Silently); }

    void setState() {
        if (!loop()) return;
        Task task{.tID = loop()->taskid, .tState = loop()->state};
        lab_cs.fillIn(loop()->maxNum - loop()->num);
        showIf(task.tState <= Task::ACCEPT, box_accept);
        showIf(task.tState == Task::ACCEPTED, but_jixu);
        showIf(task.tState == Task::DELIVER, box_claim);
        showIf(mayFinish(), lab_yb, clip_qianbi);
        showIf(!mayFinish(), gztq);
        gztq.fillIn(row().s("wancheng_level"));
        showGoal(task);
        setAwaditem(award_, task.goods()["award_item"],
                    MoreUtil::getAwardNums(task.goods()["award_num"], task.row()["double"], task.row()["kaifuday"]));
    }
    void showGoal(const Task& task) {
        const Value& kill = task.row()["execute"]["kill"][0];
        const Value& scene = table("scene")[kill.i("monster")];
        const Value& named = scene.isNull() ? table("robot")[kill.i("monster")] : scene;
        lab_renwu.text(kill.isNull() ? task.taskname() : language(askedFor, named.s("name"), kill.i("amount")));
        auto route = getAutoVobyTaskStr(task.row()["track"].s("comp"));
        lab_didian.text(route ? table("scene")[route->sceneId].s("name") : "");
    }

    void accept() {
        if (!hasRounds()) return alertLanguage(Texts::noMoreToday);
        if (loop()) SendEvent(Events::s_accpet, loop()->taskid);
    }
    void s_complete() {
        if (loop()) SendEvent(Events::s_task_complete, loop()->taskid, 0);
    }
    void lingqu() {
        if (!hasPrivilege("birnal_double"))
            return MyAlert(forPrivileged, [] { UIopenManager::Open({"quanli"}); }, {.ok = language(goThere)});
        s_complete();
        SendEvent(Events::lingquloop, npc_);
    }
    void yijian() {
        if (!hasRounds()) return alertLanguage(Texts::noMoreToday);
        if (!mayFinish()) return UIopenManager::Open({"quanli"});
        MessageAlert({finishing, npc_});
    }
    static Asking finishing(int32_t npc) {
        const Value& price = table("loop_award")[npc]["bind_gold"];
        return Deal{.costs = {price}, .isEveryday = true}.asking(language(Texts::finishAtOnce),
                                                                 {Events::S_get_Loop, npc});
    }
    void jixuTask() {
        const Task* task = loop() ? session<TaskDataManager>().getTaskByID(loop()->taskid) : nullptr;
        if (auto route = task ? task->autoRoute() : std::nullopt) MobileTaskItem::cheakAuto(*route);
        UIopenManager::closeDialog("renwu");
    }

    int32_t npc_ = 0;
    BaseBoxpanel &award_ = addOver<BaseBoxpanel>(var_item0, 3, 1, SlotLook{.offx = 8}),
                 &extra_ = addOver<BaseBoxpanel>(var_item1, 3, 1, SlotLook{.offx = 8});
};

const NpcPage<Npc_LoopView> givers(150, 200);

}  // namespace
