#include "gamedata/DupVo.h"

#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"

DupVo::DupVo(int32_t id) : id(id) {
    const Value& row = table("duplicate")[id];
    if (row.isNull()) return;
    name = row.s("name"), desc = row.s("desc"), needLvl = row.i("level"), saodang = row.i("saodang_level");
    maxnum = row.i("times"), gold = row.i("buy_gold"), addgold = row.i("add_gold"), yuanbao = row.i("clear_gold");
    awad = row["award_item"], awadnum = row["award_num"], awarlvl = row["award_level"];
    saodants = row["saodang"], clbuynum = row["buy_times"];
    if (id != MAP_SHOUWEI) return;
    awad = table("league_tafang")["attack"][1]["award_item"];
    awadnum = std::vector<Value>{1, 1, 1};
}
