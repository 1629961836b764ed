#include "ChouChangListItemUI.h"
#include "features/bosses/hub/BossTiaoZhanMangeS.h"
#include "features/goals/liveness/events.h"
#include "features/goals/liveness/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/Period.h"
#include "gamedata/Prompts.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/panels/rules.h"
#include "screens/whyDear.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "tijiaozhuangbeiUI.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"
#include "zhouchang_listUI.h"
#include "zhouchangUI.h"

namespace {

// The player's progress with the challenges of the week (周常). A challenge has a few tasks and a reward, which the
// player can take several times: each step needs more finished tasks.
class ZhouChangControls : public BaseControl {
public:
    // The state of a step's reward: too few finished tasks, claimable, taken.
    enum Step { OutOfReach = -1, Reached, Taken };

    ZhouChangControls() {
        reply(listWeeklyChallenges, *this, &ZhouChangControls::came);
        reply(claimWeeklyStep, [this] { sendZhouInfo(); });
        reply(handInForWeek, [this] {
            Alert("提交成功");
            sendZhouInfo();
        });
        // Asks the server for the whole list of weekly challenges, because its messages about progress don't say what
        // has changed.
        reply({newWeeklyProgress, weeklyTaskDone}, [this] { sendZhouInfo(); });
        reply(newWeeklyProgress, [] { SendEvent(Events::youshangshowgantan, "zhouchang", true); });
    }
    void start() override { sendZhouInfo(); }
    void sendZhouInfo() { con.Send(listWeeklyChallenges); }
    void sendZhouAward(int32_t entry, int32_t step) { con.Send(claimWeeklyStep, entry, step); }
    void sendTijiao(int32_t entry, int32_t task, const std::vector<OwnSlot>& pieces) {
        con.Send(handInForWeek, entry, task, pieces);
    }

    // Returns this week's challenges as rows of a table.
    static const Value& getData() { return Period::rows(table("achievement"), DateUtil::Mydays()); }
    // Returns how often the player has done a task. `entry` is the index of the challenge, `task` the index of the task
    // in this challenge.
    int32_t done(int32_t entry, int32_t task) const {
        int64_t times = getlistItem(entry, task).value_or(WeekState::Task{}).wnum;
        bool isFinished = times < 0;
        if (isFinished) return getData()[entry]["info"][task].i("amount");
        return static_cast<int32_t>(std::min<int64_t>(times, INT32_MAX));
    }
    int32_t step(int32_t entry, int32_t step) const {
        auto known = getAwardlistItem(entry, step);
        if (!known) return OutOfReach;
        return known->state == Reached ? Reached : Taken;
    }
    // getlistItem() returns the state of a task, and getAwardlistItem() that of a step, as the server has sent it. The
    // result is empty if the server has sent nothing about it.
    std::optional<WeekState::Task> getlistItem(int32_t entry, int32_t task) const {
        for (const auto& challenge : ZhouData.list)
            for (const auto& known : challenge.tasks)
                if (challenge.entry == entry && known.index == task) return known;
        return {};
    }
    std::optional<WeekState::Step> getAwardlistItem(int32_t entry, int32_t step) const {
        for (const auto& challenge : ZhouData.awardList)
            for (const auto& known : challenge.steps)
                if (challenge.entry == entry && known.wnum == step) return known;
        return {};
    }
    // The step whose reward the player can take now: the number of finished tasks that it needs. Null if there is none.
    const Value* claimableStep(int32_t entry) const {
        for (const Value& needed : getData()[entry]["award_count"].items())
            if (step(entry, needed.i()) == Reached) return &needed;
        return nullptr;
    }

    bool zhouTishi = false;           // the player can take a reward
    int32_t wanums = 0, maxnums = 0;  // the number of finished tasks, and of all tasks
    WeekState ZhouData{};

private:
    void came(const WeekState& state) {
        ZhouData = state;
        count();
        SendEvent(Events::sendzhouchang_infos);
        SendEvent(Events::zhouchang_gantanhao);
        SendEvent(Events::uprichanghuodong_gantan);
    }
    // Counts the tasks of all challenges and those that are finished. It also finds out whether the player can take a
    // reward.
    void count() {
        zhouTishi = false;
        wanums = maxnums = 0;
        int32_t challenges = static_cast<int32_t>(getData().size());
        for (int32_t challenge = 0; challenge < challenges; ++challenge) {
            if (claimableStep(challenge)) zhouTishi = true;
            const Value& tasks = getData()[challenge]["info"];
            int32_t taskCount = static_cast<int32_t>(tasks.size());
            maxnums += taskCount;
            for (int32_t task = 0; task < taskCount; ++task) {
                bool isFinished = done(challenge, task) >= tasks[task].i("amount");
                if (isFinished) ++wanums;
            }
        }
    }
};

const Refusal weeks(Silent, {listWeeklyChallenges});

const RedDot weekWaits("huoyuedu", 2, [] { return session<ZhouChangControls>().zhouTishi; });
const Controller<ZhouChangControls> zhouChangControls;

// A task of a challenge with the player's progress. Scripts use the names of the fields.
struct WeekTask {
    Value data;
    int32_t daIndex, index;  // the index of the challenge, and that of the task in it
    int32_t currnum;         // how often the player has done it
    RowKey key() const { return std::pair(daIndex, index); }
    int32_t missing() const { return std::max(0, data.i("amount") - currnum); }
};

// The window in which the player chooses pieces of equipment from his bag and hands them in for a task.
class ZhouChengTiJiaoView : public tijiaozhuangbeiUI {
public:
    // The player taps pieces of equipment to select them, and hands them in with the button.
    ZhouChengTiJiaoView() {
        items_.showTips = false;
        items_.showJiantou = false;
        items_.setClickhander(then(&ZhouChengTiJiaoView::toggle));
        click(submitButton, &ZhouChengTiJiaoView::submit);
        click(closeButton, [this] { close(); });
        redrawOn(Events::eqdata_update, &ZhouChengTiJiaoView::list);
        // The window closes when a new week with other tasks has begun.
        addEvent(Events::sendzhouchang_infos, [this] {
            const Value& present = ZhouChangControls::getData()[task_.daIndex]["info"][task_.index];
            if (present != task_.data) close();
        });
    }
    void setData(const WeekTask& task) {
        task_ = task;
        items_.untick();
        popup();
        list();
    }

private:
    // Lists the pieces that the task accepts.
    void list() {
        std::vector<Hooks::Item> pieces;
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (isAccepted(item)) pieces.push_back(item);
        showIf(pieces.empty(), noneLabel);
        items_.setData(pieces);
    }
    // The task accepts common equipment of a certain level. Equipment for special parts of the body and equipment of
    // heroes isn't accepted.
    bool isAccepted(const Hooks::Item& item) const {
        constexpr int32_t lastUsualPart = 11, firstOtherType = 100;
        auto equip = std::dynamic_pointer_cast<const EquipVO>(item);
        bool isUsual = equip && equip->part <= lastUsualPart && equip->type < firstOtherType;
        return isUsual && equip->uselvl == task_.data.i("value");
    }
    std::vector<OwnSlot> chosen() {
        std::vector<OwnSlot> pieces;
        for (const ListItem& cell : items_.getDataArr())
            if (cell.data && cell.select) pieces.push_back(*cell.data);
        return pieces;
    }
    void toggle(ListItem* cell) {
        if (!cell->data) return;
        bool hasEnough = std::ssize(chosen()) >= task_.missing();
        if (!cell->select && hasEnough) return Alert("已达到提交最大数量");
        cell->select = !cell->select;
        items_.itemrefresh(cell->index);
    }
    // Asks the player for confirmation before he hands in the pieces, because he doesn't get them back.
    void submit() {
        constexpr int32_t chooseFirst = 215216;
        auto pieces = chosen();
        if (pieces.empty()) return alertLanguage(chooseFirst);
        Order handIn{&ZhouChengTiJiaoView::send, task_.daIndex, task_.index, pieces};
        MessageAlert({handingIn, pieces, handIn}, {.cancel = true});
    }
    static Asking handingIn(const std::vector<OwnSlot>& pieces, const Order& handIn) {
        constexpr int32_t askToGiveAway = 215206;
        return Deal{.things = pieces}.asking(language(askToGiveAway), handIn);
    }
    static void send(int32_t entry, int32_t task, const std::vector<OwnSlot>& pieces) {
        session<ZhouChangControls>().sendTijiao(entry, task, pieces);
        session<ZhouChengTiJiaoView>().close();
    }

    WeekTask task_{};
    ListItemPanel& items_ =
        addOver<ListItemPanel>(itemsPlace, "zhoutijiao", ListItemPanel::Look{.row = 7, .col = 3, .listY = 3.2});
};

// A row in the list of a challenge's tasks.
struct XinZhouChangListItem : zhouchang_listUI {
    WeekTask task{};

    XinZhouChangListItem() { click(goThereButton, &XinZhouChangListItem::go); }
    void dataSource(const WeekTask& shown) {
        task = shown;
        bool isDone = !task.missing();
        goalLabel.text(task.data.s("desc"));
        progressLabel.text(std::to_string(task.currnum) + "/" + task.data.s("amount"));
        progressLabel.color(isDone ? Color::GREEN : Color::RED);
        showIf(isDone, doneLabel);
        showIf(!isDone, goThereButton);
    }
    // Leads the player to the place of the task. Some tasks open a window instead.
    void go() {
        enum Kind { KillBosses = 6, HandInEquipment = 40 };
        const std::string link = task.data.s("qianwang");
        int32_t kind = task.data.i("child");
        if (kind == HandInEquipment) session<ZhouChengTiJiaoView>().setData(task);
        else if (kind == KillBosses) session<BossTiaoZhanMangeS>().openYongZhe(split(link, ','));
        else Prompts::exeStr(link);
    }
};

struct Challenge {
    Value data;
    int32_t index;
};

// A challenge of the week with its tasks and its reward.
class ZhouChangListItem : public ChouChangListItemUI {
public:
    ZhouChangListItem() {
        rewards_.scale(.86);
        rewards_.targetObj(8, 320);
        click(claimButton, [this] {
            const Value* step = control_.claimableStep(index_);
            if (step) control_.sendZhouAward(index_, step->i());
        });
    }
    // Shows a challenge with its tasks, and whether the player can take the reward now, later, or never again.
    void dataSource(const Challenge& challenge) {
        const Value& row = challenge.data;
        index_ = challenge.index;
        nameLabel.text(row.s("name"));
        rewardHint.text(row.s("award_miaoshu"));
        setAwaditem(rewards_, row["award_item"], row["award_num"]);
        showTasks(row["info"]);
        // The reward can be taken several times: once for each step. After the last step there is nothing more to take.
        const Value& steps = row["award_count"];
        bool canClaim = control_.claimableStep(index_);
        bool hasTakenLast = steps.size() && control_.step(index_, steps.items().back().i()) == ZhouChangControls::Taken;
        bool isOver = !canClaim && hasTakenLast;
        showIf(canClaim, claimButton);
        showIf(isOver, allClaimedLabel);
        showIf(!canClaim && !isOver, notYetLabel);
        ObjFilterUtil::showEffect(claimButton, canClaim);
    }

private:
    void showTasks(const Value& rows) {
        std::vector<WeekTask> tasks;
        for (const Value& row : rows.items()) {
            auto index = static_cast<int32_t>(tasks.size());
            tasks.push_back({row, index_, index, control_.done(index_, index)});
        }
        sortBy(tasks, [](const WeekTask& task) { return !task.missing(); });
        taskList.array<XinZhouChangListItem>(std::move(tasks));
        taskList.scrollTo(0);
    }

    ZhouChangControls& control_ = session<ZhouChangControls>();
    BaseBoxpanel& rewards_ = addOver<BaseBoxpanel>(rewardsPlace, 5, 1, SlotLook{.offx = 3});
    int32_t index_ = 0;
};

// The third tab of the liveness window: the challenges of the week.
class XinZhouChangView : public zhouchangUI {
public:
    XinZhouChangView() { redrawOn(Events::sendzhouchang_infos, &XinZhouChangView::list); }
    void dataSource(const Value&) override {
        constexpr int32_t daysOfWeek = 7;
        list();
        session<ZhouChangControls>().sendZhouInfo();
        timeLeft_.start(Period::left(daysOfWeek));
    }

private:
    void list() {
        auto& control = session<ZhouChangControls>();
        std::vector<Challenge> challenges;
        for (const Value& row : ZhouChangControls::getData().items())
            challenges.push_back({row, static_cast<int32_t>(challenges.size())});
        challengeList.array<ZhouChangListItem>(std::move(challenges));
        doneCountLabel.fillIn(control.wanums, control.maxnums);
    }

    Countdown timeLeft_{timeLabel, DateUtil::getPeriodTimes_b};
};

const Registered<XinZhouChangView> xinZhouChangView;
const ScriptNews<> countChanged("upzhouchang_numbs", {listWeeklyChallenges, weeklyTaskDone});
using Week = ZhouChangControls;
const Offer<&Week::getData, &Week::getlistItem, &Week::getAwardlistItem, &Week::sendZhouInfo, &Week::sendZhouAward,
            &Week::sendTijiao, &Week::zhouTishi, &Week::wanums, &Week::maxnums, &Week::ZhouData>
    weekForScripts;
const OfferMember handsIn(
    "setData", [](ZhouChengTiJiaoView& view, const WeekTask& task, int32_t) { view.setData(task); }, 0);
const OfferRow<ZhouChangListItem, Challenge> challengeRow;
const OfferRow<XinZhouChangListItem, WeekTask> taskRow;

}  // namespace
