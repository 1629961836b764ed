#include "features/tasks/npc/NpcShowDescView.h"

#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/UrlManager.h"
#include "screens/widgets/DescLable.h"
#include "screens/widgets/setAwaditem.h"
#include "script/session.h"
#include "world/notices/events.h"
#include "world/replication/FlyControl.h"

namespace {

// NPCs of these types lead to a boss. The server checks the conditions itself, so the client only sends the type of the
// NPC.
constexpr int32_t firstBossType = 301, lastBossType = 312;
constexpr int32_t sleepingBoss = 761;  // the type of the NPC
constexpr double rewardsY = 535, rewardsBelowText = 415, margin = 8;

}  // namespace

const Value& NpcShowDescView::rowOf(int32_t npc) { return table("npc_show")[npc]; }

void NpcShowDescView::travel(const NpcTag& npc) {
    constexpr int32_t templeKey = 210281002;
    const Value& station = table("post")[npc.type];
    int32_t toll = station["type1"][0].i();
    // If the price is one of these two items, the player pays for a single fight against a boss, so he is led to this
    // boss.
    bool isForOneBoss = toll == MoneyUtil::XMJZ || toll == templeKey;
    std::optional<AutoRouteVO> routeToBoss;
    if (isForOneBoss) {
        int32_t scene = station["scene"][0].i(), boss = rowOf(npc.npcid)["show_id"][0].i();
        routeToBoss = RouteTarget{.scene = scene, .thing = boss}.route();
    }
    session<FlyControl>().chuansong(npc.type, 0, 0, routeToBoss);
}

NpcShowDescView::NpcShowDescView() {
    title_.offsetY = 0;
    click(enterButton, &NpcShowDescView::enter);
}

// Arranges the window for this NPC: with or without the list of places, and with less height if there are no rewards.
void NpcShowDescView::setData(const NpcTag& npc) {
    npc_ = npc;
    const Value& row = rowOf(npc.npcid);
    bool hasList = row.i("jiemian") != 0, hasRewards = row["award_item"].size() > 0;
    showIf(hasList, severalPlacesBox);
    showIf(!hasList, onePlaceBox);
    showIf(hasRewards, rewardsBackground);
    height(hasList || hasRewards ? fullHeight_ : rewardsBackground.y() + margin);
    backgroundImage.height(height());
    double middle = hasList ? descriptionBox.x() + descriptionBox.width() / 2 : width() / 2;
    showTitle(row.s("title", std::to_string(npc.npcid)), middle);
    if (hasList) rewards_.targetObj(descriptionBox.x(), descriptionBox.width());
    else rewards_.targetObj(0, width());
    rewards_.y(hasList ? rewardsBelowText : rewardsY);
    showIf(row["button_show"].truthy(), enterButton);
    enterButton.label(npc.type == sleepingBoss ? "唤醒boss" : usualButtonText_);
    showDescription(row);
    upDateIndex(0);  // shows the rewards and the boss of the first place
}

void NpcShowDescView::showTitle(const std::string& picture, double middle) {
    title_.setPosition(middle, 20);
    title_.setSize(0, 0);  // otherwise the new picture would get the size of the last one
    title_.loadImage(UrlManager::getNpcBiaoti(picture));
}

// Shows the description, with one label for each paragraph. Empty lines separate the paragraphs.
void NpcShowDescView::showDescription(const Value& row) {
    constexpr std::string_view separator = "\n\n";
    descriptionBox.removeAllChild();
    std::string text = row.s("desc");
    if (text.empty()) return;
    double y = 0;
    size_t begin = 0, end = 0;
    while (end != text.npos) {
        end = text.find(separator, begin);
        auto& paragraph = descriptionBox.add<DescLable>();
        paragraph.setText(std::string_view(text).substr(begin, end - begin));
        paragraph.y(y);
        y = paragraph.getLastY();
        begin = end + separator.size();
    }
}

void NpcShowDescView::upDateIndex(int index) {
    const Value &row = rowOf(npc_.npcid), &items = row["award_item"], &counts = row["award_num"];
    bool hasOwnRewards = items[index].size() > 0;  // if not, all places have the same rewards
    rewards_.cleartItem();
    setAwaditem(rewards_, hasOwnRewards ? items[index] : items, hasOwnRewards ? counts[index] : counts);
    showIf(items.size() > 0, rewardsFrame, rewardsCaption);
    showBoss(row, index);
}

void NpcShowDescView::showBoss(const Value& row, int index) {
    const Value &bosses = row["show_id"], &position = row["pos"];
    // Beside a list of places there is no room for the picture of a boss.
    bool isShown = !row.i("jiemian") && bosses.size();
    showIf(isShown, bossAnimation, bossLabel);
    if (!isShown) return;
    bossAnimation.setPosition(position[0].d(), position[1].d());
    bossAnimation.setSourcedata("neiguan", bosses[index].s(), true);
    bossLabel.text(table("robot")[bosses[index].i()].s("name"));
}

void NpcShowDescView::enter() {
    // Some features have a function of their own that takes the player through the entrance.
    if (NpcEntrance::serve(npc_.type, npc_.npcid)) return;
    int32_t battle = rowOf(npc_.npcid).i("scid");
    bool leadsToBoss = npc_.type >= firstBossType && npc_.type <= lastBossType;
    if (battle) SendEvent(Events::zhenying_join, battle);
    else if (leadsToBoss) session<FlyControl>().sendCs(npc_.type);
    else travel(npc_);
}
