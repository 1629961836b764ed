#include "features/bosses/hub/events.h"
#include "features/tasks/tracker/events.h"
#include "renwuyindao_2UI.h"
#include "screens/panels/events.h"
#include "screens/panels/rules.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/TabPane.h"
#include "session/events.h"
#include "session/MainControl.h"
#include "world/DisplaySettings.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

using Task = TaskTrackItemVO;

enum Tab { Nothing = -1, Guide, Tasks, Team };

// What the first tab says, by the kind of the map. The last kind has nothing to guide through.
constexpr const char* guides[] = {"dabao", "fuben", "huodong", "kuafu", "mingjiang", "mijing"};
constexpr int32_t villa = 5, island = 6, unguided = 7;

// On the maps of activities the left edge of the main screen has three tabs: what guides through the place, the tasks
// and the team. "s_changetaskpanel" tells all of them whose turn it is; none is shown while the edge is folded.
class TaskButtonPanel : public renwuyindao_2UI {
public:
    TaskButtonPanel() {
        name = "TaskButtonPanel";
        tabs_.addBtnArr(buttons_);
        for (UIButton* button : buttons_) heights_.push_back(button->y());
        click(but_1, [this] { fold(false); });
        click(but_2, [this] { fold(true); });
        addEvent(Events::minmapChangeid, [this](int32_t) { changeButon(); });
        addEvent(Events::mobiletask_show, [this](bool on) { isAway_ = !on, showTab(); });
        addEvent(Events::taskZhuxianupdate, &TaskButtonPanel::showTaskDot);
        addEvent(Events::uppelmarbossdata, [this](int32_t, const std::vector<EliteMonster>&) { showGuideDot(); });
        addEvent(Events::refresh_birnalbossdata, &TaskButtonPanel::showGuideDot);
        visible(false);
    }
    void addedToStage() override {
        renwuyindao_2UI::addedToStage();
        updateLayout();
    }
    void updateLayout() override {
        constexpr double fromTop = 176;
        renwuyindao_2UI::updateLayout();
        setPosition(DisplaySettings::getOff(), fromTop);
    }

private:
    static int32_t kind() { return MapUtil::isShowJinYing(); }

    void changeButon() {
        visible(MapUtil::isActivityMap());
        if (!visible()) return;
        bool isGuided = kind() != unguided;
        if (isGuided) btn_dabao.skin(std::string("png.renwuyindao.btn_") + guides[kind() - 1]);
        btn_renwu1.skin(MapUtil::isLongchengZC() ? "png.renwuyindao.btn_zuo11" : "png.renwuyindao.btn_renwu");
        setTabBtn(isGuided);
        isFolded_ = false;
        lastIndex_ = isGuided && kind() != villa ? Guide : Tasks;
        tabs_.setindex(lastIndex_, true);
        const Task* main = session<TaskDataManager>().getTruckTask();
        showTaskDot(main ? *main : Task{});
        showGuideDot();
    }
    // Without the first one the others move up.
    void setTabBtn(bool isGuided) {
        btn_dabao.visible(isGuided);
        for (size_t i = 1; i < buttons_.size(); ++i) buttons_[i]->y(heights_[isGuided ? i : i - 1]);
    }

    void tapped(int index) {
        constexpr int32_t notHere = -1919;
        if (index == Team && !MapUtil::isBaseScene()) {
            AlertCode(notHere);
            return tabs_.setindex(lastIndex_);
        }
        lastIndex_ = index;
        showTab();
    }
    void fold(bool on) {
        isFolded_ = on;
        showTab();
    }
    void showTab() {
        if (!MapUtil::isActivityMap()) return;
        visible(!isAway_);
        for (UIButton* button : buttons_) button->visible(!isFolded_ && (button != &btn_dabao || kind() != unguided));
        showIf(isFolded_, but_1);
        showIf(!isFolded_, but_2);
        SendEvent(Events::s_changetaskpanel, isFolded_ || isAway_ ? int{Nothing} : lastIndex_);
    }

    void showDot(UIBase3D& button, bool on) { showTishi(button, on, 22, 0); }
    void showTaskDot(const Task& task) {
        bool isQuiet = kind() == villa || kind() == island || MapUtil::isLongchengZC();
        showDot(btn_renwu1, !isQuiet && task.typeindex() == Task::T_truck && task.tState == Task::DELIVER);
    }
    void showGuideDot() {
        constexpr int32_t killed = 2;
        bool hasGhosts =
            any(session<MainControl>().JingYingMoster, [](const EliteMonster& boss) { return boss.mstate < killed; });
        showDot(btn_dabao, kind() == villa ? hasGhosts : kind() == island && RedDot::isOn("birnalmijing"));
    }

    TabPane& tabs_ = add<TabPane>(then(&TaskButtonPanel::tapped), false);
    const std::vector<UIButton*> buttons_{&btn_dabao, &btn_renwu1, &btn_zudui2};
    std::vector<double> heights_;
    int lastIndex_ = Guide;  // the last one that could be shown
    bool isFolded_ = false, isAway_ = false;
};

const Registered<TaskButtonPanel> taskButtonPanel;

}  // namespace
