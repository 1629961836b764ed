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

// The challenges of the week: each has a few tasks, and an award that can be taken at several steps.
class ZhouChangControls : public BaseControl {
public:
    enum Step { OutOfReach = -1, Reached, Taken };

    ZhouChangControls() {
        reply(listWeeklyChallenges, *this, &ZhouChangControls::came);
        reply(claimWeeklyStep, [this] { sendZhouInfo(); });
        reply(handInForWeek, [this] {
            Alert("提交成功");
            sendZhouInfo();
        });
        // A task is done, or an award can be had: only the whole list says which.
        reply({newWeeklyProgress, weeklyTaskDone}, [this] { sendZhouInfo(); });
        reply(newWeeklyProgress, [] { SendEvent(Events::youshangshowgantan, "zhouchang", true); });
    }
    void start() override { sendZhouInfo(); }
    void sendZhouInfo() { con.Send(listWeeklyChallenges); }
    void sendZhouAward(int32_t entry, int32_t step) { con.Send(claimWeeklyStep, entry, step); }
    void sendTijiao(int32_t entry, int32_t task, const std::vector<OwnSlot>& pieces) {
        con.Send(handInForWeek, entry, task, pieces);
    }

    // This week's challenges.
    static const Value& getData() { return Period::rows(table("achievement"), DateUtil::Mydays()); }
    int32_t done(int32_t entry, int32_t task) const {
        int64_t times = getlistItem(entry, task).value_or(WeekState::Task{}).wnum;
        return times < 0 ? getData()[entry]["info"][task].i("amount")
                         : static_cast<int32_t>(std::min<int64_t>(times, INT32_MAX));
    }
    int32_t step(int32_t entry, int32_t step) const {
        auto known = getAwardlistItem(entry, step);
        return !known ? OutOfReach : known->state == Reached ? Reached : Taken;
    }
    // What the server has told of a task and of a step.
    std::optional<WeekState::Task> getlistItem(int32_t entry, int32_t task) const {
        for (const auto& known : ZhouData.list)
            for (const auto& one : known.tasks)
                if (known.entry == entry && one.index == task) return one;
        return {};
    }
    std::optional<WeekState::Step> getAwardlistItem(int32_t entry, int32_t step) const {
        for (const auto& known : ZhouData.awardList)
            for (const auto& one : known.steps)
                if (known.entry == entry && one.wnum == step) return one;
        return {};
    }
    // The step that can be taken, or nothing.
    const Value* due(int32_t entry) const {
        for (const Value& wanted : getData()[entry]["award_count"].items())
            if (step(entry, wanted.i()) == Reached) return &wanted;
        return nullptr;
    }

    bool zhouTishi = false;
    int32_t wanums = 0, maxnums = 0;  // tasks that are done, and all
    WeekState ZhouData{};

private:
    void came(const WeekState& state) {
        ZhouData = state;
        count();
        for (EventOf<> news :
             {Events::sendzhouchang_infos, Events::zhouchang_gantanhao, Events::uprichanghuodong_gantan})
            SendEvent(news);
    }
    void count() {
        zhouTishi = false;
        wanums = maxnums = 0;
        int32_t entries = static_cast<int32_t>(getData().size());
        for (int32_t entry = 0; entry < entries; ++entry) {
            zhouTishi |= due(entry) != nullptr;
            const Value& tasks = getData()[entry]["info"];
            for (int32_t task = 0; task < static_cast<int32_t>(tasks.size()); ++task, ++maxnums)
                wanums += done(entry, task) >= tasks[task].i("amount");
        }
    }
};

const Refusal weeks(Silent, {listWeeklyChallenges});

const RedDot weekWaits("huoyuedu", 2, [] { return session<ZhouChangControls>().zhouTishi; });
const Controller<ZhouChangControls> zhouChangControls;

struct WeekTask {
    Value data;
    int32_t daIndex, index;  // of its challenge, and in there
    int32_t currnum;
    RowKey key() const { return std::pair(daIndex, index); }
    int32_t missing() const { return std::max(0, data.i("amount") - currnum); }
};

// Equipment of the bag that a task wants handed in.
class ZhouChengTiJiaoView : public tijiaozhuangbeiUI {
public:
    ZhouChengTiJiaoView() {
        items_.showTips = items_.showJiantou = false;
        items_.setClickhander(then(&ZhouChengTiJiaoView::toggle));
        click(but_goumai, &ZhouChengTiJiaoView::submit);
        click(but_guanbi, [this] { close(); });
        redrawOn(Events::eqdata_update, &ZhouChengTiJiaoView::list);
        addEvent(Events::sendzhouchang_infos, [this] {  // another week has other tasks
            if (ZhouChangControls::getData()[task_.daIndex]["info"][task_.index] != task_.data) close();
        });
    }
    void setData(const WeekTask& task) {
        task_ = task;
        items_.untick();
        popup();
        list();
    }

private:
    static constexpr int32_t lastPart = 11;

    void list() {
        std::vector<Hooks::Item> wanted;
        for (const auto& item : session<ItemDataManager>().itemarr()) {
            auto equip = std::dynamic_pointer_cast<const EquipVO>(item);
            if (equip && equip->part <= lastPart && equip->type < 100 && equip->uselvl == task_.data.i("value"))
                wanted.push_back(item);
        }
        showIf(wanted.empty(), lab_wu);
        items_.setData(wanted);
    }
    std::vector<OwnSlot> chosen() {
        std::vector<OwnSlot> pieces;
        for (const ListItem& cell : items_.getDataArr())
            if (cell.data && cell.select) pieces.push_back(*cell.data);
        return pieces;
    }
    void toggle(ListItem* cell) {
        if (!cell->data) return;
        if (!cell->select && std::ssize(chosen()) >= task_.missing()) return Alert("已达到提交最大数量");
        cell->select = !cell->select;
        items_.itemrefresh(cell->index);
    }
    void submit() {
        auto pieces = chosen();
        if (pieces.empty()) return alertLanguage(215216);
        constexpr int32_t handsOver = 215206;
        Order send{[](int32_t entry, int32_t task, const std::vector<OwnSlot>& pieces) {
                       session<ZhouChangControls>().sendTijiao(entry, task, pieces);
                       session<ZhouChengTiJiaoView>().close();
                   },
                   task_.daIndex, task_.index, pieces};
        auto handing = [](const std::vector<OwnSlot>& pieces, const Order& send) {
            return Deal{.things = pieces}.asking(language(handsOver), send);
        };
        MessageAlert({handing, pieces, send}, {.cancel = true});
    }

    WeekTask task_{};
    ListItemPanel& items_ =
        addOver<ListItemPanel>(gezi, "zhoutijiao", ListItemPanel::Look{.row = 7, .col = 3, .listY = 3.2});
};

struct XinZhouChangListItem : zhouchang_listUI {
    WeekTask task{};

    XinZhouChangListItem() { click(btn_qw, &XinZhouChangListItem::go); }
    void dataSource(const WeekTask& shown) {
        task = shown;
        bool isDone = !task.missing();
        lab_1.text(task.data.s("desc"));
        lab_2.text(std::to_string(task.currnum) + "/" + task.data.s("amount"));
        lab_2.color(isDone ? Color::GREEN : Color::RED);
        showIf(isDone, lab_ywc);
        showIf(!isDone, btn_qw);
    }
    void go() {
        enum Kind { OpensBosses = 6, TakesEquipment = 40 };
        const std::string way = task.data.s("qianwang");
        int32_t kind = task.data.i("child");
        if (kind == TakesEquipment) return session<ZhouChengTiJiaoView>().setData(task);
        if (kind == OpensBosses) return session<BossTiaoZhanMangeS>().openYongZhe(split(way, ','));
        Prompts::exeStr(way);
    }
};

struct Challenge {
    Value data;
    int32_t index;
};

class ZhouChangListItem : public ChouChangListItemUI {
public:
    ZhouChangListItem() {
        awards_.scale(.86);
        awards_.targetObj(8, 320);
        click(btn_lq1, [this] {
            if (const Value* step = control_.due(index_)) control_.sendZhouAward(index_, step->i());
        });
    }
    void dataSource(const Challenge& shown) {
        index_ = shown.index;
        lab_11.text(shown.data.s("name"));
        lab_12.text(shown.data.s("award_miaoshu"));
        setAwaditem(awards_, shown.data["award_item"], shown.data["award_num"]);
        showTasks(shown.data["info"]);
        const Value& steps = shown.data["award_count"];
        bool isDue = control_.due(index_);
        bool isOver =
            !isDue && steps.size() && control_.step(index_, steps.items().back().i()) == ZhouChangControls::Taken;
        showIf(isDue, btn_lq1);
        showIf(isOver, yilingwan);
        showIf(!isDue && !isOver, lab_lq1);
        ObjFilterUtil::showEffect(btn_lq1, isDue);
    }

private:
    void showTasks(const Value& rows) {
        std::vector<WeekTask> tasks;
        for (const Value& row : rows.items()) {
            auto index = static_cast<int32_t>(tasks.size());
            tasks.push_back({row, index_, index, control_.done(index_, index)});
        }
        sortBy(tasks, [](const WeekTask& task) { return !task.missing(); });
        list_team2.array<XinZhouChangListItem>(std::move(tasks));
        list_team2.scrollTo(0);
    }

    ZhouChangControls& control_ = session<ZhouChangControls>();
    BaseBoxpanel& awards_ = addOver<BaseBoxpanel>(jiangli, 5, 1, SlotLook{.offx = 3});
    int32_t index_ = 0;
};

// A tab of the liveness window.
class XinZhouChangView : public zhouchangUI {
public:
    XinZhouChangView() { redrawOn(Events::sendzhouchang_infos, &XinZhouChangView::list); }
    void dataSource(const Value&) override {
        list();  // what is known
        session<ZhouChangControls>().sendZhouInfo();
        left_.start(Period::left(7));
    }

private:
    void list() {
        auto& control = session<ZhouChangControls>();
        std::vector<Challenge> challenges;
        for (const Value& row : ZhouChangControls::getData().items())
            challenges.push_back({row, static_cast<int32_t>(challenges.size())});
        list_xz.array<ZhouChangListItem>(std::move(challenges));
        lab_wc.fillIn(control.wanums, control.maxnums);
    }

    Countdown left_{time, DateUtil::getPeriodTimes_b};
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
