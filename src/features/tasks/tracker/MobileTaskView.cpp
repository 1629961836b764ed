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
        lab_name.text(member->nickname);
        touxiang.skin("png.zuoshang.zs." + std::to_string(member->faction) + "_" + std::to_string(member->gender));
        showIf(member->leader(), duizhang1);
    }
};

enum TeamTab { MyTeam, Teams, Players };
void openTeams(TeamTab tab) { UIopenManager::Open({"zudui", tab, MenuParams::OPEN}); }

// The player's team at the left edge of the main screen, in the place of the tasks.
class MobileTaskViewZudui : public renwuyindao_zdUI {
public:
    MobileTaskViewZudui() {
        click(btn_yq, [] {
            if (session<TeamDataManager>().isTeam()) openTeams(myself().leader() ? Players : MyTeam);
            else creation.shared().show();
        });
        click(btn_lk, [] {
            if (session<TeamDataManager>().isTeam()) SendEvent(Events::s_exit_team);
            else openTeams(Teams);
        });
        addEvent(Events::team_userInfoUpdate, &MobileTaskViewZudui::setData);
        addEvent(Events::team_stateupdate, &MobileTaskViewZudui::setData);
        setData();
    }
    void setData() {
        bool isTeam = session<TeamDataManager>().isTeam();
        list_zd.array<MobileTaskViewZuduiList>(isTeam ? session<TeamDataManager>().values() : std::vector<Member>());
        showIf(!isTeam, lab_zd);
        btn_yq.label(!isTeam ? "创建" : myself().leader() ? "邀请" : "队伍");
        btn_lk.label(isTeam ? "离开" : "加入");
    }
};

using Task = TaskTrackItemVO;

constexpr double fromTop = 176, column = 42, mainHeight = 60;

// Limits from which on a task that comes back isn't shown any more today.
constexpr int32_t mostRoutine = 10, mostLoop = 3;

bool isOver(const Task& task) {
    bool isLast = task.num == task.maxNum;
    switch (task.typeindex()) {
        case Task::T_fuben: return task.tState == Task::ACCEPT || task.tState > Task::DELIVER;
        case Task::T_routine: return task.tState == Task::ACCEPT && isLast && task.maxNum >= mostRoutine;
        case Task::T_loop: return task.tState == Task::Gone && isLast && task.maxNum >= mostLoop;
        default: return false;
    }
}

// The tasks at the left edge of the main screen: the main one always in sight, the others below it. On the maps of
// activities the tabs of TaskButtonPanel say when they are seen.
struct MobileTaskView : renwuyindaoUI {
    MobileTaskItem& main = add<MobileTaskItem>();
    TasktrckList& list = panel.addChild<TasktrckList>();
    MobileTaskViewZudui& team = add<MobileTaskViewZudui>();
    int32_t guided = 0, guidedState = 0;  // the task for which an arrow pointed here
    bool isFolded = false;                // by the player
    bool isCovered = false;               // a window is open
    bool isHidden = false;                // he wants to see the world and little else
    bool showsTeam = false;
    bool wasEscort = false;
    bool isGuest = false;   // other tabs than its own decide
    bool isChosen = false;  // and have chosen it

    MobileTaskView() {
        panel.mouseEnabled = false;  // its rows take what is meant for them; beside them lie rewards
        main.name = "main";
        name = "MobileTaskView";
        main.setPosition(column, 0);
        team.setPosition(column, 0);
        for (Button* arrow : {&but_1, &but_2}) addChild(*arrow);  // above the main task's rewards
        click(zuoce1.renwu, [this] { showTab(false); });
        click(zuoce1.zudui, [this] {
            if (showsTeam) UIopenManager::Open({"zudui", 0, MenuParams::OPEN});
            else showTab(true);
        });
        click(but_1, [this] { SendEvent(Events::upnpchdview_visible, true); });
        click(but_2, [this] { SendEvent(Events::upnpchdview_visible, false); });
        addEvent(Events::settasktrckdata, &MobileTaskView::setData);
        addEvent(Events::taskupdate, &MobileTaskView::updateTask);
        addEvent(Events::upnpchdview_visible, &MobileTaskView::unfold);
        addEvent(Events::r_renwuChargeDartData, &MobileTaskView::isDartXian);
        addEvent(Events::minmapChangeid, &MobileTaskView::enter);
        addEvent(Events::s_changetaskpanel, &MobileTaskView::choose);
        addEvent(Events::mobiletask_show, [this](bool on) {
            isCovered = !on;
            slide();
        });
        addEvent(Events::mobile_renwu_visible, [this](bool on) {
            isHidden = !on;
            slide();
        });
        follow(*this, [this] { return isGuided(); }).tell([this](bool on) { but_2.alpha(on ? 0 : 1); });
        updateLayout();
        setData();
        showTab(false);
    }

    bool mayShow() const { return isGuest ? isChosen : !isHidden && !isCovered && !MapUtil::isGuoZhan(); }
    bool isUnfolded() const { return !isFolded && !isCovered && !isHidden; }
    // An arrow points at a task, from where the tasks are folded.
    bool isGuided() const {
        return any(children(),
                   [](const auto& part) { return part->visible() && dynamic_cast<NewbieView*>(part.get()); });
    }
    static double rest() { return UILayout::getOff(); }
    // Folded, nothing is left but the arrow: beside a notch the rows would still look in.
    bool hasRows() const { return isGuest ? isChosen : isUnfolded() || x() > rest() + folded + 1; }
    void updateLayout() override {
        renwuyindaoUI::updateLayout();
        setPosition(isGuest || isUnfolded() ? rest() : rest() + folded, fromTop);
    }

    void setData() {
        list.SetData();
        setTaskData(session<TaskDataManager>().getTruckTask());
    }

    void enter(int32_t scene) {
        bool wasGuest = std::exchange(isGuest, MapUtil::isActivityMap(scene));
        isChosen = false;
        if (wasGuest && !isGuest) {
            unfold(true);
            showTab(false);
        }
        isDartXian();
        visible(mayShow());
    }
    void choose(int tab) {
        constexpr int tasks = 1, ofTeam = 2;
        isChosen = tab == ofTeam || (tab == tasks && !MapUtil::tsMapIsboo());
        if (tab < 0) return slideOut(*this);
        isChosen ? slideIn(*this) : visible(false);
        showTab(tab == ofTeam);
    }

    // While he escorts a cart there is nothing else to do.
    void isDartXian() {
        bool isEscort = session<OwnDart>().isRunning, isSeen = hasRows();
        bool isNew = wasEscort != isEscort;
        wasEscort = isEscort;
        showIf(isSeen && isEscort, yabiao_di);
        showIf(!isGuest && isSeen && !isEscort, zuoce1);
        showIf(isSeen && !isEscort && showsTeam, team);
        showIf(isSeen && !isEscort && !showsTeam, panel);
        showIf(!isGuest && isFolded, but_1);
        showIf(!isGuest && !isFolded, but_2);
        main.visible(panel.visible() && session<TaskDataManager>().getTruckTask());
        if (isEscort) session<NewbieControl>().removeFormlast("renwuyindao");
        else if (isNew) SendEvent(Events::upnpchdview_visible, true);
    }

    void showTab(bool ofTeam) {
        showsTeam = ofTeam;
        if (ofTeam) session<NewbieControl>().removeFormlast("renwuyindao");
        zuoce1.renwu.selected(!ofTeam);
        zuoce1.zudui.selected(ofTeam);
        isDartXian();
    }

    void setTaskData(const Task* task) {
        showIf(task && panel.visible(), main);
        double above = task ? mainHeight : 0;
        panel.y(above);
        panel.height(height() - above);
        if (!task) return;
        main.setData(*task);
        bool isNew = guided != task->tID, isOther = guidedState != task->tState;
        guided = task->tID;
        guidedState = task->tState;
        bool isToDo = task->tState < Task::DELIVER || !task->row()["execute"]["talk"].isNull();
        bool isGuided = isNew && isToDo && session<NewbieControl>().show("renwuyindao", main);
        if ((isNew || isOther) && !isGuided) session<NewbieControl>().removeFormlast("renwuyindao");
    }

    void updateTask(Task task) {
        if (task.typeindex() == Task::T_truck) return setTaskData(session<TaskDataManager>().getTruckTask());
        if (task.typeindex() == Task::T_chargeDart) return;
        if (isOver(task)) task.exeType = Task::U_DEL;
        list.NodeChenge(task);
    }

    // As the player wants it. The button that brings it back stays.
    void unfold(bool on) {
        if (!on) session<NewbieControl>().removeFormlast("renwuyindao");
        isFolded = !on;
        slide();
    }
    void slide() {
        if (isGuest) return;
        isDartXian();
        if (!isHidden) visible(!MapUtil::isGuoZhan());
        Tween::to(*this, .5, {.x = isUnfolded() ? rest() : rest() + folded}, then([this] {
            isDartXian();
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
    {"hideThis",  // with true it comes back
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
