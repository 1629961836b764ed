#include "features/chat/events.h"
#include "features/goals/liveness/events.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Prompts.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "huoyuedu_listUI.h"
#include "huoyuedu_mubiaoUI.h"
#include "huoyueduUI.h"
#include "meirihuodong_huodongUI.h"
#include "meirihuodong_richangUI.h"
#include "screens/Goal.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/showReward.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"
#include "velm/Tween.h"
#include "velm/UILoader.h"
#include "world/replication/events.h"

namespace {

const Refusal liveness(Silent, {askLiveness});

int32_t countOf(const std::vector<Liveness::Count>& counts, int32_t id) {
    return fieldOf(counts, id, &Liveness::Count::id, &Liveness::Count::count);
}

// A task of the day with the player's progress.
struct LiveTask {
    Value row;
    int32_t done = 0, needed = 0;  // how often the player has done it, and how often he has to
    int32_t key() const { return row.i("id"); }
    bool isDone() const { return done >= needed; }
};
std::vector<LiveTask> tasksOf(const Liveness& liveness) {
    std::vector<LiveTask> tasks;
    for (const Value& row : table("active_info")["active"].items()) {
        int32_t done = countOf(liveness.tasks, row.i("id")), needed = row.i("times", 1);
        bool isFinished = done < 0;
        tasks.push_back({row, isFinished ? needed : done, needed});
    }
    return tasks;
}

// Keeps the player's liveness (活跃度) of today: the points that he gets for tasks, and the chests that he can open
// with them. On a new server the window opens by itself when he can open a chest.
class HuoYueControl : public BaseControl {
public:
    HuoYueControl() {
        reply(askLiveness, *this, &HuoYueControl::livenessCame);
        reply(Events::receivePrestigeTaskAward, [this] { sendPrestigeData(); });
        addEvent(Events::renturnchangetranlvl, &HuoYueControl::reborn);
    }
    void start() override { sendPrestigeData(); }
    void sendPrestigeData() { con.Send(askLiveness); }

    // Whether the player can open a chest.
    bool canOpenChest() const {
        return any(liveness.chests, [](const Liveness::Count& chest) { return chest.count == Liveness::Claimable; });
    }
    Liveness liveness{};

private:
    void livenessCame(const Liveness& state) {
        bool hadChest = canOpenChest();
        liveness = state;
        SendEvent(Events::uprichanghuodong_gantan);
        bool isNewServer = DateUtil::kfDayNum() + 1 <= table("active_info").i("yindao_day");
        if (!hadChest && isNewServer) showChest();
    }
    // Opens the window as soon as it disturbs nothing, unless the player has opened the chest in the meantime.
    void showChest() {
        if (canOpenChest()) offerWindow(&HuoYueControl::showChest);
    }
    // Called when the client has got the number of the player's rebirths. The window also opens by itself when the
    // player reaches a certain number of them. The first message after the login isn't a new rebirth.
    void reborn() {
        int32_t rebirths = myself().trangeLvl, before = rebirths_;
        rebirths_ = rebirths;
        bool isReborn = before >= 0 && before != rebirths;
        int32_t shownAt = table("active_info").i("yindao_lvl") % 1000;  // the last digits of a level are its rebirths
        if (isReborn && rebirths == shownAt) show();
    }
    void show() { offerWindow(&HuoYueControl::show); }
    // Opens the window if nothing else needs the screen. Otherwise takeTurn() calls `again` as soon as there is room
    // for it.
    void offerWindow(void (HuoYueControl::*again)()) {
        if (UIopenManager::isOpen("huoyuedu") || !takeTurn(Turn::Offer, then(again))) return;
        if (SystemOpen::PageOpen("huoyuedu", 0, Silently)) UIopenManager::Open({"huoyuedu", 0, MenuParams::OPEN});
    }

    int32_t rebirths_ = -1;  // -1 until the first message about them
};

// A row in the list of the day's tasks.
struct HuoYueitemView : huoyuedu_listUI {
    std::string link;  // leads to the place of the task
    HuoYueitemView() {
        click(goThereButton, [this] { Prompts::exeStr(link); });
    }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        huoyuedu_listUI::dataSource(record);
        Value row =
            Value::object({{"tips", record["name"]}, {"active", record["awadNum"]}, {"npc", record["flydesc"]}});
        dataSource(LiveTask{row, record.i("currNum"), record.i("maxNum")});
    }
    void dataSource(const LiveTask& task) {
        link = task.row.s("npc");
        nameLabel.text(task.row.s("tips"));
        pointsLabel.text("+" + task.row.s("active"));
        progressLabel.text(std::to_string(task.done) + "/" + std::to_string(task.needed));
        progressLabel.color(task.isDone() ? 0x90FAB3 : 0xEA5F58);
        showIf(!task.isDone() && !link.empty(), goThereButton);
        showIf(task.isDone(), doneLabel);
    }
};

// The first tab of the liveness window: the tasks of the day, and up to five chests for the points that they bring.
class HuoyueMubiaoView : public huoyuedu_mubiaoUI {
public:
    // Shows the chests with the points that they need. A tap selects a chest, and the button opens the selected one.
    HuoyueMubiaoView() {
        rewards_.targetObj(580, 444);
        // The layout has five chests. If the table has fewer of them, the others are hidden.
        const Value& chests = table("active_info")["award"];
        lastChest_ = static_cast<int>(std::min(chests.size(), chestImage.size())) - 1;
        mostPoints_ = chests[lastChest_].d("active", 100);
        for (size_t i = 0; i < chestImage.size(); ++i) {
            auto chest = static_cast<int64_t>(i);
            showIf(chest <= lastChest_, *chestImage[i], *chestPoints[i]);
            chestPoints[i]->text(chests[chest].s("active"));
            // The chest that the player has tapped stays selected, also when another one can be opened.
            click(*chestImage[i], [this, chest] {
                isChosenByPlayer_ = true;
                select(static_cast<int>(chest));
            });
        }
        click(claimButton, [this] { SendEvent(Events::receivePrestigeTaskAward, selected_); });
        addEvent(Events::uprichanghuodong_gantan, &HuoyueMubiaoView::redraw);
    }
    void dataSource(const Value&) override {
        redraw();
        session<HuoYueControl>().sendPrestigeData();
    }
    void startOver() override {
        isChosenByPlayer_ = false;
        selected_ = 0;
    }

private:
    void redraw() {
        liveness_ = session<HuoYueControl>().liveness;
        showTasks();
        todayLabel.text(std::to_string(liveness_.huoyue));
        Tween::to(pointsBar, .2, {.value = std::min(liveness_.huoyue / mostPoints_, 1.)});
        // The chest that the player has chosen stays selected until he has opened it.
        if (countOf(liveness_.chests, selected_) == Liveness::Opened) isChosenByPlayer_ = false;
        select(isChosenByPlayer_ ? selected_ : nextChest());
    }
    void showTasks() {
        std::vector<LiveTask> tasks = tasksOf(liveness_);
        sortBy(tasks, [](const LiveTask& task) { return std::pair(task.isDone(), task.row.i("sort")); });
        list.array<HuoYueitemView>(std::move(tasks));
    }
    // The index of the chest that is selected automatically: the first one that the player can open. If there is none,
    // the selection stays. When all other chests are open, it is the last one.
    int nextChest() const {
        for (int chest = 0; chest <= lastChest_; ++chest)
            if (countOf(liveness_.chests, chest) == Liveness::Claimable) return chest;
        auto opened = std::ranges::count(liveness_.chests, int32_t{Liveness::Opened}, &Liveness::Count::count);
        return opened >= lastChest_ ? lastChest_ : selected_;
    }
    // Marks a chest, and shows its rewards.
    void select(int chest) {
        selected_ = chest;
        for (int i = 0; i < static_cast<int>(chestImage.size()); ++i)
            chestImage[static_cast<size_t>(i)]->index(frameOf(countOf(liveness_.chests, i), i == chest));
        const Value& row = table("active_info")["award"][chest];
        setAwaditem(rewards_, row["award_item"], row["award_num"]);
        showReward(countOf(liveness_.chests, chest), claimButton, openedImage);
    }
    // The frame of a chest's picture, by the state of the chest.
    static int frameOf(int32_t state, bool isSelected) {
        enum Frame { Locked, LockedSelected, CanBeOpened, Open, OpenSelected };
        if (state == Liveness::Claimable) return CanBeOpened;
        if (state == Liveness::Opened) return isSelected ? OpenSelected : Open;
        return isSelected ? LockedSelected : Locked;
    }

    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardsPlace, 5, 1);
    Liveness liveness_{};
    double mostPoints_ = 100;           // the points for the last chest
    int lastChest_ = 0, selected_ = 0;  // the indexes of chests
    bool isChosenByPlayer_ = false;     // otherwise the next chest is selected automatically
};

// A battle or another activity that takes place today, with its row in the table "activity".
struct Scheduled {
    int32_t id;
    Value row;
    DateUtil::Window state;
};

std::string pictureUrl(const std::string& name) {
    return name.empty() ? "" : UrlManager::iconURL + "meirihuodong/" + name + ".jpg";
}

struct MeiRiHuoDongList : meirihuodong_huodongUI {
    UILoader& picture = add<UILoader>();

    MeiRiHuoDongList() { picture.setPosition(12, 15); }
    // Scripts fill the row with a record of their own.
    void dataSource(const Value& record) override {
        meirihuodong_huodongUI::dataSource(record);
        int state = std::clamp(record.i("isopen"), int{DateUtil::Running}, int{DateUtil::Over});
        dataSource(Scheduled{0, record, static_cast<DateUtil::Window>(state)});
    }
    // Shows an activity with its time. The colour says whether the activity is running, coming or over.
    void dataSource(const Scheduled& event) {
        constexpr uint32_t colours[] = {0x23DD69, 0xF5C466, 0xE5E2CF};  // running, coming, over
        picture.load(pictureUrl(event.row.s("list_img")));
        nameLabel.text(event.row.s("name"));
        timeLabel.text(event.row.s("show_time"));
        timeLabel.color(colours[event.state]);
        bool isRunning = event.state == DateUtil::Running;
        showIf(isRunning, runningLabel);
        showIf(!isRunning, stateLabel);
        stateLabel.text(event.state == DateUtil::Coming ? "未开启" : "已结束");
        stateLabel.color(colours[event.state]);
        gray(event.state == DateUtil::Over);
    }
};

// The second tab of the liveness window: the activities of today with their times.
class MeirihuoView : public meirihuodong_richangUI {
public:
    MeirihuoView() {
        rewards_.targetObj(590, 424);
        picture_.setPosition(600, 62);
        list.selectHandler(then(&MeirihuoView::showEvent));
        click(joinButton, [this] {
            if (auto* event = list.selectedItem<Scheduled>()) session<GameStatic>().sendes(event->row);
        });
        // When an activity begins or ends, the list is drawn again. The selected row stays selected.
        follow(*this, statesOfAll).tell([this](uint64_t) { setData(); });
    }
    void startOver() override { list.selectedIndex(-1); }
    void setData() {
        std::vector<Scheduled> today;
        for (const Value::Field& event : table("activity").fields())
            if (DateUtil::isOnToday(event.value)) today.push_back({event.key.i(), event.value, stateOf(event.value)});
        sortBy(today,
               [](const Scheduled& event) { return std::pair(int{event.state}, event.row["open_time"][0].i()); });
        showIf(today.empty(), noEventImage);
        showIf(!today.empty(), joinButton, nameLabel, descriptionLabel, rewardsCaption, rewards_);
        list.array<MeiRiHuoDongList>(std::move(today));
        list.keep();
    }

private:
    static DateUtil::Window stateOf(const Value& row) {
        return DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i());
    }
    // The states of all activities in one number. It changes whenever an activity begins or ends.
    static uint64_t statesOfAll() {
        constexpr uint64_t statesOfEvent = 3;
        uint64_t states = 0;
        for (const auto& [name, row] : table("activity").fields())
            states = states * statesOfEvent + static_cast<uint64_t>(stateOf(row));
        return states;
    }
    // Shows the details of an activity.
    void showEvent(int index) {
        auto* event = list.getItem<Scheduled>(index);
        if (!event) return;
        SendEvent(Events::refreshActivityInfo, event->row);
        picture_.load(pictureUrl(event->row.s("info_img")));
        nameLabel.text(event->row.s("name"));
        descriptionLabel.text(event->row.s("desc"));
        setAwaditem(rewards_, event->row["award"], Value());
        showIf(!event->row["award"].isNull(), rewardsCaption, rewards_);
        joinButton.disabled(event->state != DateUtil::Running);
    }

    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardsPlace, 4, 1);
    UILoader& picture_ = add<UILoader>();
};

// The window of the liveness (活跃度), with tabs for the day, the week and the battle pass.
class HuoYueView : public huoyueduUI {
public:
    HuoYueView() {
        tabs_.additem(goalsTab, tasks_);
        tabs_.additem(todayTab, events_);
        tabs_.additem(weekTab, "XinZhouChangView");
        tabs_.additem(passTab, "ZhanLingView");
    }
    void opened() override { tabs_.setindex(index, true); }

private:
    enum Tab { Tasks, Today, Week, Pass };
    void showTab(int tab) {
        if (tab == Today) {
            events_.setData();
            SendEvent(Events::UPDATE_HUODONG_PROMPT);
        } else if (tab >= Tasks) tabs_.getSelectComponent()->dataSource(Value());
    }

    HuoyueMubiaoView& tasks_ = add<HuoyueMubiaoView>();
    MeirihuoView& events_ = add<MeirihuoView>();
    TabPane& tabs_ = addOver<TabPane>(page, then(&HuoYueView::showTab));
};

const Registered<HuoYueView> huoyuedu("huoyuedu");
const Registered<HuoyueMubiaoView, MeirihuoView> livenessPages;
const Controller<HuoYueControl> livenessControl;
// The list of tasks on the main screen shows how many tasks of the day are done.
const Goal ofToday(TaskDataManager::Task_MeiRi, [] {
    std::vector<LiveTask> tasks = tasksOf(session<HuoYueControl>().liveness);
    auto done = std::ranges::count_if(tasks, &LiveTask::isDone);
    return std::optional(GoalState{static_cast<int32_t>(done), static_cast<int32_t>(tasks.size())});
});
const RedDot chests("huoyuedu", [] { return session<HuoYueControl>().canOpenChest(); });

// For scripts.
const Offer<&HuoYueControl::sendPrestigeData, &MeirihuoView::setData> livenessForScripts;
const OfferAs chestWaits[] = {{"HuoYueControl.view", Told{[] { return &session<HuoYueView>(); }}},
                              {"HuoYueControl.huoyueTishi", Told{&HuoYueControl::canOpenChest}},
                              // Returns whether a chest can be opened. Scripts can pass their own record of the chests;
                              // without it the game uses its own.
                              {"HuoyueGan.huoyueGanBoo",
                               [](Value ownCounts) {
                                   if (ownCounts.isNull()) return session<HuoYueControl>().canOpenChest();
                                   return any(ownCounts["awadNumDic"].fields(), [](const Value::Field& chest) {
                                       return chest.value.i() == Liveness::Claimable;
                                   });
                               },
                               nullptr}};
struct HuoYueduData {
    int32_t huoyue = 0;
    Value taskNumDic = Value::object({}), awadNumDic = taskNumDic;
};
const OfferRecord<HuoYueduData> countsOfScripts;
const ScriptDetails ofEvents({"refreshActivityInfo"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[0], [](ScriptObject& event, int) {
        Value times = toValue(event.get("open_time"));
        event.set("otime", times[0].i());
        event.set("gonggao", event.get("act_begin_announce"));
        event.set("isopen", int{DateUtil::activityIsEnd(times[0].i(), times[1].i())});
    });
});

}  // namespace
