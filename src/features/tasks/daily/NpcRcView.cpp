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

constexpr const char* dailyKey = "richangrenwu";
constexpr int dailyGiver = 6, claimAfter = 15000;
constexpr int32_t veteran = 70;  // from this level on nothing is claimed by itself

const Value& dailyRules() { return table("entrust"); }

struct NpcRcControl : BaseControl {
    NpcRcControl() {
        reply(Events::s_buyRichangnum, [] { session<TaskDataManager>().returnRichang(); });
    }
};

// The daily task and its reward, at the NPC who gives it.
struct NpcRcView : npc_richangUI {
    enum Claim { Plain, Double, Triple };

    BaseControl server;
    TaskDataManager& tasks = session<TaskDataManager>();
    ByItself claims{then([this] { claim(Triple); })};
    bool isAsked = false;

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
        click(buyRoundButton, &NpcRcView::buyNum);
        addEvent(Events::s_getrichang, &NpcRcView::returnRichang);
        addEvent(Events::richangStateChange, &NpcRcView::upDateState);
    }
    void opened() override {
        isAsked = false;
        returnRichang();
    }
    void removedFromStage() override { claims.stop(); }

    bool hasRounds() const { return tasks.richangVo && tasks.richangVo->havenum() > 0; }
    bool hasPrivilege(const char* name) const { return session<UserData>().getCurrTeQuan().b(name); }
    bool isFree() const { return hasPrivilege("chumo_double"); }  // the reward several times

    void returnRichang() {
        const Task* task = tasks.getRichangVo();
        upDateState(!tasks.richangVo ? Task::Gone : task ? task->tState : tasks.richangVo->state);
    }

    void upDateState(int32_t state) {
        claims.stop();
        // Asked once each time that the window opens: the server may have none.
        if (state == Task::Gone && !std::exchange(isAsked, true)) SendEvent(Events::s_richang);
        showIf(state <= Task::ACCEPT, acceptBox);
        showIf(state == Task::ACCEPTED, continueButton);
        if (state == Task::ACCEPTED) session<NewbieControl>().show("richang", continueButton, 2);
        showIf(state >= Task::DELIVER, claimBox);
        for (UIBase3D* button : {&claimButton, &claimDoubleButton, &claimTripleButton})
            button->disabled(state != Task::DELIVER);
        ObjFilterUtil::showEffect(claimDoubleButton, state == Task::DELIVER && !isFree());
        ObjFilterUtil::showEffect(claimTripleButton, state == Task::DELIVER && isFree());
        // Where the rest has a price he chooses himself.
        if (state == Task::DELIVER && isFree() && myself().lvl < veteran) claims.in(claimAfter);
        if (tasks.richangVo) showTask();
    }

    void showTask() {
        const RichangVo& daily = *tasks.richangVo;
        const Value& row = Definitions::getTask(daily.taskid);
        const Value& kill = row["execute"]["kill"][0];
        std::string place = table("scene")[kill.s("monster")].s("name");
        taskLabel.text(kill.isNull() ? row.s("name") : language(130077, place, kill.i("amount")));
        placeLabel.text(place);
        roundsLabel.fillIn(std::max(0, daily.havenum()));
        showIf(daily.buynum < dailyRules().i("buy_count"), buyRoundButton);
        showTier();
        showAward(row["award"]["goods"]["award_item"],
                  Period::scaled(row["award"]["goods"]["award_num"], row, DateUtil::Mydays()));
        bool mayFinish = hasPrivilege("chumo_wancheng") || reachLvl(dailyRules().i("wancheng_level"), Silently);
        showIf(mayFinish, finishPriceLabel, finishPriceIcon);
        showIf(!mayFinish, finishLevelLabel);
        finishLevelLabel.fillIn(dailyRules().s("wancheng_level"));
        finishPriceIcon.index(MoneyUtil::MoneyIconIndex(dailyRules()["bind_gold"][0].i()));
        finishPriceLabel.text(dailyRules()["bind_gold"][1].s());
        doublePriceLabel.text(MoneyUtil::getMoneyShowStr(dailyRules().d("double_coupon")));
    }

    // Higher tasks bring more: the next one that the player will get, or the highest.
    void showTier() {
        std::vector<std::pair<int32_t, int32_t>> tiers;
        for (const Value::Field& row : table("t_routine").fields())
            if (!row.value["extend"].isNull())
                tiers.push_back({row.value["accept"].i("min_level"), row.value["extend"].i("baifenbi")});
        std::sort(tiers.begin(), tiers.end());
        for (auto [level, percent] : tiers) {
            bonusLabel.fillIn(percent);
            bonusLevelLabel.fillIn(level);
            if (level > myself().lvl) return;
        }
        if (!tiers.empty() && myself().lvl > tiers.back().first) bonusLevelLabel.text("");
    }

    void showAward(const Value& items, const Value& counts) {
        for (int i = 0; i < 3; ++i) {
            const Value& item = items[i];
            showIf(!item.isNull(), *rewardName[i], *rewardCount[i], *rewardBackground[i]);
            rewardName[i]->text(table("item")[item.s()].s("name"));
            rewardCount[i]->text(counts[i].s());
        }
    }

    void accept() {
        if (!hasRounds()) return alertLanguage(Texts::noneLeft);
        SendEvent(Events::s_accpet, tasks.richangVo->taskid);  // the window then shows the way
    }

    void finish() {
        if (!hasRounds()) return alertLanguage(Texts::noneLeft);
        if (!hasPrivilege("chumo_wancheng") && !reachLvl(dailyRules().i("wancheng_level"), Silently))
            return UIopenManager::Open({"quanli", 0, MenuParams::OPEN});
        MyAlert([]() -> Asking {
            return Deal{.costs = {dailyRules()["bind_gold"]}, .isEveryday = true}.asking(language(Texts::finishAtOnce),
                                                                                         Events::yijianwancheng);
        });
    }

    void claim(Claim times) {
        if (!tasks.richangVo) return;
        if (isFree()) times = Triple;
        else if (times == Double && !MoneyUtil::haveAllMoney(dailyRules().d("double_coupon"), Aloud)) return;
        else if (times == Triple)
            return MyAlert(21482, [] { UIopenManager::Open({"quanli"}); }, {.ok = language(21483)});
        int32_t task = tasks.richangVo->taskid;
        SendEvent(Events::s_task_complete, task, 0);
        if (times != Plain) server.con.Send(claimDailyTask, task, times - 1);
        if (const Task* main = tasks.getTruckTask(); main && main->isSuperTask("chumo_task")) close();
    }

    void buyNum() { MessageAlert({buyingRound, GlobalConfig::date()}, {.id = Again::DailyRound}); }
    static Asking buyingRound(int32_t day) {
        const auto& daily = session<TaskDataManager>().richangVo;
        if (!daily) return {};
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
        return paying({MoneyUtil::Yuanbao, price}, language(10038, Deal::sum, left), Events::s_buyRichangnum);
    }
};

const Registered<NpcRcView> daily(dailyKey);
const Controller<NpcRcControl> dailyControl;
const NpcService service(dailyGiver, [](int32_t npc) { openAt(npc, {dailyKey, 0, MenuParams::OPEN}); });

// For scripts.
const ScriptCommand rewardEvent("s_awadduobei", claimDailyTask);  // task, 0 for twice and 1 for three times

}  // namespace
