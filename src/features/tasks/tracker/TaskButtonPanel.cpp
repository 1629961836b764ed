#include "features/guidepanels/host/events.h"
#include "features/tasks/tracker/events.h"
#include "renwuyindao_2UI.h"
#include "screens/panels/events.h"
#include "screens/panels/Here.h"
#include "screens/panels/rules.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "session/MainControl.h"
#include "velm/UILayout.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

using Task = TaskTrackItemVO;

enum Tab { Nothing = -1, Guide, Tasks, Team };

// The picture on the first tab, by the `day_type` of the scene, which begins with 1. Scenes of the type `unguided`
// don't have this tab.
constexpr const char* guidePictures[] = {"dabao", "fuben", "huodong", "kuafu", "mingjiang", "mijing"};
constexpr int32_t villa = 5, island = 6, unguided = 7;

// The three tabs at the left edge of the main screen in scenes with an activity: the guide to the activity, the tasks,
// and the team. The panels of all tabs listen to the event "s_changetaskpanel", and each of them shows or hides itself.
// The player can fold the panels away.
class TaskButtonPanel : public renwuyindao_2UI {
public:
    // Connects the tabs and the buttons that fold them away, and adds red dots to the first two tabs.
    TaskButtonPanel() {
        name = "TaskButtonPanel";
        tabs_.addBtnArr(buttons_);
        for (UIButton* button : buttons_) heights_.push_back(button->y());
        click(unfoldButton, [this] { fold(false); });
        click(foldButton, [this] { fold(true); });
        // The player has entered another scene.
        addEvent(Events::minmapChangeid, [this](int32_t) { arrangeTabs(); });
        // A window covers the main screen, or has closed.
        addEvent(Events::mobiletask_show, [this](bool on) {
            isHidden_ = !on;
            showTab();
        });
        // The game or a script folds the panels.
        addEvent(Events::upnpchdview_visible, [this](bool on) { fold(!on); });
        constexpr int dotX = 22, dotY = 0;  // the place of the red dot on a tab
        followTishi(tasksButton, dotX, dotY, isTaskDone);
        followTishi(guideButton, dotX, dotY, isBossThere);
        visible(false);
        UILayout::layout(*this, {.y = 176});
    }

private:
    static int32_t sceneType() { return MapUtil::isShowJinYing(); }
    // The tab that the player has chosen in this scene. Until he has chosen one, this is the guide. In the villa, and
    // when the main task goes on in this scene, it is the list of tasks.
    int tab() const {
        bool isGuided = sceneType() != unguided && sceneType() != villa && !session<TaskDataManager>().leadsOn();
        return chosenTab_->value_or(isGuided ? Guide : Tasks);
    }

    // Arranges the tabs for the scene that the player has entered.
    void arrangeTabs() {
        visible(MapUtil::isActivityMap());
        if (!visible()) return;
        bool hasGuide = sceneType() != unguided;
        if (hasGuide) guideButton.skin(std::string("png.renwuyindao.btn_") + guidePictures[sceneType() - 1]);
        tasksButton.skin(MapUtil::isLongchengZC() ? "png.renwuyindao.btn_zuo11" : "png.renwuyindao.btn_renwu");
        showGuideTab(hasGuide);
        tabs_.setindex(tab(), true);
    }
    // Shows or hides the tab of the guide. Without it the other tabs move up.
    void showGuideTab(bool hasGuide) {
        guideButton.visible(hasGuide);
        for (size_t i = 1; i < buttons_.size(); ++i) buttons_[i]->y(heights_[hasGuide ? i : i - 1]);
        foldButton.y(teamButton.y() + 70);
    }

    // Called when the player has tapped a tab. The team can only be seen in the fields.
    void tapped(int index) {
        constexpr int32_t onlyInFields = -1919;
        if (index == Team && !MapUtil::isBaseScene()) {
            AlertCode(onlyInFields);
            return tabs_.setindex(tab());
        }
        *chosenTab_ = index;
        showTab();
    }
    void fold(bool on) {
        *isFolded_ = on;
        showTab();
    }
    // Shows the tabs, and tells the panels which one of them is visible now.
    void showTab() {
        if (!MapUtil::isActivityMap()) return;
        bool hasGuide = sceneType() != unguided;
        visible(!isHidden_);
        for (UIButton* button : buttons_) button->visible(!*isFolded_ && (button != &guideButton || hasGuide));
        showIf(*isFolded_, unfoldButton);
        showIf(!*isFolded_, foldButton);
        SendEvent(Events::s_changetaskpanel, *isFolded_ || isHidden_ ? int{Nothing} : tab());
    }

    // The red dot on the tab of the tasks: the player can hand in his main task. In the villa, on the island and in the
    // war for the dragon city it is never shown.
    static bool isTaskDone() {
        const Task* mainTask = session<TaskDataManager>().getTruckTask();
        bool hasDot = sceneType() != villa && sceneType() != island && !MapUtil::isLongchengZC();
        return hasDot && mainTask && mainTask->tState == Task::DELIVER;
    }
    // The red dot on the tab of the guide: a boss of the island or of the villa is alive.
    static bool isBossThere() {
        constexpr int32_t killed = 2;
        if (sceneType() == island) return RedDot::isOn("birnalmijing");
        if (sceneType() != villa) return false;
        return any(session<MainControl>().listedElites(),
                   [](const EliteMonster& boss) { return boss.mstate < killed; });
    }

    TabPane& tabs_ = add<TabPane>(then(&TaskButtonPanel::tapped), false);
    const std::vector<UIButton*> buttons_{&guideButton, &tasksButton, &teamButton};
    std::vector<double> heights_;  // the y positions of the buttons in the layout
    Here<std::optional<int>> chosenTab_;
    Here<bool> isFolded_;
    bool isHidden_ = false;  // while a window is open
};

const Registered<TaskButtonPanel> taskButtonPanel;

}  // namespace
