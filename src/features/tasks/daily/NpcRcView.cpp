#include "config/GlobalConfig.h"
#include "features/tasks/daily/events.h"
#include "features/tasks/messages.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Period.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "npc_richangUI.h"
#include "screens/Deal.h"
#include "screens/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/ObjFilterUtil.h"

namespace {

using Task = TaskTrackItemVO;

constexpr const char* dailyWindow = "richangrenwu";
constexpr int dailyGiver = 6;            // the type of the NPC
constexpr int claimAfter = 15000;        // in milliseconds
constexpr int32_t lastHelpedLevel = 69;  // up to this level rewards are claimed automatically

const Value& dailyRules() { return table("entrust"); }

struct NpcRcControl : BaseControl {
    NpcRcControl() {
        // The player has bought another daily task.
        reply(Events::s_buyRichangnum, [] { session<TaskDataManager>().returnRichang(); });
    }
};

// The window of the NPC who gives the daily tasks. The player accepts his task here, finishes it for money, and claims
// the reward once, twice or three times.
struct NpcRcView : npc_richangUI {
    enum Claim { Plain, Double, Triple };

    BaseControl server;
    TaskDataManager& tasks = session<TaskDataManager>();
    ByItself claimsByItself{then([this] { claim(Triple); })};
    bool hasAsked = false;  // the client has asked the server for a task since the window was opened

    // Connects the buttons with which the player accepts his daily task, finishes it, and claims its reward.
    NpcRcView() {
        click(acceptButton, &NpcRcView::accept);
        click(finishButton, &NpcRcView::finish);
        click(continueButton, [this] {
            if (const Task* task = tasks.getRichangVo()) TaskUtil::flyByauto(task->autoRoute());
            close();
        });
        click(claimButton, [this] { claim(Plain); });
        click(claimDoubleButton, [this] { claim(Double); });
        click(claimTripleButton, [this] { claim(Triple); });
        click(buyRoundButton, &NpcRcView::buyRound);
        // The server has sent a new task, or the state of the present one has changed.
        addEvent(Events::s_getrichang, &NpcRcView::returnRichang);
        addEvent(Events::richangStateChange, &NpcRcView::showState);
    }
    void opened() override {
        hasAsked = false;
        returnRichang();
    }
    void removedFromStage() override { claimsByItself.stop(); }

    // Whether the player can still do a daily task today.
    bool hasRounds() const { return tasks.richangVo && tasks.richangVo->havenum() > 0; }
    bool hasPrivilege(const char* name) const { return session<UserData>().getCurrTeQuan().b(name); }
    // Returns true if the player has the privilege that gives him three times the reward of a daily task for free.
    bool isTripleFree() const { return hasPrivilege("chumo_double"); }
    bool canFinishAtOnce() const {
        return hasPrivilege("chumo_wancheng") || reachLvl(dailyRules().i("wancheng_level"), Silently);
    }

    void returnRichang() {
        const Task* task = tasks.getRichangVo();
        if (!tasks.richangVo) showState(Task::Gone);
        else showState(task ? task->tState : tasks.richangVo->state);
    }

    // Shows the buttons for the state of the daily task: to accept it, to continue it, or to claim its reward once,
    // twice or three times. With the state Gone the player has no task, so the client asks for one.
    void showState(int32_t state) {
        claimsByItself.stop();
        if (state == Task::Gone) askForTask();
        bool isDone = state == Task::DELIVER;
        showIf(state <= Task::ACCEPT, acceptBox);
        showIf(state == Task::ACCEPTED, continueButton);
        // An arrow shows new players the button.
        if (state == Task::ACCEPTED) session<NewbieControl>().show("richang", continueButton, 2);
        showIf(state >= Task::DELIVER, claimBox);
        for (UIBase3D* button : {&claimButton, &claimDoubleButton, &claimTripleButton}) button->disabled(!isDone);
        ObjFilterUtil::showEffect(claimDoubleButton, isDone && !isTripleFree());
        ObjFilterUtil::showEffect(claimTripleButton, isDone && isTripleFree());
        // Up to level 69 the game claims the reward for the player after some seconds, if he gets the triple one for
        // free. All other players choose a button themselves.
        bool isHelped = myself().lvl <= lastHelpedLevel;
        if (isDone && isTripleFree() && isHelped) claimsByItself.in(claimAfter);
        if (tasks.richangVo) showTask();
    }
    // Asks only once while the window is open, because the server may have no task for the player.
    void askForTask() {
        if (hasAsked) return;
        hasAsked = true;
        SendEvent(Events::s_richang);
    }

    // Shows the goal of the task, its rewards, and how many tasks are left today.
    void showTask() {
        constexpr int32_t killsInScene = 130077;
        const RichangVo& daily = *tasks.richangVo;
        const Value& row = Definitions::getTask(daily.taskid);
        const Value &kill = row["execute"]["kill"][0], &goods = row["award"]["goods"];
        // Here the column "monster" has the id of a scene, in which all monsters count.
        std::string place = table("scene")[kill.s("monster")].s("name");
        taskLabel.text(kill.isNull() ? row.s("name") : language(killsInScene, place, kill.i("amount")));
        placeLabel.text(place);
        roundsLabel.fillIn(std::max(0, daily.havenum()));
        showIf(daily.buynum < dailyRules().i("buy_count"), buyRoundButton);
        showBonus();
        showAward(goods["award_item"], Period::scaled(goods["award_num"], row, DateUtil::Mydays()));
        showPrices();
    }
    // Shows what it costs to finish the task at once, or from which level on the player can do so.
    void showPrices() {
        const Value& price = dailyRules()["bind_gold"];
        int32_t currency = price[0].i();
        showIf(canFinishAtOnce(), finishPriceLabel, finishPriceIcon);
        showIf(!canFinishAtOnce(), finishLevelLabel);
        finishLevelLabel.fillIn(dailyRules().s("wancheng_level"));
        finishPriceIcon.index(MoneyUtil::MoneyIconIndex(currency));
        finishPriceLabel.text(price[1].s());
        doublePriceLabel.text(MoneyUtil::getMoneyShowStr(dailyRules().d("double_coupon")));
    }

    // From certain levels on the rewards are higher. Shows the next of these levels with its bonus in per cent. A
    // player who has passed all of them sees only the highest bonus.
    void showBonus() {
        std::vector<std::pair<int32_t, int32_t>> bonuses;  // the level and the per cent
        for (const Value::Field& row : table("t_routine").fields()) {
            const Value& bonus = row.value["extend"];
            if (!bonus.isNull()) bonuses.push_back({row.value["accept"].i("min_level"), bonus.i("baifenbi")});
        }
        std::sort(bonuses.begin(), bonuses.end());
        for (auto [level, percent] : bonuses) {
            bonusLabel.fillIn(percent);
            bonusLevelLabel.fillIn(level);
            if (level > myself().lvl) return;
        }
        bool hasPassedAll = !bonuses.empty() && myself().lvl > bonuses.back().first;
        if (hasPassedAll) bonusLevelLabel.text("");
    }

    void showAward(const Value& items, const Value& counts) {
        for (int i = 0; i < 3; ++i) {
            const Value& item = items[i];
            showIf(!item.isNull(), *rewardName[i], *rewardCount[i], *rewardBackground[i]);
            rewardName[i]->text(table("item")[item.s()].s("name"));
            rewardCount[i]->text(counts[i].s());
        }
    }

    // Accepts the task. When the server has agreed, the window shows the button that leads the player to the goal.
    void accept() {
        if (!hasRounds()) return alertLanguage(Texts::noneLeft);
        SendEvent(Events::s_accpet, tasks.richangVo->taskid);
    }

    // Pays to finish the task without a fight. A player who may not do this yet sees the window of the privileges.
    void finish() {
        if (!hasRounds()) return alertLanguage(Texts::noneLeft);
        if (!canFinishAtOnce()) return UIopenManager::Open({"quanli", 0, MenuParams::OPEN});
        MyAlert([]() -> Asking {
            Deal deal{.costs = {dailyRules()["bind_gold"]}, .isEveryday = true};
            return deal.asking(language(Texts::finishAtOnce), Events::yijianwancheng);
        });
    }

    // Claims the reward once, twice for money, or three times with the privilege. The first command hands in the task
    // for its plain reward. The second one claims the rest.
    void claim(Claim times) {
        if (!tasks.richangVo) return;
        if (isTripleFree()) times = Triple;
        else if (times == Triple) return tellAboutPrivilege();
        else if (times == Double && !MoneyUtil::haveAllMoney(dailyRules().d("double_coupon"), Aloud)) return;
        int32_t task = tasks.richangVo->taskid;
        SendEvent(Events::s_task_complete, task, 0);
        if (times != Plain) server.con.Send(claimDailyTask, task, times - 1);  // 0 for twice, 1 for three times
        const Task* mainTask = tasks.getTruckTask();
        // Some main tasks consist of doing a daily task. Then the window closes, so that the main task can go on.
        bool wasForMainTask = mainTask && mainTask->isSuperTask("chumo_task");
        if (wasForMainTask) close();
    }
    static void tellAboutPrivilege() {
        constexpr int32_t tripleNeedsPrivilege = 21482, showPrivileges = 21483;
        MyAlert(tripleNeedsPrivilege, [] { UIopenManager::Open({"quanli"}); }, {.ok = language(showPrivileges)});
    }

    void buyRound() { MessageAlert({buyingRound, GlobalConfig::date()}, {.id = Again::DailyRound}); }
    // The question before the player buys another daily task. An empty Asking asks nothing. `day` is the date on which
    // he has tapped the button: at midnight he gets new tasks and may not need this one.
    static Asking buyingRound(int32_t day) {
        constexpr int32_t askToBuyRound = 10038;
        const auto& daily = session<TaskDataManager>().richangVo;
        if (!daily) return Asking();
        if (day != GlobalConfig::date()) {
            Alert(Texts::newDay);
            return Asking();
        }
        int32_t left = dailyRules().i("buy_count") - daily->buynum;
        int32_t price = dailyRules().i("buy_gold") + daily->buynum * dailyRules().i("add_gold");
        if (left <= 0) {
            alertLanguage(Texts::allBought);
            return Asking();
        }
        return paying({MoneyUtil::Yuanbao, price}, language(askToBuyRound, Deal::sum, left), Events::s_buyRichangnum);
    }
};

const Registered<NpcRcView> daily(dailyWindow);
const Controller<NpcRcControl> dailyControl;
const NpcService service(dailyGiver, [](int32_t npc) { openAt(npc, {dailyWindow, 0, MenuParams::OPEN}); });

// For scripts.
const ScriptCommand rewardEvent("s_awadduobei", claimDailyTask);

}  // namespace
