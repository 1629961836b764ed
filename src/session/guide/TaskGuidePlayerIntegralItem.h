#pragma once
#include "gamedata/Battlefield.h"
#include "renwuyindao_gongchenglistUI.h"
#include "screens/panels/RankedPlace.h"
#include "screens/Watcher.h"
#include "screens/widgets/fitText.h"
#include "velm/List.h"
#include "world/map/MapUtil.h"

// A place in the rankings that guide panels show: of a player, a guild or a camp.
struct ScoreRow {
    int32_t num;  // from 0
    std::string name;
    int64_t jifen;
};
// As scripts give it: with the id of a player, whose server is told where several meet.
inline ScoreRow scoreRowOf(const Value& told) {
    std::string name = told.s("name");
    if (!told["id"].isNull()) name = MapUtil::getKfName(static_cast<int64_t>(told.d("id")), name);
    return {told.i("num", told.i("index")), name, static_cast<int64_t>(told.d("jifen"))};
}
struct TaskGuidePlayerIntegralItem : renwuyindao_gongchenglistUI {
    void dataSource(const Value& told) override {
        renwuyindao_gongchenglistUI::dataSource(told);
        dataSource(scoreRowOf(told));
    }
    void dataSource(const ScoreRow& row) {
        lab_paiming.text(std::to_string(row.num + 1));
        lab_name.text(row.name);
        fitText(lab_name);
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
// Where everybody hurts the same boss, whoever hasn't done so has no place, whatever the server says.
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
