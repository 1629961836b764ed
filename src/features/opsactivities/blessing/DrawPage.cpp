#include "features/opsactivities/blessing/DrawPage.h"

#include "config/GlobalConfig.h"
#include "features/activities/frame/events.h"
#include "gamedata/timeLeft.h"
#include "nvshen_duihuan_listUI.h"
#include "nvshencifu_jilu_listUI.h"
#include "screens/panels/events.h"
#include "screens/widgets/TabPane.h"
#include "velm/ObjFilterUtil.h"
#include "velm/OfferRow.h"

namespace {

struct NvShenDuiHuanListItem : nvshen_duihuan_listUI {
    DrawReward shown{};

    NvShenDuiHuanListItem() {
        click(btn_lq, [this] { shown.take(shown.id); });
    }
    void dataSource(const DrawReward& reward) {
        shown = reward;
        bool isDue = reward.state == ActivityUtil::Claimable, isDone = reward.state == ActivityUtil::Done;
        item1.show(reward.cid, reward.count);
        lab_mz.text(table("item")[reward.cid].s("name"));
        lab_xu.text(reward.needs);
        lab_xian.text(reward.more);
        btn_lq.label(reward.action);
        btn_lq.disabled(!isDue);
        ObjFilterUtil::showEffect(btn_lq, isDue);
        showIf(!isDone, btn_lq);
        showIf(isDone, yilingqu);
    }
};

const OfferRow<NvShenDuiHuanListItem, DrawReward> rewardRow;

constexpr const char* himself = "你";

struct XinNvShenJiluList2 : nvshencifu_jilu_listUI {
    void dataSource(const ActivityRecord& record) { showWin(var_need, record); }
    void dataSource(const Value& record) override {  // in a list of a script
        dataSource(ActivityRecord{record.s("names", himself), record.i("itemid"), record.i("itemnum")});
    }
};

}  // namespace

DrawPage::DrawPage(int32_t type, bool hasOwn) : type_(type), tabs_(add<TabPane>(then(&DrawPage::choose), false)) {
    tabs_.addBtnArr({&btn_1, &btn_2, &btn_3});
    tabs_.setindex(0);
    showIf(hasOwn, btn_3);
    for (size_t i = 0; i < btn_cf.size(); ++i) click(*btn_cf[i], [this, i] { draw(i); });
    addEvent(Events::up_yijiejilu_data, &DrawPage::recordsCame);
}

void DrawPage::addedToStage() {
    showTab();
    ask();
}

// Who has drawn stands among the winners by now.
void DrawPage::stateCame() {
    build();
    choose(tabs_.index());
}

// The server's own activities say from when to when they run, and the operator's how long they still do.
void DrawPage::setDate(int32_t hid, int32_t ptype) {
    left_.stop();
    HostedPage::setDate(hid, ptype);
    time.text(activityTime(hid));  // there is no room for the clock
}
void DrawPage::dataSource(const Value& id) {
    HostedPage::dataSource(id);
    if (const ActivityVO* activity = operation()) left_.start(GlobalConfig::daojishi(activity->overTime));
}
std::string DrawPage::leftOf(int64_t seconds) {
    return seconds ? "剩余时间 " + timeLeft(seconds, DateUtil::getPeriodTimes5) : "活动已结束";
}

void DrawPage::showFacts(const std::vector<std::string>& facts) {
    for (size_t i = 0; i < lab_.size(); ++i) lab_[i]->text(i < facts.size() ? facts[i] : "");
}

// They stand side by side in the middle.
void DrawPage::showButtons(const std::vector<DrawButton>& buttons) {
    constexpr double whole = 410, most = 190, width = 120;
    double step = std::min(most, (whole - 26) / static_cast<double>(std::max<size_t>(buttons.size(), 1)));
    double x = (whole - step * static_cast<double>(buttons.size())) / 2;
    for (size_t i = 0; i < btn_cf.size(); ++i, x += step) {
        showIf(i < buttons.size(), *btn_cf[i], *lab_zs[i]);
        if (i >= buttons.size()) continue;
        btn_cf[i]->x(x + (step - width) / 2);
        lab_zs[i]->x(x);
        lab_zs[i]->width(step);
        btn_cf[i]->label(buttons[i].label);
        lab_zs[i]->text(buttons[i].price);
        ObjFilterUtil::showEffect(*btn_cf[i], buttons[i].isDue);
    }
}

void showDrawRewards(List& list, std::vector<DrawReward> rewards) {
    list.array<NvShenDuiHuanListItem>(std::move(rewards));
}

void showWins(List& list, const std::vector<ActivityRecord>& wins) { list.array<XinNvShenJiluList2>(wins); }

std::vector<ActivityRecord> ownWins(const std::vector<ItemCount>& wins) {
    std::vector<ActivityRecord> own;
    for (const ItemCount& win : wins) own.push_back({himself, win.cid, win.count});
    return own;
}

void DrawPage::showOwn(const std::vector<ItemCount>& wins) {
    own_ = ownWins(wins);
    showTab();
}

void DrawPage::recordsCame() {
    all_ = recordsOf(type_);
    showTab();
}

void DrawPage::choose(int tab) {
    if (tab == All) SendEvent(Events::send_god_money_alljilu);
    showTab();
}

void DrawPage::showTab() {
    bool isRewards = tabs_.index() <= Rewards;
    const auto& records = tabs_.index() == All ? all_ : own_;
    showIf(isRewards, list_leiji);
    showIf(!isRewards, list_jilu);
    if (!isRewards) showWins(list_jilu, records);
}

void drawsChanged() { SendEvent(Events::return_xinhuodonglist); }

bool isAnyDue(const std::vector<DrawReward>& rewards) {
    return any(rewards, [](const DrawReward& reward) { return reward.state == ActivityUtil::Claimable; });
}
