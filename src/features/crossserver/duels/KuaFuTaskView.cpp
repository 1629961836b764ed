/*
 * Shows the duellists' tasks under two tabs and sends the claims for their rewards. The page keeps
 * no tasks itself: opening it asks for the progress, DuelControl puts the answer into its own
 * sorted lists and sends return1v1TaskData, and the page then fills its list again. A claim takes
 * the same path, so a row changes only when the new progress has come.
 */
#include "features/crossserver/duels/DuelControl.h"
#include "features/crossserver/duels/events.h"
#include "kuafurongyao_1v1_rongyao_listUI.h"
#include "kuafurongyao_1v1_rongyaoUI.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TabPane.h"

namespace {

// A task for duellists. Its reward can be claimed when it is done.
struct dayTaskItem : kuafurongyao_1v1_rongyao_listUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(rewardSlot, 5, 1, SlotLook{.offx = 10});
    int32_t id = 0;

    dayTaskItem() {
        click(claimButton, [this] { SendEvent(Events::S_lvlAward, id); });
    }
    // Fills the row from a record that a script has put into its list.
    void dataSource(const Value& row) override {
        kuafurongyao_1v1_rongyao_listUI::dataSource(row);
        // The task points to the script's record, so that record must also hold the fields of the
        // table, such as "num" and "desc".
        dataSource(DuelControl::Task{row.i("task_id"), &row, row.i("overnum"), row.i("state")});
    }
    void dataSource(const DuelControl::Task& task) {
        const Value& row = *task.row;
        // With 3 of 5 done the button is disabled and "3/5" is shown; with 5 of 5 the button is
        // enabled and the progress hidden; once claimed, only the image stays.
        bool isClaimed = task.state == 1, isDone = task.isDue();
        id = task.id;
        setAwaditem(award, row["award_item"], row["award_num"]);
        taskLabel.text(row.s("desc"));
        showIf(isClaimed, claimedImage);
        showIf(!isClaimed, claimButton);
        showIf(!task.state && !isDone, progressLabel);
        progressLabel.text(std::to_string(task.overnum) + "/" + row.s("num"));
        claimButton.disabled(!isDone);
    }
};

// The page with the tasks for duellists, those of the day and those of the season.
class KuaFuTaskView : public kuafurongyao_1v1_rongyaoUI {
public:
    KuaFuTaskView() {
        // The order must match DuelControl::tasks, because the tab's index selects the list there.
        tabs_.addBtnArr({&dailyTab, &seasonTab});
        redrawOn(Events::return1v1TaskData, &KuaFuTaskView::refresh);
        followTishi(dailyTab, dailyTab.width() - 40, 5, [] { return session<DuelControl>().taskTishi(0); });
        followTishi(seasonTab, seasonTab.width() - 40, 5, [] { return session<DuelControl>().taskTishi(1); });
    }
    void dataSource(const Value&) override {
        tabs_.setindex(0, true);
        SendEvent(Events::S_1v1Task);
    }

private:
    void refresh() {
        // An index below 0 would become a huge one in tasksOfTab() and reach outside the array.
        if (tabs_.index() >= 0) tasksList.array<dayTaskItem>(tasksOfTab());
    }
    const std::vector<DuelControl::Task>& tasksOfTab() const {
        return session<DuelControl>().tasks[static_cast<size_t>(tabs_.index())];
    }

    TabPane& tabs_ = add<TabPane>(then([this](int) { refresh(); }), false);
};

const Registered<KuaFuTaskView> kuaFuTaskView;

}  // namespace
