// The windows in which the player claims the rewards for a cart that has arrived, and for one that was robbed.
#include "combat/StateMap.h"
#include "features/tasks/escort/escort.h"
#include "features/tasks/escort/events.h"
#include "features/tasks/escort/OwnDart.h"
#include "features/tasks/tracker/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/BigitemBox.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "yabiaochenggongUI.h"
#include "yabiaoshibaiUI.h"

namespace {

using Task = TaskTrackItemVO;

// The keys of the windows.
constexpr const char *arrivedWindow = "dartaward", *guildArrivedWindow = "hangdartaward", *robbedWindow = "dartshibai";

const OwnDart& dart() { return session<OwnDart>(); }
const Task* escortTask() {
    const auto& tasks = session<TaskDataManager>().getTaskType(Task::T_chargeDart);
    return tasks.empty() ? nullptr : &tasks[0];
}

// Asks the player whether he pays ingots for a multiple of the reward, and then calls `claim` with `extra`: 1 for twice
// the reward, 2 for three times as much.
void claimMore(int32_t extra, int32_t question, const CountOrder& claim) {
    auto claiming = [](int32_t extra, int32_t question, const CountOrder& claim) -> Asking {
        Price price{MoneyUtil::Yuanbao, escortRules()["rate_gold"][extra - 1].i()};
        Order yes{[](const CountOrder& claim, int32_t extra) { claim(extra); }, claim, extra};
        return paying(price, language(question, Deal::sum, extra + 1), yes);
    };
    MyAlert({claiming, extra, question, claim});
}

// The window for a cart that has arrived. The player claims its rewards once, twice or three times.
struct NpcDartWancheng : yabiaochenggongUI {
    std::vector<BaseBoxpanel*> rewards;  // for each of the three buttons

    NpcDartWancheng() {
        constexpr int32_t askToMultiply = 21507;
        for (Image* place : rewardSlot) rewards.push_back(&addOver<BaseBoxpanel>(*place, 3, 1, SlotLook{.offx = 0}));
        doublePriceLabel.text(escortRules()["rate_gold"][0].s());
        triplePriceLabel.text(escortRules()["rate_gold"][1].s());
        click(claimButton, [] { claim(0); });
        click(claimDoubleButton, [] { claimMore(1, askToMultiply, claim); });
        click(claimTripleButton, [] { claimMore(2, askToMultiply, claim); });
        addEvent(Events::r_renwuChargeDartData, &NpcDartWancheng::showRewards);
        follow(*this, [] { return escortRate(ArrivedHours); }).tell([this](int32_t) { showRewards(); });
    }
    void opened() override {
        showRewards();
        SendEvent(Events::renwuChargeDartData);
    }
    // Shows the rewards. An insured cart brings more.
    void showRewards() {
        double insurance = dart().isBaoxian ? escortRules().d("baoxian_get") / 100 : 1;
        double factor = escortRate(ArrivedHours) * insurance;
        int times = 1;
        for (BaseBoxpanel* row : rewards) {
            CartAward award = awardOn(DateUtil::Mydays(), dart().typeDart, factor * times);
            setAwaditem(*row, award.items, award.counts);
            ++times;
        }
    }
    static void claim(int32_t extra) {
        if (extra) SendEvent(Events::s_awarddart, extra);
        if (const Task* task = escortTask()) SendEvent(Events::s_task_complete, task->tID, 0);
        UIopenManager::closeDialog(arrivedWindow);
    }
};

// The window for a robbed cart. The player claims the part of the rewards that the robber has left, also several times.
struct NpcDartShibai : yabiaoshibaiUI {
    std::vector<BigitemBox*> slots;

    NpcDartShibai() {
        for (Image* place : rewardSlot) slots.push_back(&addOver<BigitemBox>(*place));
        for (UIBase3D* button : {&claimDoubleButton, &claimTripleButton}) ObjFilterUtil::showEffect(*button, true);
        click(claimButton, [] { claim(0); });
        click(claimDoubleButton, [] { claimDouble(); });
        click(claimTripleButton, [] { claimMore(2, askToPay, claim); });
        showRewardsOf(claimDoubleButton, 2);
        showRewardsOf(claimTripleButton, 3);
        addEvent(Events::r_renwuChargeDartData, &NpcDartShibai::showRewards);
    }
    void opened() override {
        showRewards();
        SendEvent(Events::renwuChargeDartData);
    }
    // While the pointer is on a button, the window shows how much this button brings.
    void showRewardsOf(Button& button, int64_t times) {
        for (UIEvent comes : {UIEvent::rollOver, UIEvent::mouseDown})
            listen(button, comes, [this, times](const UIMouseEvent&) { showAwards(times); });
        listen(button, UIEvent::rollOut, [this](const UIMouseEvent&) { showAwards(1); });
    }
    // The part of the rewards that the player gets, in per cent. An insured cart loses nothing.
    static int32_t share() {
        constexpr int32_t withoutInsurance = 70;
        return dart().isBaoxian ? 100 : withoutInsurance;
    }
    static CartAward award(int64_t times) {
        return awardOf(dart().typeDart, static_cast<double>(times) * escortRate(RobbedHours) * share() / 100.0);
    }
    void showRewards() {
        showAwards(1);
        claimButton.toolTip(tipOf(1));
        claimDoubleButton.toolTip(tipOf(2));
        claimTripleButton.toolTip(tipOf(3));
        robberLabel.fillIn(dart().robber, share());
    }
    void showAwards(int64_t times) {
        CartAward shown = award(times);
        for (int i = 0; i < 3; ++i) {
            auto slot = static_cast<size_t>(i);
            slots[slot]->show(shown.items[i].i(), shown.counts[i].d());
            rewardCount[slot]->text(shown.counts[i].s());
        }
    }
    // The tooltip of a button: its price and its rewards. `times` says how many times the button brings the reward.
    static std::string tipOf(int times) {
        constexpr int32_t price = 102682, freeWithCard = 102683, rewards = 102684, freeOfCharge = 102687;
        std::string text;
        if (times > 1) text += language(price, escortRules()["rate_gold"][times - 2].i()) + "\n";
        if (times == 2 && monthCard().i("buff_id")) text += language(freeWithCard, monthCard().s("name"), times) + "\n";
        text += language(rewards);
        if (times == 1) text += " " + language(freeOfCharge);
        CartAward shown = award(times);
        for (int i = 0; i < static_cast<int>(shown.items.size()); ++i)
            text += "\n" + table("item")[shown.items[i].s()].s("name") + "：" + shown.counts[i].s();
        return text;
    }
    // Returns the data of the monthly card. A player with this card gets the double reward for free.
    static const Value& monthCard() { return table("VIP")["vip_month"][1]; }
    static void claimDouble() {
        bool hasCard = session<StateMap>().hasState(myself().id, monthCard().i("buff_id"));
        if (hasCard) claim(1);
        else claimMore(1, askToPay, claim);
    }
    static void claim(int32_t extra) {
        SendEvent(Events::s_awarddart, extra);
        UIopenManager::closeDialog(robbedWindow);
    }

private:
    static constexpr int32_t askToPay = 101225;
};

const Registered<NpcDartWancheng> success(arrivedWindow);
const Registered<NpcDartShibai> failure(robbedWindow);

// The NPC at the goal, who takes the carts in and rewards the player.
constexpr int32_t cartReceiver = 400;  // the type of the NPC
const NpcService handIn(cartReceiver, [](int32_t) {
    constexpr int32_t ownEscort = 710000001, guildEscort = 710000002;
    const Task* task = escortTask();
    if (!task || task->tState <= Task::ACCEPTED) return;
    if (task->tID == ownEscort) UIopenManager::Open({arrivedWindow, 0, MenuParams::OPEN});
    if (task->tID == guildEscort) UIopenManager::Open({guildArrivedWindow, 0, MenuParams::OPEN});
});

}  // namespace
