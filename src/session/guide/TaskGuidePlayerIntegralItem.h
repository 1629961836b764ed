#pragma once
#include "gamedata/Battlefield.h"
#include "renwuyindao_gongchenglistUI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/Watcher.h"
#include "screens/widgets/fitText.h"
#include "velm/List.h"
#include "world/map/MapUtil.h"

// A row of a ranking: a player, a guild or a camp with its points. Guide panels show rankings during battles.
struct ScoreRow {
    int32_t num;  // the place, counted from 0
    std::string name;
    int64_t jifen;  // the points
};
// Makes a row from a script's record. If it has a player's id, the name of his server is added where players of several
// servers meet.
inline ScoreRow scoreRowOf(const Value& record) {
    std::string name = record.s("name");
    if (!record["id"].isNull()) name = MapUtil::getKfName(static_cast<int64_t>(record.d("id")), name);
    return {record.i("num", record.i("index")), name, static_cast<int64_t>(record.d("jifen"))};
}
struct TaskGuidePlayerIntegralItem : renwuyindao_gongchenglistUI {
    void dataSource(const Value& record) override {
        renwuyindao_gongchenglistUI::dataSource(record);
        dataSource(scoreRowOf(record));
    }
    void dataSource(const ScoreRow& row) {
        placeLabel.text(std::to_string(row.num + 1));
        nameLabel.text(row.name);
        fitText(nameLabel);
        pointsLabel.text(std::to_string(row.jifen));
    }
};

// Makes the rows for a list of players, which the server has sorted by their points.
template <class Player> std::vector<ScoreRow> rowsOf(const std::vector<Player>& players) {
    std::vector<ScoreRow> rows;
    for (const Player& player : players) {
        auto place = static_cast<int32_t>(rows.size());
        rows.push_back({place, MapUtil::getKfName(player.id, player.name), player.jifen});
    }
    return rows;
}
// Shows the ranking of a battle in `list`, and the player's own place in `own`. The part `nobody` is visible while the
// ranking is empty. With isOfBoss the place is taken from the ranking itself: the server also sends a place to players
// who haven't hurt the boss.
template <class Row = TaskGuidePlayerIntegralItem>
void followRanking(UIBase3D& panel, List& list, UIBase3D& nobody, UILabel& own, bool isOfBoss = false) {
    follow(panel, [] {
        return session<Battlefield>().ranks;
    }).tell([list = &list, nobody = &nobody](const std::vector<BattleRank>& ranks) {
        nobody->visible(ranks.empty());
        list->array<Row>(rowsOf(ranks));
    });
    follow(panel, [isOfBoss = int64_t{isOfBoss}] {
        const auto& battle = session<Battlefield>();
        return isOfBoss ? battle.rowOfOwn() : battle.place;
    }).tell([own = &own](int32_t place) { own->text(placeText(place)); });
}
