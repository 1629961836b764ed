// What an escort brought: of a cart that arrived, and of one that was robbed.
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

constexpr const char *arrived = "dartaward", *guildArrived = "hangdartaward", *robbed = "dartshibai";
constexpr int32_t ownEscort = 710000001, guildEscort = 710000002, handInType = 400;
constexpr int32_t robbedShare = 70;  // in per cent

const OwnDart& dart() { return session<OwnDart>(); }
const Task* escortTask() {
    const auto& tasks = session<TaskDataManager>().getTaskType(Task::T_chargeDart);
    return tasks.empty() ? nullptr : &tasks[0];
}

// A reward several times, for ingots.
void claimMore(int32_t times, int32_t question, const CountOrder& claim) {
    auto claiming = [](int32_t times, int32_t question, const CountOrder& claim) -> Asking {
        return paying({MoneyUtil::Yuanbao, escortRules()["rate_gold"][times - 1].i()},
                      language(question, Deal::sum, times + 1),
                      {[](const CountOrder& claim, int32_t times) { claim(times); }, claim, times});
    };
    MyAlert({claiming, times, question, claim});
}

struct NpcDartWancheng : yabiaochenggongUI {
    std::vector<BaseBoxpanel*> awards;

    NpcDartWancheng() {
        for (Image* place : {&item1, &item2, &item3})
            awards.push_back(&addOver<BaseBoxpanel>(*place, 3, 1, SlotLook{.offx = 0}));
        lab_2blq.text(escortRules()["rate_gold"][0].s());
        lab_3blq.text(escortRules()["rate_gold"][1].s());
        click(putong, [] { claim(0); });
        click(shuangbei, [] { claimMore(1, 21507, claim); });
        click(sanbei, [] { claimMore(2, 21507, claim); });
        addEvent(Events::r_renwuChargeDartData, &NpcDartWancheng::isXian);
        follow(*this, [] { return escortRate(ArrivedHours); }).tell([this](int32_t) { isXian(); });
    }
    void opened() override {
        isXian();
        SendEvent(Events::renwuChargeDartData);
    }
    void isXian() {
        double factor = escortRate(ArrivedHours) * (dart().isBaoxian ? escortRules().d("baoxian_get") / 100 : 1);
        int times = 0;
        for (BaseBoxpanel* row : awards) {
            CartAward award = awardOn(DateUtil::Mydays(), dart().typeDart, factor * ++times);
            setAwaditem(*row, award.items, award.counts);
        }
    }
    static void claim(int32_t times) {
        if (times) SendEvent(Events::s_awarddart, times);
        if (const Task* task = escortTask()) SendEvent(Events::s_task_complete, task->tID, 0);
        UIopenManager::closeDialog(arrived);
    }
};

struct NpcDartShibai : yabiaoshibaiUI {
    std::vector<BigitemBox*> slots;

    NpcDartShibai() {
        for (Image* place : {&item1, &item2, &item3}) slots.push_back(&addOver<BigitemBox>(*place));
        for (UIBase3D* button : {&shuangbei, &sanbei}) ObjFilterUtil::showEffect(*button, true);
        click(putong, [] { claim(0); });
        click(shuangbei, [] {
            const Value& card = table("VIP")["vip_month"][1];
            if (session<StateMap>().hasState(myself().id, card.i("buff_id"))) claim(1);
            else claimMore(1, 101225, claim);
        });
        click(sanbei, [] { claimMore(2, 101225, claim); });
        for (auto [button, times] : {std::pair(&shuangbei, int64_t{2}), {&sanbei, 3}}) {
            for (UIEvent comes : {UIEvent::rollOver, UIEvent::mouseDown})
                listen(*button, comes, [this, times](const UIMouseEvent&) { showAwards(times); });
            listen(*button, UIEvent::rollOut, [this](const UIMouseEvent&) { showAwards(1); });
        }
        addEvent(Events::r_renwuChargeDartData, &NpcDartShibai::isXian);
    }
    void opened() override {
        isXian();
        SendEvent(Events::renwuChargeDartData);
    }
    static int32_t share() { return dart().isBaoxian ? 100 : robbedShare; }
    static CartAward award(int64_t times) {
        return awardOf(dart().typeDart, static_cast<double>(times) * escortRate(RobbedHours) * share() / 100.0);
    }
    void isXian() {
        showAwards(1);
        putong.toolTip(isTip(1));
        shuangbei.toolTip(isTip(2));
        sanbei.toolTip(isTip(3));
        name1.fillIn(dart().robber, share());
    }
    void showAwards(int64_t times) {
        CartAward shown = award(times);
        UILabel* counts[] = {&num1, &num2, &num3};
        for (int i = 0; i < 3; ++i) {
            slots[static_cast<size_t>(i)]->show(shown.items[i].i(), shown.counts[i].d());
            counts[i]->text(shown.counts[i].s());
        }
    }
    // What a button brings, and what it takes.
    static std::string isTip(int times) {
        constexpr int32_t price = 102682, cheaper = 102683, brings = 102684, freeText = 102687;
        const Value& card = table("VIP")["vip_month"][1];
        std::string text;
        if (times > 1) text += language(price, escortRules()["rate_gold"][times - 2].i()) + "\n";
        if (times == 2 && card.i("buff_id")) text += language(cheaper, card.s("name"), times) + "\n";
        text += language(brings) + (times == 1 ? " " + language(freeText) : "");
        CartAward shown = award(times);
        for (int i = 0; i < static_cast<int>(shown.items.size()); ++i)
            text += "\n" + table("item")[shown.items[i].s()].s("name") + "：" + shown.counts[i].s();
        return text;
    }
    static void claim(int32_t times) {
        SendEvent(Events::s_awarddart, times);
        UIopenManager::closeDialog(robbed);
    }
};

const Registered<NpcDartWancheng> success(arrived);
const Registered<NpcDartShibai> failure(robbed);

// Who takes the carts in at their goal.
const NpcService handIn(handInType, [](int32_t) {
    const Task* task = escortTask();
    if (!task || task->tState <= Task::ACCEPTED) return;
    if (task->tID == ownEscort) UIopenManager::Open({arrived, 0, MenuParams::OPEN});
    if (task->tID == guildEscort) UIopenManager::Open({guildArrived, 0, MenuParams::OPEN});
});

}  // namespace
