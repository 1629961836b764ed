/*
 * Runs what the pages with draws have in common, while a derived page supplies the request, the
 * content and the draw itself. Coming on stage sends the request through ask; once the state has
 * arrived, the derived page calls updateState, which has build fill the page. The player's own
 * prizes and those of all players are stored separately, and each change of either ends in
 * showTab, which picks the list to show from the open tab.
 */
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
    // The click handler is connected once but reads this copy at the time of the click, so it
    // takes the reward that the row shows last.
    DrawReward shown{};

    NvShenDuiHuanListItem() {
        click(claimButton, [this] { shown.take(shown.id); });
    }
    void dataSource(const DrawReward& reward) {
        shown = reward;
        bool isDue = reward.state == ActivityUtil::Claimable, isDone = reward.state == ActivityUtil::Done;
        rewardSlot.show(reward.cid, reward.count);
        nameLabel.text(table("item")[reward.cid].s("name"));
        needsLabel.text(reward.needs);
        progressLabel.text(reward.progress);
        claimButton.label(reward.action);
        // An unreached reward keeps its button, greyed out; a claimed one has the image in its
        // place.
        claimButton.disabled(!isDue);
        ObjFilterUtil::showEffect(claimButton, isDue);
        showIf(!isDone, claimButton);
        showIf(isDone, claimedImage);
    }
};

const OfferRow<NvShenDuiHuanListItem, DrawReward> rewardRow;

constexpr const char* playerName = "你";  // in the records of the player's own prizes

struct XinNvShenJiluList2 : nvshencifu_jilu_listUI {
    void dataSource(const ActivityRecord& record) { showWin(winLabel, record); }
    void dataSource(const Value& record) override {  // called when a script's list has this record
        dataSource(ActivityRecord{record.s("names", playerName), record.i("itemid"), record.i("itemnum")});
    }
};

}  // namespace

DrawPage::DrawPage(int32_t type, bool hasOwn) : type_(type), tabs_(add<TabPane>(then(&DrawPage::select), false)) {
    tabs_.addBtnArr({&tabButton1, &tabButton2, &tabButton3});
    tabs_.setindex(0);
    // Only the button is hidden. The tab keeps its place, so the indexes still match the enum Tab.
    showIf(hasOwn, tabButton3);
    for (size_t i = 0; i < drawButton.size(); ++i) click(*drawButton[i], [this, i] { draw(i); });
    addEvent(Events::up_yijiejilu_data, &DrawPage::keepWins);
}

void DrawPage::addedToStage() {
    showTab();
    ask();
}

void DrawPage::updateState() {
    build();
    select(tabs_.index());  // asks for the list of winners again, which may have the player now
}

// An activity of the table "activity_info" shows its first and last day, the operator's activity the time that is left.
void DrawPage::setDate(int32_t hid, int32_t ptype) {
    // The countdown writes to the same label, so it has to stop before the dates are put there.
    timeLeft_.stop();
    HostedPage::setDate(hid, ptype);
    periodLabel.text(activityTime(hid));  // without the time of day, for which there is no room
}
void DrawPage::dataSource(const Value& id) {
    HostedPage::dataSource(id);
    if (const ActivityVO* activity = operation()) timeLeft_.start(GlobalConfig::daojishi(activity->overTime));
}
std::string DrawPage::timeLeftText(int64_t seconds) {
    return seconds ? "剩余时间 " + timeLeft(seconds, DateUtil::getPeriodTimes5) : "活动已结束";
}

void DrawPage::showFacts(const std::vector<std::string>& facts) {
    // Labels without a fact are emptied, or they would keep the text of an earlier call.
    for (size_t i = 0; i < factLabel.size(); ++i) factLabel[i]->text(i < facts.size() ? facts[i] : "");
}

// Shows the buttons side by side, centred below the prizes.
void DrawPage::showButtons(const std::vector<DrawButton>& buttons) {
    constexpr double areaWidth = 410, margins = 26, widestStep = 190, buttonWidth = 120;
    auto count = static_cast<double>(std::max<size_t>(buttons.size(), 1));
    // Two buttons get a step of 190, as 384 / 2 = 192 is above the limit, and start at x = 15.
    // Three get 384 / 3 = 128 and start at 13, which puts the buttons themselves at 17, 145 and
    // 273.
    double step = std::min(widestStep, (areaWidth - margins) / count);
    double x = (areaWidth - step * static_cast<double>(buttons.size())) / 2;
    for (size_t i = 0; i < drawButton.size(); ++i) {
        bool exists = i < buttons.size();
        showIf(exists, *drawButton[i], *priceLabel[i]);
        if (!exists) continue;
        drawButton[i]->x(x + (step - buttonWidth) / 2);
        drawButton[i]->label(buttons[i].label);
        priceLabel[i]->x(x);
        priceLabel[i]->width(step);
        priceLabel[i]->text(buttons[i].price);
        // A button that is not due merely lacks the glow. It can still be clicked, so draw has to
        // check whether the player can pay.
        ObjFilterUtil::showEffect(*drawButton[i], buttons[i].isDue);
        x += step;
    }
}

void showDrawRewards(List& list, std::vector<DrawReward> rewards) {
    list.array<NvShenDuiHuanListItem>(std::move(rewards));
}

void showWins(List& list, const std::vector<ActivityRecord>& wins) { list.array<XinNvShenJiluList2>(wins); }

std::vector<ActivityRecord> ownWins(const std::vector<ItemCount>& wins) {
    std::vector<ActivityRecord> records;
    for (const ItemCount& win : wins) records.push_back({playerName, win.cid, win.count});
    return records;
}

void DrawPage::showOwn(const std::vector<ItemCount>& wins) {
    ownWins_ = ownWins(wins);
    showTab();
}

void DrawPage::keepWins() {
    // The event carries no records, so the page fetches those of its own activity.
    allWins_ = recordsOf(type_);
    showTab();
}

void DrawPage::select(int tab) {
    // The stored records are shown at once, and keepWins replaces them when the new ones are
    // there.
    if (tab == AllWins) SendEvent(Events::send_god_money_alljilu);
    showTab();
}

void DrawPage::showTab() {
    // An index below 0 also counts as the tab of rewards.
    bool showsRewards = tabs_.index() <= Rewards;
    showIf(showsRewards, rewardList);
    showIf(!showsRewards, recordList);
    if (!showsRewards) showWins(recordList, tabs_.index() == AllWins ? allWins_ : ownWins_);
}

void renewDots() { SendEvent(Events::return_xinhuodonglist); }

bool isAnyDue(const std::vector<DrawReward>& rewards) {
    return any(rewards, [](const DrawReward& reward) { return reward.state == ActivityUtil::Claimable; });
}
