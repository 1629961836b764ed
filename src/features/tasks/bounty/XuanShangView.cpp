#include "features/tasks/bounty/events.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Period.h"
#include "gamedata/UserData.h"
#include "screens/alerts/ArawdAlert.h"
#include "screens/Deal.h"
#include "screens/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"
#include "session/messages.h"
#include "velm/ObjFilterUtil.h"
#include "xuanshang_listUI.h"
#include "xuanshangUI.h"

namespace {

using Task = TaskTrackItemVO;

constexpr const char* bountyKey = "xuanshang";
constexpr int32_t bountyGiver = 387, done = 10035, bestGrade = 5;
constexpr size_t most = 3;

const Value& bountyRules() { return table("token"); }

// A bounty: what it asks for, what it brings, and what can be done now.
struct XuanShangListItem : xuanshang_listUI {
    Task task;
    BaseBoxpanel& award = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 13, .isShowColor = false});

    XuanShangListItem() {
        award.setPosition(18, 216);
        click(but_jsrw, &XuanShangListItem::chuansong);
        click(but_shengji, &XuanShangListItem::chuansong);
        click(but_yjwc, &XuanShangListItem::s_yjcomplete);
        click(but_jiangli, &XuanShangListItem::awardTask);
    }

    void dataSource(const Value& told) override {
        xuanshang_listUI::dataSource(told);
        dataSource(Task{.tID = told.i("tID"), .tState = told.i("tState")});
    }
    void dataSource(const Task& shown) {
        task = shown;
        xiaotu1.skin("png.xuanshan.xiaotu" + std::to_string(task.tID % 10));
        setAwaditem(award, task.goods()["award_item"], counts());
        int32_t state = task.tState;
        lab_gj.text(state >= Task::DELIVER ? language(done)
                                           : "<font color='#42cf1c'>" + task.showinfo() + " " +
                                                 std::to_string(task.totalValue()) + "个</font>");
        showIf(state == Task::ACCEPT, but_jsrw);
        showIf(state < Task::DELIVER && state != Task::ACCEPT, but_shengji, but_yjwc);
        showIf(state == Task::DELIVER, but_jiangli);
        showIf(state == Task::DELIVERED, yiwanchen);
        ObjFilterUtil::showEffect(but_shengji, state == Task::ACCEPTED);
        ObjFilterUtil::showEffect(but_jiangli, state == Task::DELIVER);
    }

    Value counts() const { return Period::scaled(task.goods()["award_num"], task.row(), DateUtil::Mydays()); }

    void chuansong() {
        if (task.tState == Task::ACCEPT) return SendEvent(Events::s_accpet, task.tID);
        if (auto route = task.autoRoute()) TaskUtil::flyByauto(route);
    }
    void s_yjcomplete() {
        int32_t level = bountyRules().i("wancheng_level");
        if (!session<UserData>().getCurrTeQuan().b("xuanshang_wancheng") && !reachLvl(level, Silently))
            return Alert(language(215481, level));
        SendEvent(Events::yijianxuanshang, task.tID);
    }
    void awardTask() {
        auto doubling = [](int32_t id) -> Asking {
            auto twice = [](int32_t id) {
                SendEvent(Events::s_task_complete, id, 0);
                SendEvent(Events::duobeixuanshang, id);
            };
            return paying({MoneyUtil::Yuanbao, bountyRules().i("double")}, language(21507, Deal::sum, 2), {twice, id});
        };
        session<ArawdAlert>().setData(task.goods()["award_item"], counts(), {Events::s_task_complete, task.tID, 0},
                                      {doubling, task.tID});
    }
};

struct XuanshangControl : BaseControl {
    XuanshangControl() {
        refused(Events::upforgeequiplvlshua,
                [] { SendEvent(Events::s_xuanshang); });  // a new offer comes by itself, the old one does not
    }
};

// The board of bounties. Offers can be changed for others: some times free, then for ingots.
struct XuanShangView : xuanshangUI {
    std::vector<Task> offers;
    int32_t free = 0, price = bountyRules().i("gold");
    Countdown next{lab_daojishi, DateUtil::getPeriodTimes};  // until there is another free one

    XuanShangView() {
        for (UILabel* label : {&lab_num, &lab_cishu, &lab_daojishi}) label->text("");  // until the server has told
        next.overHandler(then([] { SendEvent(Events::s_xuanshang); }));
        click(but_lingqu, &XuanShangView::refeshClick);
        addEvent(Events::r_xuanshangnum, &XuanShangView::returnNum);
        addEvent(Events::r_xuanshang, &XuanShangView::returnTask);
        addEvent(Events::taskupdate, &XuanShangView::updatetime);
    }
    void opened() override { SendEvent(Events::s_xuanshang); }
    void removedFromStage() override { next.stop(); }

    void returnTask(const std::vector<Bounty>& bounties) {
        offers.clear();
        for (const Bounty& bounty : bounties) offers.push_back({.tID = bounty.id, .tState = bounty.type});
        list_xz.array<XuanShangListItem>(offers);
    }

    void returnNum(int32_t freeLeft, int32_t refreshed, int32_t finished) {
        free = freeLeft;
        lab_cishu.fillIn(bountyRules().i("max_cnt") - finished);
        lab_num.fillIn(free);
        if (!free) price = refreshed * bountyRules().i("add_gold") + bountyRules().i("gold");
        shuaxinmoney.text(std::to_string(price) + language(10049));
        showIf(!free, shuaxin, shuaxinmoney);
        showIf(free, lab_num);
        bool isFull = free >= bountyRules().i("max_free");
        showIf(!isFull, lab_daojishi);
        next.stop();
        if (isFull || !isPopup()) return;
        // One more at the end of each period, which are counted from midnight.
        int32_t period = std::max(bountyRules().i("free_time") / 60 * 60, 60);
        next.start(period - DateUtil::getMiaoNum() % period);
    }

    // What the server takes away stays on the board as done until there is a new offer.
    void updatetime(const Task& task) {
        if (task.typeindex() != Task::T_fuben || offers.empty()) return;
        auto* known = findIn(offers, task.tID, &Task::tID);
        if (!known) {
            if (task.exeType != Task::U_ADD || offers.size() >= most) return;
            offers.push_back(task);
        } else if (task.exeType == Task::U_DEL) known->tState = Task::DELIVERED;
        else *known = task;
        list_xz.array<XuanShangListItem>(offers);
    }

    // The text that says why there is no new offer now; 0 when there can be one.
    int32_t refusal() const {
        auto all = [&](auto holds) { return !offers.empty() && std::ranges::all_of(offers, holds); };
        if (std::ranges::count(offers, Task::DELIVER, &Task::tState)) return -2818;
        if (all([](const Task& task) { return task.tState == Task::ACCEPTED; })) return 212358;
        if (all([](const Task& task) { return task.tID % 10 == bestGrade && task.tState != Task::DELIVERED; }))
            return 215399;
        return 0;
    }
    void refeshClick() { MessageAlert(changing, {.id = Again::Bounties}); }
    // He may have finished one behind the question.
    static Asking changing() {
        const auto& board = session<XuanShangView>();
        if (int32_t why = board.refusal()) {
            alertLanguage(why);
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, board.free > 0 ? 0 : board.price}, language(1012252),
                      Events::upforgeequiplvlshua);
    }
};

const Registered<XuanShangView> board(bountyKey);
const Controller<XuanshangControl> offersControl;
const NpcService master(bountyGiver, [](int32_t npc) {
    if (!reachLvl(bountyRules().i("level"), Aloud)) return;
    openAt(npc, {bountyKey, 0, MenuParams::OPEN});
});

}  // namespace
