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

// Work that the city's guards have every day. The buttons are called by who gives it.
class LongChengHuWei : public longchenghuweiUI {
public:
    LongChengHuWei() {
        const UIBase3D* places[] = {&item1, &item2, &item3};
        for (size_t i = 0; i < offers_.size(); ++i) {
            offers_[i].npc = Value(offers_[i].button.name).i();
            offers_[i].award.setPosition(places[i]->x(), places[i]->y());
            click(offers_[i].button, [this, i] { tapped(i); });
            offers_[i].label.nativeText.onLink(then([this](const std::string& link) {
                close();
                TaskUtil::exeStr(link);
            }));
        }
        showIf(false, item1, item2, item3);
        redrawOn(Events::updateloopview, &LongChengHuWei::updateTask);
    }
    void opened() override { updateTask(); }

private:
    struct Offer {
        UIButton& button;
        UILabel& label;
        BaseBoxpanel& award;
        int32_t npc = 0;
    };
    BaseBoxpanel& addAward() { return add<BaseBoxpanel>(3, 1, SlotLook{.offx = 10}); }
    static const LoopVo* loopOf(const Offer& offer) { return findIn(session<TaskDataManager>().loopDic, offer.npc); }

    void updateTask() {
        for (const Offer& offer : offers_) {
            const LoopVo* loop = loopOf(offer);
            if (loop) upDateByNpc(offer, *loop);
            else offer.button.disabled(true);
        }
    }
    static void upDateByNpc(const Offer& offer, const LoopVo& loop) {
        const Task* live = session<TaskDataManager>().getLoopItemVo(offer.npc);
        Task task = live ? *live : Task{.tID = loop.taskid, .tState = loop.state};
        offer.label.text(TaskUtil::genTrackHtml(task.trackText(), task.value, task.totalValue()));
        setAwaditem(offer.award, task.goods()["award_item"], task.goods()["award_num"]);
        setButLab(offer.button, loop.state);
        ObjFilterUtil::showEffect(offer.button, loop.state == Task::DELIVER);
        offer.button.disabled(loop.state <= Task::ACCEPT && loop.num >= loop.maxNum);
    }
    static void setButLab(UIButton& button, int32_t state) {
        if (state <= Task::ACCEPT) button.label("接受任务");
        if (state == Task::ACCEPTED) button.label("继续任务");
        if (state == Task::DELIVER) button.label("领取奖励");
    }

    void tapped(size_t index) {
        constexpr size_t treasure = 1;
        const LoopVo* loop = loopOf(offers_[index]);
        if (!loop) return;
        if (loop->state >= Task::DELIVER) return SendEvent(Events::s_task_complete, loop->taskid, 0);
        if (loop->state == Task::ACCEPTED) {
            close();
            if (index == treasure && ItemUses::useTreasureMap()) return;
            const Task* task = session<TaskDataManager>().getLoopItemVo(loop->npcid);
            if (auto route = task ? task->autoRoute() : std::nullopt) SendEvent(Events::player_automove, *route);
            return;
        }
        if (loop->num >= loop->maxNum) return AlertCode(Texts::noMoreToday);
        SendEvent(Events::s_accpet, loop->taskid);
    }

    std::array<Offer, 3> offers_{
        {{btn_chonghzi1, lab_1, addAward()}, {btn_chongzhi2, lab_2, addAward()}, {btn_chongzhi3, lab_3, addAward()}}};
};

const Registered<LongChengHuWei> longChengHuWei("lchuwei");

}  // namespace
