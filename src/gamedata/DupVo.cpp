/*
 * Reads the row of a dungeon and works out its reward. cailaifuben() picks the range of levels
 * with cailiaoIndex(), takes the items and counts at that index, and lets Period::scaled() adjust
 * the counts for the day. Without parameters it uses the player's own level and rebirths and the
 * present day.
 */
#include "gamedata/DupVo.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"

DupVo::DupVo(int32_t id) : id(id) {
    const Value& row = table("duplicate")[id];
    if (row.isNull()) return;
    name = row.s("name");
    desc = row.s("desc");
    needLvl = row.i("level");
    saodang = row.i("saodang_level");
    maxnum = row.i("times");
    gold = row.i("buy_gold");
    addgold = row.i("add_gold");
    yuanbao = row.i("clear_gold");
    awad = row["award_item"];
    awadnum = row["award_num"];
    awarlvl = row["award_level"];
    saodants = row["saodang"];
    clbuynum = row["buy_times"];
    if (id == MAP_SHOUWEI) {  // the rewards for the guild's defence are in another table
        awad = table("league_tafang")["attack"][1]["award_item"];
        awadnum = std::vector<Value>{1, 1, 1};
    }
}

int64_t DupVo::cailiaoIndex(const Value& ranges, int32_t lvl, int32_t trangeLvl) {
    constexpr int32_t rebirths = 1000;  // 1002 means two rebirths
    for (int64_t i = 0; i < std::ssize(ranges.items()); ++i) {
        int32_t first = ranges[i][0].i(), last = ranges[i][1].i();
        // The last number alone decides the kind of the range, so both ends must be of the same
        // kind. 1002 to 1004 fits 3 rebirths, because 2 <= 3 <= 4.
        bool isOfLevels = last < rebirths;
        bool hasLevel = first <= lvl && lvl <= last;
        bool hasRebirths = first % rebirths <= trangeLvl && trangeLvl <= last % rebirths;
        if (isOfLevels ? hasLevel : hasRebirths) return i;
    }
    return 0;
}

DupVo::Award DupVo::cailaifuben(int32_t lvl, int32_t trangeLvl, int32_t day) const {
    int64_t range = cailiaoIndex(awarlvl, lvl, trangeLvl);
    // If the first entry is a list, both columns are nested by range; a flat list is the same for
    // all levels.
    bool dependsOnLevel = awad[0].kind() == Value::List;
    const Value& items = dependsOnLevel ? awad[range] : awad;
    const Value& counts = dependsOnLevel ? awadnum[range] : awadnum;
    return {items, Period::scaled(counts, table("duplicate")[id], day)};
}

DupVo::Award DupVo::cailaifuben() const { return cailaifuben(myself().lvl, myself().trangeLvl, DateUtil::Mydays()); }

// Only the limit of the first scene is read.
int32_t DupVo::limitOf(int32_t dungeon) { return table("script")[dungeon]["scene"][0]["limit"].i("use_time"); }
