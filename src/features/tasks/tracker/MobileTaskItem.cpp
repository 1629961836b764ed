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

constexpr double rested = .001;                 // how much one sees of the highlight
constexpr double beside = 4, besideArrow = 52;  // which folds the tasks, and stands at the main one

// The words before the names of the types, as one text.
std::string typeName(const Task& task) {
    int32_t type = task.typeindex();
    if (type == Task::T_tafang || type == Task::T_loop || type == Task::T_OTHER) return task.row().s("type");
    return languageList(141000, static_cast<size_t>(type - 1));
}

// What helps with a task that leads nowhere by itself: buttons beside its row.
class TaskTishiView : public TapAway<renwuyindao_kadengjiUI> {
public:
    TaskTishiView() { popupCenter(false); }
    // False when its row names nothing that helps.
    bool showBeside(const Task& task, const UIBase3D& row) {
        const Value &kinds = task.row()["msg_type"], &glows = task.row()["is_shanguang"];
        std::vector<Help> all;
        for (int i = 0; i < static_cast<int>(kinds.size()); ++i)
            if (const Value& help = table("task_logic")[kinds[i].s()]; !help.isNull())
                all.push_back({help.s("btn_name"), help.s("do_what"), glows[i].truthy()});
        if (all.empty()) return false;
        list_btn.array<HelpButton>(all);
        list_btn.fit(static_cast<int>(all.size()), {&di, this});
        show();
        UIPoint place = StageObj::toUI(row.devicePlace(row.width(), 0));
        setPosition(place.x, place.y);
        return true;
    }

private:
    struct Help {
        std::string name, leadsTo;
        bool glows = false;
    };
    struct HelpButton : renwuyindao_kadengji_btnUI {
        std::string leadsTo;
        HelpButton() {
            click(btn, [this] {
                session<TaskTishiView>().close();
                TaskUtil::exeStr(leadsTo);
            });
        }
        void dataSource(const Help& help) {
            btn.label(help.name);
            leadsTo = help.leadsTo;
            ObjFilterUtil::addEffect1(btn, help.glows, true);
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
    constexpr int usual = 18, small = 15;
    task_ = task;
    lab_0.text("[" + typeName(task) + "]");
    lab_1.text(TaskUtil::getTaskHeadtext(task));
    fitText(lab_1, usual);
    std::string way = TaskUtil::genTrackHtml(task.trackText(), task.value, task.totalValue());
    if (task.tID == TaskDataManager::guangHuiId) way += language(21508, session<TaskDataManager>().nextAchievement);
    bool isTwoLines = way.find("<br>") != way.npos;  // the row is as high as all
    lab_2.text(way);
    fitText(lab_2, isTwoLines ? small : usual);
    lab_2.y(isTwoLines ? 20 : 30);
    lab_0.y(isTwoLines ? 1 : 5);
    lab_1.y(lab_0.y());
    sparkle(task.tState == Task::DELIVER);
    showItem();
    clearTimer(&MobileTaskItem::countDown);
    if (task.tID && task.tID == session<LongChengControl>().fabuTaskID()) {
        doLoop(1000, &MobileTaskItem::countDown);
        countDown();
    }
}

// The task that is published for the granary has to be done in time.
void MobileTaskItem::countDown() {
    int32_t left = session<LongChengControl>().showTaskTime();
    std::string name = task_.taskname() + "(" + DateUtil::getPeriodTimes4(left) + ")";
    if (left > 0) lab_1.text(colored(TaskUtil::GREEN, name));
    else {
        clearTimer(&MobileTaskItem::countDown);
        SendEvent(Events::longchengliangcang);
    }
}

// Rewards for the companion are shown beside the task.
void MobileTaskItem::showItem() {
    const Value& goods = task_.goods();
    if (!rewards_ && goods["hero_item"].size())
        rewards_ = &add<BaseBoxpanel>(4, 1, SlotLook{.offx = 0, .skin = "png.comp.gezi_60"});
    if (!rewards_) return;
    rewards_->setPosition(width() + (task_.typeindex() == Task::T_truck ? besideArrow : beside), -4);
    follow(*this, [this] { return isWhole(); }).tell([this](bool on) { rewards_->visible(on); });
    setAwaditem(*rewards_, goods["hero_item"], goods["hero_num"]);
}

// Of a row that the list cuts one would see a sliver of the reward.
bool MobileTaskItem::isWhole() const {
    double top = y();
    for (Node3D* at = parent(); at; top += at->y(), at = at->parent())
        if (const Rectangle* seen = at->scrollRect()) return top >= seen->y && top + height() <= seen->bottom();
    return true;
}

void MobileTaskItem::sparkle(bool on) {
    if (on == (sparkle_ != nullptr)) return;
    if (on) sparkle_ = UIeffadd::addEffect(width() / 2, height() / 2 - 1, "renwuwancheng", this, "effect", 180);
    else std::exchange(sparkle_, nullptr)->removeSelf();
}

int32_t MobileTaskItem::showindex() const {
    constexpr std::pair<int32_t, int32_t> places[] = {
        {900000303, 0},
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
    for (auto [id, place] : places)
        if (task_.tID == id) return place;
    int32_t type = task_.typeindex(), base = type * 10000000;
    if (type == Task::T_truck) return 2;
    if (type == Task::T_tafang) base = 90000000;
    if (type == Task::T_routine) base = 20000000;
    if (type == Task::T_OTHER) base = 30000000;
    if (type == Task::T_fuben) base = task_.tState == Task::ACCEPTED ? 20000001 : 50000000;
    if (type == Task::T_loop) base = 2000000;
    return (task_.tState == Task::DELIVER ? base / 10 : base) + task_.tID % 10000;
}

void MobileTaskItem::tapped() {
    if (mouseX() > width()) return;  // he looks at a reward
    if (task_.tID == TaskDataManager::Vip_Task) return UIopenManager::Open({"quanli", 1, MenuParams::OPEN});
    session<NewbieControl>().removeFormlast("renwuyindao");
    img_xuanzhong.alpha(1);
    Tween::to(img_xuanzhong, 1.5, {.alpha = rested});
    if (task_.tState < Task::DELIVER && session<TaskTishiView>().showBeside(task_, *this)) return;
    bool waits = task_.typeindex() == Task::T_truck && task_.tState < Task::DELIVER;
    if (!waits || task_.acceptLvl() <= myself().lvl) go();
}

// Nobody flies out of a fight: he sets out on foot.
void MobileTaskItem::cheakAuto(const AutoRouteVO& route) {
    bool isHere = route.sceneId == MapUtil::here();
    bool isNear = isHere || (MapUtil::isLongcheng() && route.sceneId == MAP_LONGCHENG);
    if (isNear || myself().fighting) SendEvent(Events::player_automove, route, true, !isHere);
    else TaskUtil::flyByauto(route);
}

// To its place. Without one it opens the panel that helps, and so it does where that is the only way in: behind the
// door he walks on.
void MobileTaskItem::go() {
    constexpr int32_t rareBosses = 100000125, darkHall = 100000127;
    if (task_.tID == darkHall && task_.tState != Task::DELIVER) return SendEvent(Events::upandiantaskdata, task_);
    bool digs = task_.tID == TaskDataManager::Task_CangBaotu && task_.tState == Task::ACCEPTED;
    if (digs && ItemUses::useTreasureMap()) return;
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
