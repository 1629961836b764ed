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

constexpr int32_t killCount = 215441, needsPrivilege = 215440, showPrivileges = 21483;

// The page of an NPC with a loop task: when the player has finished the task, the NPC gives him another one. The number
// of rounds in a day is limited.
class Npc_LoopView : public npc_bndcmUI {
public:
    Npc_LoopView() {
        click(acceptButton, &Npc_LoopView::accept);
        click(finishAtOnceButton, &Npc_LoopView::finishAtOnce);
        click(continueButton, &Npc_LoopView::continueTask);
        click(claimButton, &Npc_LoopView::complete);
        click(claimBonusButton, &Npc_LoopView::completeWithBonus);
        redrawOn(Events::updateloopview, &Npc_LoopView::setState);
    }
    void dataSource(const Value& npc) override {
        npc_ = npc.i("npcid");
        const Value& price = row()["bind_gold"];
        int32_t currency = price[0].i();
        priceLabel.text(price[1].s());
        currencyIcon.index(MoneyUtil::MoneyIconIndex(currency));
        for (UILabel* label : {&roundsLeftLabel, &bonusCaption})
            label->fillIn(TaskDataManager::getLoopMaxnumByNpc(npc_));
        setAwaditem(bonus_, row()["award_item"], row()["award_num"]);
        setState();
    }

private:
    const Value& row() const { return table("loop_award")[npc_]; }
    // The player's progress with this NPC. Null until the server has sent it.
    const LoopVo* loop() const { return findIn(session<TaskDataManager>().loopDic, npc_); }
    bool hasRounds() const { return !loop() || loop()->num < loop()->maxNum; }
    static bool hasPrivilege(const char* name) { return session<UserData>().getCurrTeQuan().b(name); }
    // Whether the player can pay to finish the task without a fight.
    bool canFinishAtOnce() const {
        return hasPrivilege("birnal_wancheng") || reachLvl(row().i("wancheng_level"), Silently);
    }

    // Shows the present task with the buttons for its state.
    void setState() {
        if (!loop()) return;
        Task task{.tID = loop()->taskid, .tState = loop()->state};
        roundsLeftLabel.fillIn(loop()->maxNum - loop()->num);
        showIf(task.tState <= Task::ACCEPT, acceptBox);
        showIf(task.tState == Task::ACCEPTED, continueButton);
        showIf(task.tState == Task::DELIVER, claimBox);
        showIf(canFinishAtOnce(), priceLabel, currencyIcon);
        showIf(!canFinishAtOnce(), levelHint);
        levelHint.fillIn(row().s("wancheng_level"));
        showGoal(task);
        // On some days after the server's opening the rewards are larger.
        const Value& counts = task.goods()["award_num"];
        setAwaditem(rewards_, task.goods()["award_item"],
                    MoreUtil::getAwardNums(counts, task.row()["double"], task.row()["kaifuday"]));
    }
    // Shows what the player must do and in which scene. The target of a kill is a monster, or a scene if the kills
    // of all its monsters count.
    void showGoal(const Task& task) {
        const Value& kill = task.row()["execute"]["kill"][0];
        const Value& scene = table("scene")[kill.i("monster")];
        const Value& target = scene.isNull() ? table("robot")[kill.i("monster")] : scene;
        if (kill.isNull()) goalLabel.text(task.taskname());
        else goalLabel.text(language(killCount, target.s("name"), kill.i("amount")));
        auto route = getAutoVobyTaskStr(task.row()["track"].s("comp"));
        placeLabel.text(route ? table("scene")[route->sceneId].s("name") : "");
    }

    void accept() {
        if (!hasRounds()) return alertLanguage(Texts::noMoreToday);
        if (loop()) SendEvent(Events::s_accpet, loop()->taskid);
    }
    void complete() {
        if (loop()) SendEvent(Events::s_task_complete, loop()->taskid, 0);
    }
    // If the player has the privilege, this hands in the task and claims the bonus. If not, a text tells him about the
    // privilege.
    void completeWithBonus() {
        if (!hasPrivilege("birnal_double"))
            return MyAlert(needsPrivilege, [] { UIopenManager::Open({"quanli"}); }, {.ok = language(showPrivileges)});
        complete();
        SendEvent(Events::lingquloop, npc_);
    }
    void finishAtOnce() {
        if (!hasRounds()) return alertLanguage(Texts::noMoreToday);
        if (!canFinishAtOnce()) return UIopenManager::Open({"quanli"});
        MessageAlert({finishing, npc_});
    }
    // The question before the player pays to finish the task at once. If he agrees, the event S_get_Loop pays and
    // finishes it.
    static Asking finishing(int32_t npc) {
        const Value& price = table("loop_award")[npc]["bind_gold"];
        Deal deal{.costs = {price}, .isEveryday = true};
        return deal.asking(language(Texts::finishAtOnce), {Events::S_get_Loop, npc});
    }
    // Leads the player to the goal of the task that he has accepted.
    void continueTask() {
        const Task* task = loop() ? session<TaskDataManager>().getTaskByID(loop()->taskid) : nullptr;
        auto route = task ? task->autoRoute() : std::nullopt;
        if (route) MobileTaskItem::cheakAuto(*route);
        UIopenManager::closeDialog("renwu");
    }

    int32_t npc_ = 0;
    BaseBoxpanel &rewards_ = addOver<BaseBoxpanel>(rewardsBox, 3, 1, SlotLook{.offx = 8}),
                 &bonus_ = addOver<BaseBoxpanel>(bonusBox, 3, 1, SlotLook{.offx = 8});
};

// NPCs of these types give loop tasks.
const NpcPage<Npc_LoopView> givers(150, 200);

}  // namespace
