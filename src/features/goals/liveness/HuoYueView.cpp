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

struct LiveTask {
    Value row;
    int32_t done = 0, needed = 0;
    int32_t key() const { return row.i("id"); }
    bool isDone() const { return done >= needed; }
};
std::vector<LiveTask> tasksOf(const Liveness& now) {
    std::vector<LiveTask> tasks;
    for (const Value& row : table("active_info")["active"].items()) {
        int32_t done = countOf(now.tasks, row.i("id")), needed = row.i("times", 1);
        tasks.push_back({row, done < 0 ? needed : done, needed});
    }
    return tasks;
}

// What the player has done today, from the start of the session on.
class HuoYueControl : public BaseControl {
public:
    HuoYueControl() {
        reply(askLiveness, *this, &HuoYueControl::livenessCame);
        reply(Events::receivePrestigeTaskAward, [this] { sendPrestigeData(); });
        addEvent(Events::renturnchangetranlvl, &HuoYueControl::reborn);
    }
    void start() override { sendPrestigeData(); }
    void sendPrestigeData() { con.Send(askLiveness); }

    bool huoyueTishi() const {
        return any(now.chests, [](const Liveness::Count& chest) { return chest.count == Liveness::Claimable; });
    }
    Liveness now{};

private:
    // In the first days a chest that can be opened shows itself, once.
    void livenessCame(const Liveness& liveness) {
        bool wasTold = huoyueTishi();
        now = liveness;
        SendEvent(Events::uprichanghuodong_gantan);
        bool isNew = DateUtil::kfDayNum() + 1 <= table("active_info").i("yindao_day");
        if (!wasTold && isNew) showChest();
    }
    void showChest() {
        if (huoyueTishi()) offer(&HuoYueControl::showChest);
    }
    // At one of his rebirths it is shown as well. What he has when he comes isn't gained.
    void reborn() {
        int32_t now = myself().trangeLvl, before = std::exchange(rebirths_, now);
        if (before >= 0 && before != now && now == table("active_info").i("yindao_lvl") % 1000) show();
    }
    void show() { offer(&HuoYueControl::show); }
    void offer(void (HuoYueControl::*again)()) {
        if (UIopenManager::isOpen("huoyuedu") || !takeTurn(Turn::Offer, then(again))) return;
        if (SystemOpen::PageOpen("huoyuedu", 0, Silently)) UIopenManager::Open({"huoyuedu", 0, MenuParams::OPEN});
    }

    int32_t rebirths_ = -1;
};

struct HuoYueitemView : huoyuedu_listUI {
    std::string way;
    HuoYueitemView() {
        click(but_qw, [this] { Prompts::exeStr(way); });
    }
    void dataSource(const Value& told) override {
        huoyuedu_listUI::dataSource(told);
        Value row = Value::object({{"tips", told["name"]}, {"active", told["awadNum"]}, {"npc", told["flydesc"]}});
        dataSource(LiveTask{row, told.i("currNum"), told.i("maxNum")});
    }
    void dataSource(const LiveTask& task) {
        way = task.row.s("npc");
        lab_shijian.text(task.row.s("tips"));
        lab_huoyue.text("+" + task.row.s("active"));
        lab_shuzi.text(std::to_string(task.done) + "/" + std::to_string(task.needed));
        lab_shuzi.color(task.isDone() ? 0x90FAB3 : 0xEA5F58);
        showIf(!task.isDone() && !way.empty(), but_qw);
        showIf(task.isDone(), lab_yiwancheng);
    }
};

// The tasks of the day, and up to five chests for the points that they bring.
class HuoyueMubiaoView : public huoyuedu_mubiaoUI {
public:
    HuoyueMubiaoView() {
        awards_.targetObj(580, 444);
        const Value& chests = table("active_info")["award"];
        last_ = static_cast<int>(std::min(chests.size(), clip_.size())) - 1;
        most_ = chests[last_].d("active", 100);
        for (size_t i = 0; i < clip_.size(); ++i) {
            showIf(std::cmp_less_equal(i, last_), *clip_[i], *lab_[i]);
            lab_[i]->text(chests[static_cast<int64_t>(i)].s("active"));
            click(*clip_[i], [this, chest = static_cast<int64_t>(i)] {
                isChosen_ = true;
                select(static_cast<int>(chest));
            });
        }
        click(btn_lingqu, [this] { SendEvent(Events::receivePrestigeTaskAward, selected_); });
        addEvent(Events::uprichanghuodong_gantan, &HuoyueMubiaoView::redraw);
    }
    void dataSource(const Value&) override {
        redraw();
        session<HuoYueControl>().sendPrestigeData();
    }
    void startOver() override {
        isChosen_ = false;
        selected_ = 0;
    }

private:
    void redraw() {
        now_ = session<HuoYueControl>().now;
        showTasks();
        lab_dq.text(std::to_string(now_.huoyue));
        Tween::to(pro_huoyue, .2, {.value = std::min(now_.huoyue / most_, 1.)});
        isChosen_ &= countOf(now_.chests, selected_) != Liveness::Opened;
        select(isChosen_ ? selected_ : next());
    }
    void showTasks() {
        std::vector<LiveTask> tasks = tasksOf(now_);
        sortBy(tasks, [](const LiveTask& task) { return std::pair(task.isDone(), task.row.i("sort")); });
        list.array<HuoYueitemView>(std::move(tasks));
    }
    // What can be opened, or the last one when only that is left.
    int next() const {
        for (int chest = 0; chest <= last_; ++chest)
            if (countOf(now_.chests, chest) == Liveness::Claimable) return chest;
        auto opened = std::ranges::count(now_.chests, int32_t{Liveness::Opened}, &Liveness::Count::count);
        return opened >= last_ ? last_ : selected_;
    }
    void select(int chest) {
        enum Frame { Locked, LockedChosen, Due, Open, OpenChosen };
        selected_ = chest;
        for (int i = 0; i < static_cast<int>(clip_.size()); ++i) {
            int32_t state = countOf(now_.chests, i);
            clip_[static_cast<size_t>(i)]->index(state == Liveness::Claimable ? int{Due}
                                                 : state == Liveness::Opened  ? Open + (i == chest)
                                                                              : Locked + (i == chest));
        }
        const Value& row = table("active_info")["award"][chest];
        setAwaditem(awards_, row["award_item"], row["award_num"]);
        showReward(countOf(now_.chests, chest), btn_lingqu, ykq);
    }

    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 5, 1);
    Liveness now_{};
    double most_ = 100;
    int last_ = 0, selected_ = 0;  // chests
    bool isChosen_ = false;        // by the player
};

struct Scheduled {
    int32_t id;
    Value row;
    DateUtil::Window state;
};

std::string pictureOf(const std::string& name) {
    return name.empty() ? "" : UrlManager::iconURL + "meirihuodong/" + name + ".jpg";
}

struct MeiRiHuoDongList : meirihuodong_huodongUI {
    UILoader& picture = add<UILoader>();

    MeiRiHuoDongList() { picture.setPosition(12, 15); }
    void dataSource(const Value& told) override {
        meirihuodong_huodongUI::dataSource(told);
        int state = std::clamp(told.i("isopen"), int{DateUtil::Running}, int{DateUtil::Over});
        dataSource(Scheduled{0, told, static_cast<DateUtil::Window>(state)});
    }
    void dataSource(const Scheduled& event) {
        picture.load(pictureOf(event.row.s("list_img")));
        constexpr uint32_t colours[] = {0x23DD69, 0xF5C466, 0xE5E2CF};
        lab_name.text(event.row.s("name"));
        lab_shijian.text(event.row.s("show_time"));
        lab_shijian.color(colours[event.state]);
        bool isRunning = event.state == DateUtil::Running;
        showIf(isRunning, img_jxz);
        showIf(!isRunning, lab_zt);
        lab_zt.text(event.state == DateUtil::Coming ? "未开启" : "已结束");
        lab_zt.color(colours[event.state]);
        gray(event.state == DateUtil::Over);
    }
};

// What takes place today, and when.
class MeirihuoView : public meirihuodong_richangUI {
public:
    MeirihuoView() {
        awards_.targetObj(590, 424);
        picture_.setPosition(600, 62);
        list.selectHandler(then(&MeirihuoView::refreshinfo));
        click(btn_join, [this] {
            if (auto* event = list.selectedItem<Scheduled>()) session<GameStatic>().sendes(event->row);
        });
        // The player goes on looking at the same event while others begin and end.
        follow(*this, states).tell([this](uint64_t) { setData(); });
    }
    void startOver() override { list.selectedIndex(-1); }
    void setData() {
        std::vector<Scheduled> today;
        for (const Value::Field& event : table("activity").fields())
            if (DateUtil::isOnToday(event.value)) today.push_back({event.key.i(), event.value, stateOf(event.value)});
        sortBy(today,
               [](const Scheduled& event) { return std::pair(int{event.state}, event.row["open_time"][0].i()); });
        showIf(today.empty(), zanwu);
        showIf(!today.empty(), btn_join, lab_name, lab_desc, lab_jl, awards_);
        list.array<MeiRiHuoDongList>(std::move(today));
        list.keep();
    }

private:
    static DateUtil::Window stateOf(const Value& row) {
        return DateUtil::activityIsEnd(row["open_time"][0].i(), row["open_time"][1].i());
    }
    // Another number whenever one begins or ends.
    static uint64_t states() {
        uint64_t all = 0;
        for (const auto& [name, row] : table("activity").fields()) all = all * 3 + static_cast<uint64_t>(stateOf(row));
        return all;
    }
    void refreshinfo(int index) {
        auto* event = list.getItem<Scheduled>(index);
        if (!event) return;
        SendEvent(Events::refreshActivityInfo, event->row);
        picture_.load(pictureOf(event->row.s("info_img")));
        lab_name.text(event->row.s("name"));
        lab_desc.text(event->row.s("desc"));
        setAwaditem(awards_, event->row["award"], Value());
        showIf(!event->row["award"].isNull(), lab_jl, awards_);
        btn_join.disabled(event->state != DateUtil::Running);
    }

    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 4, 1);
    UILoader& picture_ = add<UILoader>();
};

class HuoYueView : public huoyueduUI {
public:
    HuoYueView() {
        tabs_.additem(but_huoyue, tasks_);
        tabs_.additem(btn_meiri, events_);
        tabs_.additem(btn_zhouchang, "XinZhouChangView");
        tabs_.additem(btn_zhanling, "ZhanLingView");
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
const Goal ofToday(TaskDataManager::Task_MeiRi, [] {
    std::vector<LiveTask> tasks = tasksOf(session<HuoYueControl>().now);
    auto done = std::ranges::count_if(tasks, &LiveTask::isDone);
    return std::optional(GoalState{static_cast<int32_t>(done), static_cast<int32_t>(tasks.size())});
});
const RedDot chests("huoyuedu", [] { return session<HuoYueControl>().huoyueTishi(); });

// For scripts.
const Offer<&HuoYueControl::sendPrestigeData, &MeirihuoView::setData> livenessForScripts;
const OfferAs chestWaits[] = {{"HuoYueControl.view", Told{[] { return &session<HuoYueView>(); }}},
                              {"HuoYueControl.huoyueTishi", Told{&HuoYueControl::huoyueTishi}},
                              {"HuoyueGan.huoyueGanBoo",
                               [](Value theirs) {  // they may keep the counts themselves
                                   if (theirs.isNull()) return session<HuoYueControl>().huoyueTishi();
                                   return any(theirs["awadNumDic"].fields(), [](const Value::Field& chest) {
                                       return chest.value.i() == Liveness::Claimable;
                                   });
                               },
                               nullptr}};
struct HuoYueduData {
    int32_t huoyue = 0;
    Value taskNumDic = Value::object({}), awadNumDic = taskNumDic;
};
const OfferRecord<HuoYueduData> countsOfTheirs;
const ScriptDetails ofEvents({"refreshActivityInfo"}, [](const ScriptArgs& values) {
    ScriptDetails::each(values[0], [](ScriptObject& event, int) {
        Value times = toValue(event.get("open_time"));
        event.set("otime", times[0].i());
        event.set("gonggao", event.get("act_begin_announce"));
        event.set("isopen", int{DateUtil::activityIsEnd(times[0].i(), times[1].i())});
    });
});

}  // namespace
