#include "base/maps.h"
#include "engine/text/TextField.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/events.h"
#include "gamedata/ItemUses.h"
#include "longchenghuweiUI.h"
#include "screens/events.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/ObjFilterUtil.h"

namespace {

using Task = TaskTrackItemVO;

// The window with the three daily tasks of the city's guards (龙城护卫). In the layout the name of each button is the
// id of the NPC that gives the task.
class LongChengHuWei : public longchenghuweiUI {
public:
    LongChengHuWei() {
        // Each task has a text with links, its reward, and a button for its next step.
        for (size_t i = 0; i < offers_.size(); ++i) {
            offers_[i].npc = Value(offers_[i].button.name).i();  // the name is the NPC's id
            offers_[i].reward.setPosition(rewardImage[i]->x(), rewardImage[i]->y());
            click(offers_[i].button, [this, i] { advance(i); });
            offers_[i].label.nativeText.onLink(then([this](const std::string& link) {
                close();
                TaskUtil::exeStr(link);
            }));
        }
        showIf(false, rewardImage1, rewardImage2, rewardImage3);
        redrawOn(Events::updateloopview, &LongChengHuWei::updateTask);
    }
    void opened() override { updateTask(); }

private:
    struct Offer {
        UIButton& button;
        UILabel& label;
        BaseBoxpanel& reward;
        int32_t npc = 0;  // that gives the task
    };
    BaseBoxpanel& addReward() { return add<BaseBoxpanel>(3, 1, SlotLook{.offx = 10}); }
    // The state of the task. Null when the server hasn't sent it, or there is none today.
    static const LoopVo* loopOf(const Offer& offer) { return findIn(session<TaskDataManager>().loopDic, offer.npc); }

    void updateTask() {
        for (const Offer& offer : offers_) {
            const LoopVo* loop = loopOf(offer);
            if (loop) showTask(offer, *loop);
            else offer.button.disabled(true);
        }
    }
    static void showTask(const Offer& offer, const LoopVo& loop) {
        const Task* accepted = session<TaskDataManager>().getLoopItemVo(offer.npc);
        Task task = accepted ? *accepted : Task{.tID = loop.taskid, .tState = loop.state};
        offer.label.text(TaskUtil::genTrackHtml(task.trackText(), task.value, task.totalValue()));
        setAwaditem(offer.reward, task.goods()["award_item"], task.goods()["award_num"]);
        setButLab(offer.button, loop.state);
        ObjFilterUtil::showEffect(offer.button, loop.state == Task::DELIVER);
        bool isDoneForToday = loop.state <= Task::ACCEPT && loop.num >= loop.maxNum;
        offer.button.disabled(isDoneForToday);
    }
    static void setButLab(UIButton& button, int32_t state) {
        if (state <= Task::ACCEPT) button.label("接受任务");
        if (state == Task::ACCEPTED) button.label("继续任务");
        if (state == Task::DELIVER) button.label("领取奖励");
    }

    // Does the next step of a task: accepts it, leads the player to its goal, or claims its reward.
    void advance(size_t index) {
        const LoopVo* loop = loopOf(offers_[index]);
        if (!loop) return;
        if (loop->state >= Task::DELIVER) return SendEvent(Events::s_task_complete, loop->taskid, 0);
        if (loop->state == Task::ACCEPTED) return continueTask(index, *loop);
        if (loop->num >= loop->maxNum) return AlertCode(Texts::noMoreToday);
        SendEvent(Events::s_accpet, loop->taskid);
    }
    void continueTask(size_t index, const LoopVo& loop) {
        constexpr size_t treasureHunt = 1;  // the second task needs treasure maps
        close();
        if (index == treasureHunt && ItemUses::useTreasureMap()) return;
        const Task* task = session<TaskDataManager>().getLoopItemVo(loop.npcid);
        auto route = task ? task->autoRoute() : std::nullopt;
        if (route) SendEvent(Events::player_automove, *route);
    }

    std::array<Offer, 3> offers_{{{taskButton1, taskLabel1, addReward()},
                                  {taskButton2, taskLabel2, addReward()},
                                  {taskButton3, taskLabel3, addReward()}}};
};

const Registered<LongChengHuWei> longChengHuWei("lchuwei");

}  // namespace
