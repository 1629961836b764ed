#pragma once
#include "gamedata/Battlefield.h"
#include "gamedata/UserData.h"
#include "renwuyindao_gongchenglistUI.h"
#include "velm/List.h"
#include "world/map/MapUtil.h"

// A place in the rankings that guide panels show: of a player, a guild or a camp.
struct ScoreRow {
    int32_t num;  // from 0
    std::string name;
    int64_t jifen;
};
struct TaskGuidePlayerIntegralItem : renwuyindao_gongchenglistUI {
    void dataSource(const ScoreRow& row) {
        lab_paiming.text(std::to_string(row.num + 1));
        lab_name.text(row.name);
        lab_jf.text(std::to_string(row.jifen));
    }
};

// The best comes first.
template <class Player> std::vector<ScoreRow> rowsOf(const std::vector<Player>& players) {
    std::vector<ScoreRow> rows;
    for (const Player& player : players)
        rows.push_back({static_cast<int32_t>(rows.size()), MapUtil::getKfName(player.id, player.name), player.jifen});
    return rows;
}
// Beside a battle: who is ahead, and where the player himself stands. `nobody` is there as long as nobody has points.
template <class Row = TaskGuidePlayerIntegralItem>
void showRanking(List& list, UIBase3D& nobody, UILabel& own, const std::vector<BattleRank>& ranks, int32_t place) {
    constexpr int32_t unranked = 10138;
    own.text(place ? std::to_string(place) : language(unranked));
    nobody.visible(ranks.empty());
    list.array<Row>(rowsOf(ranks));
}
// His row, from 1; 0 when he has none.
inline int32_t ownPlace(const std::vector<BattleRank>& ranks) {
    auto own = std::ranges::find(ranks, myself().id, &BattleRank::id);
    return own == ranks.end() ? 0 : static_cast<int32_t>(own - ranks.begin() + 1);
}
