#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/Definitions.h"
#include "gamedata/serverOfRole.h"
#include "kuafuxiaofei_listUI.h"
#include "kuafuxiaofeiUI.h"
#include "paimingjiangliUI.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/OfferRow.h"

namespace {

// A player in the ranking.
struct RankedPlayer {
    int32_t rank;
    std::string name, server;
};
// The player with the rank of this row. When nobody has the rank, both texts say so.
RankedPlayer playerAt(const ActivityRow& row) {
    int32_t rank = row.row.info3;
    std::vector<std::string_view> fields = placeIn(*row.activity, static_cast<size_t>(row.index));
    if (fields.size() < 2 || fields[0].empty()) return {rank, language(Texts::unranked), language(Texts::unranked)};
    auto role = static_cast<int64_t>(Value(std::string(fields[1])).d());
    auto server = static_cast<int32_t>(serverOfRole(role));
    return {rank, std::string(fields[0]), table("qufu_show")[server].s()};
}
struct ActivityType26ListItem : kuafuxiaofei_listUI {
    void dataSource(const RankedPlayer& player) {
        constexpr int32_t medals = 3;
        bool hasMedal = player.rank <= medals;
        showIf(hasMedal, medalClip);
        showIf(!hasMedal, rankLabel);
        medalClip.index(std::clamp(player.rank, 1, medals) - 1);
        rankLabel.text(std::to_string(player.rank));
        nameLabel.text(player.name);
        serverLabel.text(player.server);
    }
};

// The prize for a range of ranks.
struct RankPrize {
    std::string ranks;  // "4--10"
    std::vector<ItemCount> items;
};
struct ActivityType26ListItem2 : paimingjiangliUI {
    BaseBoxpanel& prizes = addOver<BaseBoxpanel>(prizeSlotImage, 5, 1, SlotLook{.offx = 0});

    void dataSource(const RankPrize& prize) {
        ranksLabel.text(prize.ranks);
        setAwaditem(prizes, prize.items);
    }
};

// The page of a ranking of all servers by the ingots that players buy or spend. When the activity ends, the server
// sends the prizes by mail.
struct ActivityType26View : ActivityPage<kuafuxiaofeiUI> {
    // Shows the ranking, the prizes, and the player's own rank.
    void redraw() override {
        activityHead.show(activity);
        std::vector<RankedPlayer> players;
        for (const ActivityRow& row : rowsOf(activity)) players.push_back(playerAt(row));
        rankingList.array<ActivityType26ListItem>(std::move(players));
        showPrizes();
        if (activity.itemObjArr.empty()) return;
        neededIngotsLabel.text(std::to_string(activity.itemObjArr.front().info2));
        const ActivityItemOV& last = activity.itemObjArr.back();  // every row has the player's own rank and sum
        ownRankLabel.text(last.myInfo1 > 0 ? std::to_string(last.myInfo1) : "未上榜");
        ownIngotsLabel.text(std::to_string(last.myInfo2));
        ownIngotsCaption.text(activity.type == ActivityVO::RankBySpending ? "当前消耗钻石:" : "当前充值钻石:");
    }
    // Shows the prize for each range of ranks. The table has several sets of ranges, and `award` of the activity
    // selects one.
    void showPrizes() {
        const Value* ranges = nullptr;
        for (const Value& row : table("backstage_award_info")[activity.type].items())
            if (row.i("award_index") == activity.award) ranges = &row["sub_item"];
        if (!ranges) return;
        std::vector<RankPrize> prizes;
        for (const Value& range : ranges->items()) {
            int32_t first = range[0].i(), last = range[1].i();
            if (first < 1 || first > std::ssize(activity.itemObjArr)) continue;
            std::string ranks = std::to_string(first);
            if (first != last) ranks += "--" + std::to_string(last);
            prizes.push_back({ranks, activity.itemObjArr[static_cast<size_t>(first) - 1].items});
        }
        prizeList.array<ActivityType26ListItem2>(std::move(prizes));
    }
};

const ActivityTab<ActivityType26View> acrossServers(ActivityVO::RankByRecharge, ActivityVO::RankBySpending);
const OfferRow<ActivityType26ListItem> rankedPlayerRow([](const Value& record) {
    return playerAt(fromScript<ActivityRow>(fromValue(record)));
});
const OfferRow<ActivityType26ListItem2> rankPrizeRow([](const Value& record) {
    const Value &items = record["item_arr"], &counts = record["item_conts"];
    RankPrize prize{record.s("pm"), {}};
    for (int i = 0; i < static_cast<int>(items.size()); ++i) prize.items.push_back({items[i].i(), counts[i].i()});
    return prize;
});

}  // namespace
