#include "base/lists.h"
#include "features/guidepanels/host/events.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/OwnDart.h"
#include "features/tasks/tracker/events.h"
#include "features/tasks/tracker/TasktrckList.h"
#include "gamedata/events.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "renwuyindao_zdUI.h"
#include "renwuyindao_zuduiUI.h"
#include "renwuyindaoUI.h"
#include "screens/events.h"
#include "screens/panels/events.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/slideAtEdge.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "session/hud/events.h"
#include "velm/Dialog.h"
#include "velm/OfferRow.h"
#include "velm/Tween.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/events.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"

namespace {

const Screen<Dialog> creation("TeamFuBenCreat");

using Member = std::shared_ptr<const UsData>;

struct MobileTaskViewZuduiList : renwuyindao_zuduiUI {
    void dataSource(const Member& member) {
        nameLabel.text(member->nickname);
        portraitImage.skin("png.zuoshang.zs." + std::to_string(member->faction) + "_" + std::to_string(member->gender));
        showIf(member->leader(), leaderIcon);
    }
};

enum TeamTab { MyTeam, Teams, Players };
void openTeams(TeamTab tab) { UIopenManager::Open({"zudui", tab, MenuParams::OPEN}); }

// The player's team at the left edge of the main screen. It replaces the tasks when the player taps the tab of the
// team. The two buttons create and join a team, or invite players and leave the team if the player has one.
class MobileTaskViewZudui : public renwuyindao_zdUI {
public:
    // Two buttons below the list of the team members. What they do depends on whether the player is in a team.
    MobileTaskViewZudui() {
        // The first button creates a team. In a team the leader invites players with it, the others see their team.
        click(inviteButton, [] {
            bool hasTeam = session<TeamDataManager>().isTeam();
            if (hasTeam) openTeams(myself().leader() ? Players : MyTeam);
            else creation.shared().show();
        });
        // The second button leaves the team. A player without a team sees the teams that he can join.
        click(leaveButton, [] {
            if (session<TeamDataManager>().isTeam()) SendEvent(Events::s_exit_team);
            else openTeams(Teams);
        });
        addEvent(Events::team_userInfoUpdate, &MobileTaskViewZudui::setData);
        addEvent(Events::team_stateupdate, &MobileTaskViewZudui::setData);
        setData();
    }
    void setData() {
        bool hasTeam = session<TeamDataManager>().isTeam();
        memberList.array<MobileTaskViewZuduiList>(hasTeam ? session<TeamDataManager>().values()
                                                          : std::vector<Member>());
        showIf(!hasTeam, noTeamLabel);
        if (!hasTeam) inviteButton.label("创建");
        else inviteButton.label(myself().leader() ? "邀请" : "队伍");
        leaveButton.label(hasTeam ? "离开" : "加入");
    }
};

using Task = TaskTrackItemVO;

constexpr double fromTop = 176, rowsX = 42, mainTaskHeight = 60;

// Whether a changed task has to leave the list: a bounty that isn't accepted, or a daily task or loop task when the
// player has done as many as he may in a day. If this limit is lower than usual, the task stays in the list.
bool isOver(const Task& task) {
    constexpr int32_t mostDailyTasks = 10, mostLoopTasks = 3;
    bool isLast = task.num == task.maxNum;
    switch (task.typeindex()) {
        case Task::T_fuben: return task.tState == Task::ACCEPT || task.tState > Task::DELIVER;
        case Task::T_routine: return task.tState == Task::ACCEPT && isLast && task.maxNum >= mostDailyTasks;
        case Task::T_loop: return task.tState == Task::Gone && isLast && task.maxNum >= mostLoopTasks;
        default: return false;
    }
}

// The tasks at the left edge of the main screen: the main task at the top, the others in a list below it. In scenes
// with an activity this view has no tabs of its own. There the tabs of TaskButtonPanel decide whether it is shown.
struct MobileTaskView : renwuyindaoUI {
    MobileTaskItem& main = add<MobileTaskItem>();
    TasktrckList& list = taskPanel.addChild<TasktrckList>();
    MobileTaskViewZudui& team = add<MobileTaskViewZudui>();
    int32_t mainTask = 0, mainState = 0;  // the id and the state of the main task when it was shown last
    bool isFolded = false;                // the player has folded the tasks away
    bool isCovered = false;               // a window is open
    bool isHidden = false;                // the player has chosen a screen with few parts
    bool showsTeam = false;               // the team stands in the place of the tasks
    bool wasEscort = false;               // the player was escorting a cart at the last update
    bool isInActivity = false;            // the tabs of TaskButtonPanel decide whether this view is shown
    bool isTabChosen = false;             // in an activity: the tasks or the team are the chosen tab

    MobileTaskView() {
        taskPanel.mouseEnabled = false;  // only its rows take taps, because rewards stand beside them
        main.name = "main";
        name = "MobileTaskView";
        main.setPosition(rowsX, 0);
        team.setPosition(rowsX, 0);
        for (Button* arrow : {&unfoldButton, &foldButton})
            addChild(*arrow);  // moves them in front of the main task's rewards
        click(tabsView.tasksTab, [this] { showTab(false); });
        click(tabsView.teamTab, [this] {
            if (showsTeam) UIopenManager::Open({"zudui", 0, MenuParams::OPEN});
            else showTab(true);
        });
        // With true this event unfolds the tasks, with false it folds them away, see unfold().
        click(unfoldButton, [this] { SendEvent(Events::upnpchdview_visible, true); });
        click(foldButton, [this] { SendEvent(Events::upnpchdview_visible, false); });
        addEvent(Events::settasktrckdata, &MobileTaskView::setData);
        addEvent(Events::taskupdate, &MobileTaskView::updateTask);
        addEvent(Events::upnpchdview_visible, &MobileTaskView::unfold);
        addEvent(Events::r_renwuChargeDartData, &MobileTaskView::updateParts);
        addEvent(Events::minmapChangeid, &MobileTaskView::enter);
        addEvent(Events::s_changetaskpanel, &MobileTaskView::choose);
        // A window covers the main screen, or has closed.
        addEvent(Events::mobiletask_show, [this](bool on) {
            isCovered = !on;
            slide();
        });
        // The player has hidden this part of the main screen, or shows it again.
        addEvent(Events::mobile_renwu_visible, [this](bool on) {
            isHidden = !on;
            slide();
        });
        // While the guide for new players points at a task, its arrow stands in the place of this button. So the button
        // is transparent.
        follow(*this, [this] { return hasGuideArrow(); }).tell([this](bool on) { foldButton.alpha(on ? 0 : 1); });
        updateLayout();
        setData();
        showTab(false);
    }

    bool mayShow() const {
        if (isInActivity) return isTabChosen;
        return !isHidden && !isCovered && !MapUtil::isGuoZhan();
    }
    bool isUnfolded() const { return !isFolded && !isCovered && !isHidden; }
    // Whether the guide for new players points at one of the tasks.
    bool hasGuideArrow() const {
        return any(children(),
                   [](const auto& part) { return part->visible() && dynamic_cast<NewbieView*>(part.get()); });
    }
    static double leftEdge() { return UILayout::getOff(); }
    // Whether the tasks or the team are visible, also while they slide. In the folded state they are hidden, because
    // otherwise they would be seen beside the notch of a screen.
    bool hasRows() const {
        if (isInActivity) return isTabChosen;
        return isUnfolded() || x() > leftEdge() + folded + 1;
    }
    void updateLayout() override {
        renwuyindaoUI::updateLayout();
        bool isAtEdge = isInActivity || isUnfolded();
        setPosition(isAtEdge ? leftEdge() : leftEdge() + folded, fromTop);
    }

    void setData() {
        list.SetData();
        setTaskData(session<TaskDataManager>().getTruckTask());
    }

    // Called when the player enters a scene.
    void enter(int32_t scene) {
        bool wasInActivity = isInActivity;
        isInActivity = MapUtil::isActivityMap(scene);
        isTabChosen = false;
        if (wasInActivity && !isInActivity) {
            unfold(true);
            showTab(false);
        }
        updateParts();
        visible(mayShow());
    }
    // Called when another tab of TaskButtonPanel is chosen. With a negative `tab` the player has folded all of them
    // away.
    void choose(int tab) {
        constexpr int tasksTab = 1, teamTab = 2;
        bool showsTasks = tab == tasksTab && !MapUtil::tsMapIsboo();
        isTabChosen = tab == teamTab || showsTasks;
        if (tab < 0) return slideOut(*this);
        if (isTabChosen) slideIn(*this);
        else visible(false);
        showTab(tab == teamTab);
    }

    // Shows and hides the parts of the view. While the player escorts a cart (押镖), the view only shows the escort.
    void updateParts() {
        bool isEscort = session<OwnDart>().isRunning, isVisible = hasRows();
        bool hasEscortEnded = wasEscort && !isEscort;
        wasEscort = isEscort;
        bool showsTab = isVisible && !isEscort;
        showIf(isVisible && isEscort, escortPanel);
        showIf(showsTab && showsTeam, team);
        showIf(showsTab && !showsTeam, taskPanel);
        // In scenes with an activity the tabs and the buttons to fold them belong to the TaskButtonPanel.
        showIf(!isInActivity && showsTab, tabsView);
        showIf(!isInActivity && isFolded, unfoldButton);
        showIf(!isInActivity && !isFolded, foldButton);
        main.visible(taskPanel.visible() && session<TaskDataManager>().getTruckTask());
        // During an escort there is no task at which the arrow for new players could point.
        if (isEscort) session<NewbieControl>().removeFormlast("renwuyindao");
        if (hasEscortEnded) SendEvent(Events::upnpchdview_visible, true);  // unfolds the tasks
    }

    // Shows the team if `ofTeam` is true, otherwise the tasks.
    void showTab(bool ofTeam) {
        showsTeam = ofTeam;
        if (ofTeam) session<NewbieControl>().removeFormlast("renwuyindao");
        tabsView.tasksTab.selected(!ofTeam);
        tabsView.teamTab.selected(ofTeam);
        updateParts();
    }

    // Shows the main task. Without one, `task` is null, and the other tasks take its place.
    void setTaskData(const Task* task) {
        showIf(task && taskPanel.visible(), main);
        double listY = task ? mainTaskHeight : 0;
        taskPanel.y(listY);
        taskPanel.height(height() - listY);
        if (!task) return;
        main.setData(*task);
        updateGuideArrow(*task);
    }
    // An arrow points at each new main task. It disappears when the state of the task changes.
    void updateGuideArrow(const Task& task) {
        bool isNewTask = mainTask != task.tID, isNewState = mainState != task.tState;
        mainTask = task.tID;
        mainState = task.tState;
        bool hasGoal = task.tState < Task::DELIVER || !task.row()["execute"]["talk"].isNull();
        bool isGuided = isNewTask && hasGoal && session<NewbieControl>().show("renwuyindao", main);
        if ((isNewTask || isNewState) && !isGuided) session<NewbieControl>().removeFormlast("renwuyindao");
    }

    void updateTask(Task task) {
        if (task.typeindex() == Task::T_truck) return setTaskData(session<TaskDataManager>().getTruckTask());
        if (task.typeindex() == Task::T_chargeDart) return;  // an escort has its own panel
        if (isOver(task)) task.exeType = Task::U_DEL;
        list.NodeChenge(task);
    }

    // Folds the tasks away, or shows them again. The button for this stays visible.
    void unfold(bool on) {
        if (!on) session<NewbieControl>().removeFormlast("renwuyindao");
        isFolded = !on;
        slide();
    }
    // Moves the view into the screen or out of it, and updates what is visible before and after that.
    void slide() {
        if (isInActivity) return;
        updateParts();
        if (!isHidden) visible(!MapUtil::isGuoZhan());
        Tween::to(*this, .5, {.x = isUnfolded() ? leftEdge() : leftEdge() + folded}, then([this] {
            updateParts();
            visible(mayShow());
        }));
    }
};

const Registered<MobileTaskView> tracker;
const Offer<&MobileTaskView::setData, &MobileTaskView::updateTask, &MobileTaskViewZudui::setData> trackerForScripts;
const OfferMember trackerToo[] = {
    {"setTaskByType",
     [](MobileTaskView& view, int32_t type, std::vector<Task> tasks) { view.list.setTaskvo(type, tasks); }},
    {"setItemClick", [](MobileTaskView& view, int32_t tab) { view.showTab(tab == 1); }},
    {"setVis", [](MobileTaskView&, bool on, std::optional<double>) { SendEvent(Events::upnpchdview_visible, on); }},
    {"OpenModuleShow",
     [](MobileTaskView& view, bool on) {
         view.isCovered = !on;
         view.slide();
     }},
    {"hideThis",  // despite its name, true shows the tasks
     [](MobileTaskView& view, bool on) {
         view.isHidden = !on;
         view.slide();
         if (on) SendEvent(Events::upnpchdview_visible, true);
     }},
};
const OfferRow<MobileTaskViewZuduiList> memberAtEdge;
const OfferAs ofMainScreen[] = {
    {"MainSprite.UptaskPanel", [](int32_t tab) { SendEvent(Events::s_changetaskpanel, tab); }},
    {"MainSprite.TaskButChangeBoo", [](bool on) { SendEvent(Events::upnpchdview_visible, on); }},
};

}  // namespace
