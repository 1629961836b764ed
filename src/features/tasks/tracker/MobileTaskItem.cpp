#include "features/tasks/tracker/MobileTaskItem.h"

#include "features/guild/city/events.h"
#include "features/guild/city/LongChengControl.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Scenes.h"
#include "gamedata/TaskTrackItemVO.h"
#include "gamedata/UserData.h"
#include "renwuyindao_kadengji_btnUI.h"
#include "renwuyindao_kadengjiUI.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/fitText.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TapAway.h"
#include "screens/widgets/TaskUtil.h"
#include "screens/widgets/UIeffadd.h"
#include "script/session.h"
#include "velm/ObjFilterUtil.h"
#include "velm/StageObj.h"
#include "velm/Tween.h"
#include "world/map/MapUtil.h"

namespace {

using Task = TaskTrackItemVO;

constexpr double fadedAlpha = .001;  // of the highlight, some time after a tap
// The gap between a row and its rewards. The main task needs more room, because the button that folds the list stands
// beside it.
constexpr double rewardsGap = 4, rewardsGapOfMainTask = 52;

// The name of the task's type, such as "主线". One text has the names of all types, separated by commas.
std::string typeName(const Task& task) {
    constexpr int32_t typeNames = 141000;
    int32_t type = task.typeindex();
    if (type == Task::T_tafang || type == Task::T_loop || type == Task::T_OTHER) return task.row().s("type");
    return languageList(typeNames, static_cast<size_t>(type - 1));
}

// Buttons beside the row of a task that the player can't continue yet. They open panels that help him, for example to
// reach the next level.
class TaskTishiView : public TapAway<renwuyindao_kadengjiUI> {
public:
    TaskTishiView() { popupCenter(false); }
    // Shows the buttons for a task at the right of its row. Returns false if the table has no help for this task. Then
    // nothing is shown.
    bool showBeside(const Task& task, const UIBase3D& row) {
        const Value &kinds = task.row()["msg_type"], &glows = task.row()["is_shanguang"];
        std::vector<Help> helps;
        for (int i = 0; i < static_cast<int>(kinds.size()); ++i) {
            const Value& help = table("task_logic")[kinds[i].s()];
            if (!help.isNull()) helps.push_back({help.s("btn_name"), help.s("do_what"), glows[i].truthy()});
        }
        if (helps.empty()) return false;
        buttonList.array<HelpButton>(helps);
        buttonList.fit(static_cast<int>(helps.size()), {&backgroundImage, this});
        show();
        UIPoint place = StageObj::toUI(row.devicePlace(row.width(), 0));
        setPosition(place.x, place.y);
        return true;
    }

private:
    struct Help {
        std::string label, action;  // `action` is carried out by TaskUtil::exeStr()
        bool glows = false;
    };
    struct HelpButton : renwuyindao_kadengji_btnUI {
        std::string action;
        HelpButton() {
            click(helpButton, [this] {
                session<TaskTishiView>().close();
                TaskUtil::exeStr(action);
            });
        }
        void dataSource(const Help& help) {
            helpButton.label(help.label);
            action = help.action;
            ObjFilterUtil::addEffect1(helpButton, help.glows, true);
        }
    };
};

}  // namespace

MobileTaskItem::MobileTaskItem() {
    show_height = height();
    uirect = Rectangle{0, 0, width(), height()};
    clickHandler(then(&MobileTaskItem::tapped));
}

void MobileTaskItem::setData(const Task& task) {
    task_ = task;
    showTexts();
    sparkle(task.tState == Task::DELIVER);
    showItem();
    clearTimer(&MobileTaskItem::showTimeLeft);
    bool isGranaryTask = task.tID && task.tID == session<LongChengControl>().fabuTaskID();
    if (isGranaryTask) {
        doLoop(1000, &MobileTaskItem::showTimeLeft);
        showTimeLeft();
    }
}

// Writes the type and the name of the task into the first line, and below them what the player must do for it. All rows
// have the same height, so a goal with two lines has to be smaller.
void MobileTaskItem::showTexts() {
    constexpr int usualSize = 18, smallSize = 15;
    constexpr int32_t achievementNumber = 21508;
    typeLabel.text("[" + typeName(task_) + "]");
    nameLabel.text(TaskUtil::getTaskHeadtext(task_));
    fitText(nameLabel, usualSize);
    std::string goal = TaskUtil::genTrackHtml(task_.trackText(), task_.value, task_.totalValue());
    bool isForAchievements = task_.tID == TaskDataManager::guangHuiId;
    if (isForAchievements) goal += language(achievementNumber, session<TaskDataManager>().nextAchievement);
    bool hasTwoLines = goal.find("<br>") != goal.npos;
    goalLabel.text(goal);
    fitText(goalLabel, hasTwoLines ? smallSize : usualSize);
    goalLabel.y(hasTwoLines ? 20 : 30);
    typeLabel.y(hasTwoLines ? 1 : 5);
    nameLabel.y(typeLabel.y());
}

// Shows beside the name how much time is left for the granary task of the dragon city. Called once a second.
void MobileTaskItem::showTimeLeft() {
    int32_t secondsLeft = session<LongChengControl>().showTaskTime();
    std::string text = task_.taskname() + "(" + DateUtil::getPeriodTimes4(secondsLeft) + ")";
    if (secondsLeft > 0) nameLabel.text(colored(TaskUtil::GREEN, text));
    else {
        clearTimer(&MobileTaskItem::showTimeLeft);
        SendEvent(Events::longchengliangcang);  // removes the task from the list
    }
}

// Shows the rewards for the player's companion at the right of the row.
void MobileTaskItem::showItem() {
    const Value& goods = task_.goods();
    if (!rewards_ && goods["hero_item"].size())
        rewards_ = &add<BaseBoxpanel>(4, 1, SlotLook{.offx = 0, .skin = "png.comp.gezi_60"});
    if (!rewards_) return;
    bool isMainTask = task_.typeindex() == Task::T_truck;
    rewards_->setPosition(width() + (isMainTask ? rewardsGapOfMainTask : rewardsGap), -4);
    follow(*this, [this] { return isWhole(); }).tell([this](bool isVisible) { rewards_->visible(isVisible); });
    setAwaditem(*rewards_, goods["hero_item"], goods["hero_num"]);
}

// Whether the whole row is inside the visible part of the list. The rewards of a clipped row are hidden, because they
// would stand out.
bool MobileTaskItem::isWhole() const {
    double top = y();
    for (Node3D* ancestor = parent(); ancestor; ancestor = ancestor->parent()) {
        const Rectangle* visiblePart = ancestor->scrollRect();
        if (visiblePart) return top >= visiblePart->y && top + height() <= visiblePart->bottom();
        top += ancestor->y();
    }
    return true;
}

void MobileTaskItem::sparkle(bool on) {
    bool isOn = sparkle_ != nullptr;
    if (on == isOn) return;
    if (on) sparkle_ = UIeffadd::addEffect(width() / 2, height() / 2 - 1, "renwuwancheng", this, "effect", 180);
    else std::exchange(sparkle_, nullptr)->removeSelf();
}

// The rows of the list are sorted by numbers, see showindex(). This is the smallest number for tasks of the same type.
static int32_t firstPlaceOf(const Task& task) {
    switch (task.typeindex()) {
        case Task::T_tafang: return 90000000;
        case Task::T_routine: return 20000000;
        case Task::T_OTHER: return 30000000;
        case Task::T_fuben: return task.tState == Task::ACCEPTED ? 20000001 : 50000000;
        case Task::T_loop: return 2000000;
        default: return task.typeindex() * 10000000;
    }
}

// The place of the task in the list: a row with a smaller number stands higher. Some tasks have a fixed place. The
// others are ordered by their type, and finished tasks stand above unfinished ones.
int32_t MobileTaskItem::showindex() const {
    constexpr std::pair<int32_t, int32_t> fixedPlaces[] = {
        {900000303, 0},  // the granary tasks of the dragon city
        {900000304, 0},
        {900000305, 0},
        {TaskDataManager::birnalid, 1},
        {TaskDataManager::Task_zhuanzhi, 10000000},
        {TaskDataManager::Task_lunHui, 10000001},
        {TaskDataManager::Task_Boss, 10000001},
        {TaskDataManager::Vip_Task, 10000002},
        {TaskDataManager::Task_skill, 10000003},
        {TaskDataManager::Task_tupo, 10000004},
        {TaskDataManager::Task_TaFang, 19999999},
    };
    for (auto [task, place] : fixedPlaces)
        if (task_.tID == task) return place;
    if (task_.typeindex() == Task::T_truck) return 2;  // the main task
    bool isFinished = task_.tState == Task::DELIVER;
    int32_t firstPlace = isFinished ? firstPlaceOf(task_) / 10 : firstPlaceOf(task_);
    return firstPlace + task_.tID % 10000;
}

// Leads the player to the goal of the task. If he can't continue the task yet, the row shows what helps him instead.
void MobileTaskItem::tapped() {
    bool isOnReward = mouseX() > width();
    if (isOnReward) return;
    if (task_.tID == TaskDataManager::Vip_Task) return UIopenManager::Open({"quanli", 1, MenuParams::OPEN});
    session<NewbieControl>().removeFormlast("renwuyindao");
    highlightImage.alpha(1);
    Tween::to(highlightImage, 1.5, {.alpha = fadedAlpha});
    bool isFinished = task_.tState >= Task::DELIVER;
    if (!isFinished && session<TaskTishiView>().showBeside(task_, *this)) return;
    bool needsLevel = task_.typeindex() == Task::T_truck && !isFinished;
    if (!needsLevel || task_.acceptLvl() <= myself().lvl) followTask();
}

void MobileTaskItem::cheakAuto(const AutoRouteVO& route) {
    bool isHere = route.sceneId == MapUtil::here();
    bool isNear = isHere || (MapUtil::isLongcheng() && route.sceneId == MAP_LONGCHENG);
    if (isNear || myself().fighting) SendEvent(Events::player_automove, route, true, !isHere);
    else TaskUtil::flyByauto(route);
}

// Leads the player to the goal of the task, or opens the panel that the task names. If the task has both, the panel is
// the entrance to the place: a player who is inside already walks on, any other one gets the panel.
void MobileTaskItem::followTask() {
    constexpr int32_t rareBosses = 100000125, darkHall = 100000127;
    // A script leads the player to the dark hall.
    if (task_.tID == darkHall && task_.tState != Task::DELIVER) return SendEvent(Events::upandiantaskdata, task_);
    bool needsTreasureMap = task_.tID == TaskDataManager::Task_CangBaotu && task_.tState == Task::ACCEPTED;
    if (needsTreasureMap && ItemUses::useTreasureMap()) return;
    auto panels = TaskUtil::getOpenVo(task_.trackText());
    auto route = task_.autoRoute();
    if (route && panels.empty()) {
        cheakAuto(*route);
    } else if (route && mayBeLedTo(route->sceneId)) {
        SendEvent(Events::player_automove, *route);
    } else if (task_.tID == rareBosses) {
        if (SystemOpen::PageOpen("xiyou", 1, Aloud)) UIopenManager::Open({"yongzhezhilu", 1, MenuParams::OPEN});
    } else if (!panels.empty()) {
        UIopenManager::Open({panels[0].key, panels[0].index});
    }
}
