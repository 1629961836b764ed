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
        addEvent(Events::mobiletask_show, [this](bool on) {
            isAway_ = !on;
            showTab();
        });
        addEvent(Events::upnpchdview_visible, [this](bool on) { fold(!on); });
        followTishi(btn_renwu1, 22, 0, isTaskDone);
        followTishi(btn_dabao, 22, 0, isBossThere);
        visible(false);
        UILayout::layout(*this, {.y = 176});
    }

private:
    static int32_t kind() { return MapUtil::isShowJinYing(); }
    int tab() const {
        bool isGuided = kind() != unguided && kind() != villa && !session<TaskDataManager>().leadsOn();
        return lastIndex_->value_or(isGuided ? Guide : Tasks);
    }

    void changeButon() {
        visible(MapUtil::isActivityMap());
        if (!visible()) return;
        bool isGuided = kind() != unguided;
        if (isGuided) btn_dabao.skin(std::string("png.renwuyindao.btn_") + guides[kind() - 1]);
        btn_renwu1.skin(MapUtil::isLongchengZC() ? "png.renwuyindao.btn_zuo11" : "png.renwuyindao.btn_renwu");
        setTabBtn(isGuided);
        tabs_.setindex(tab(), true);
    }
    // Without the first one the others move up.
    void setTabBtn(bool isGuided) {
        btn_dabao.visible(isGuided);
        for (size_t i = 1; i < buttons_.size(); ++i) buttons_[i]->y(heights_[isGuided ? i : i - 1]);
        but_2.y(btn_zudui2.y() + 70);
    }

    void tapped(int index) {
        constexpr int32_t notHere = -1919;
        if (index == Team && !MapUtil::isBaseScene()) {
            AlertCode(notHere);
            return tabs_.setindex(tab());
        }
        *lastIndex_ = index;
        showTab();
    }
    void fold(bool on) {
        *isFolded_ = on;
        showTab();
    }
    void showTab() {
        if (!MapUtil::isActivityMap()) return;
        visible(!isAway_);
        for (UIButton* button : buttons_) button->visible(!*isFolded_ && (button != &btn_dabao || kind() != unguided));
        showIf(*isFolded_, but_1);
        showIf(!*isFolded_, but_2);
        SendEvent(Events::s_changetaskpanel, *isFolded_ || isAway_ ? int{Nothing} : tab());
    }

    static bool isTaskDone() {
        const Task* main = session<TaskDataManager>().getTruckTask();
        bool isQuiet = kind() == villa || kind() == island || MapUtil::isLongchengZC();
        return !isQuiet && main && main->tState == Task::DELIVER;
    }
    static bool isBossThere() {
        constexpr int32_t killed = 2;
        if (kind() == island) return RedDot::isOn("birnalmijing");
        return kind() == villa && any(session<MainControl>().listedElites(),
                                      [](const EliteMonster& boss) { return boss.mstate < killed; });
    }

    TabPane& tabs_ = add<TabPane>(then(&TaskButtonPanel::tapped), false);
    const std::vector<UIButton*> buttons_{&btn_dabao, &btn_renwu1, &btn_zudui2};
    std::vector<double> heights_;
    Here<std::optional<int>> lastIndex_;  // the last one that could be shown
    Here<bool> isFolded_;
    bool isAway_ = false;
};

const Registered<TaskButtonPanel> taskButtonPanel;

}  // namespace
