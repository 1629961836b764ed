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

constexpr int32_t firstOfBosses = 301, lastOfBosses = 312;  // the server has their conditions
constexpr int32_t sleepingBoss = 761;
constexpr double rewardsY = 535, rewardsBelowWords = 415, margin = 8;

}  // namespace

const Value& NpcShowDescView::rowOf(int32_t npc) { return table("npc_show")[npc]; }

void NpcShowDescView::travel(const NpcTag& npc) {
    constexpr int32_t ofTheTemple = 210281002;  // it opens the door to one boss, as chances do
    const Value& station = table("post")[npc.type];
    int32_t toll = station["type1"][0].i();
    std::optional<AutoRouteVO> onward;
    if (toll == MoneyUtil::XMJZ || toll == ofTheTemple)
        onward = RouteTarget{.scene = station["scene"][0].i(), .thing = rowOf(npc.npcid)["show_id"][0].i()}.route();
    session<FlyControl>().chuansong(npc.type, 0, 0, onward);
}

NpcShowDescView::NpcShowDescView() {
    title_.offsetY = 0;
    click(btn_jinru, &NpcShowDescView::enter);
}

void NpcShowDescView::setData(const NpcTag& npc) {
    npc_ = npc;
    const Value& row = rowOf(npc.npcid);
    bool hasList = row.i("jiemian") != 0, hasRewards = row["award_item"].size() > 0;
    showIf(hasList, view_2ji);
    showIf(!hasList, view_1ji);
    showIf(hasRewards, di_jl);
    height(hasList || hasRewards ? whole_ : di_jl.y() + margin);
    di.height(height());
    double middle = hasList ? box_ms.x() + box_ms.width() / 2 : width() / 2;
    title_.setPosition(middle, 20);
    title_.setSize(0, 0);  // or it keeps that of the first one
    title_.loadImage(UrlManager::getNpcBiaoti(row.s("title", std::to_string(npc.npcid))));
    if (hasList) award_.targetObj(box_ms.x(), box_ms.width());
    else award_.targetObj(0, width());
    award_.y(hasList ? rewardsBelowWords : rewardsY);
    showIf(row["button_show"].truthy(), btn_jinru);
    btn_jinru.label(npc.type == sleepingBoss ? "唤醒boss" : enters_);
    showWords(row);
    upDateIndex(0);
}

void NpcShowDescView::showWords(const Value& row) {
    box_ms.removeAllChild();
    std::string text = row.s("desc");
    double y = 0;
    for (size_t from = 0, to = 0; to != text.npos && !text.empty(); from = to + 2) {
        to = text.find("\n\n", from);
        auto& words = box_ms.add<DescLable>();
        words.setText(std::string_view(text).substr(from, to - from));
        words.y(y);
        y = words.getLastY();
    }
}

void NpcShowDescView::upDateIndex(int index) {
    const Value &row = rowOf(npc_.npcid), &items = row["award_item"], &counts = row["award_num"];
    bool isEach = items[index].size() > 0;
    award_.cleartItem();
    setAwaditem(award_, isEach ? items[index] : items, isEach ? counts[index] : counts);
    showIf(items.size() > 0, jldi, lab_benceng);
    bool hasPicture = !row.i("jiemian") && row["show_id"].size();
    showIf(hasPicture, texiao, lab_shouling);
    if (!hasPicture) return;
    texiao.setPosition(row["pos"][0].d(), row["pos"][1].d());
    texiao.setSourcedata("neiguan", row["show_id"][index].s(), true);
    lab_shouling.text(table("robot")[row["show_id"][index].i()].s("name"));
}

void NpcShowDescView::enter() {
    if (NpcEntrance::serve(npc_.type, npc_.npcid)) return;
    if (int32_t battle = rowOf(npc_.npcid).i("scid")) return SendEvent(Events::zhenying_join, battle);
    if (npc_.type >= firstOfBosses && npc_.type <= lastOfBosses) session<FlyControl>().sendCs(npc_.type);
    else travel(npc_);
}
