#include "base/files.h"
#include "clone.h"
#include "data/World.h"
#include "folders.h"
#include "Step.h"

#include <gtest/gtest.h>

#include <atomic>
#include <set>
#include <sstream>
#include <stdexcept>

namespace {

// A small project with tables and texts in demo/data and code in src. World reads both and checks that they match.
struct DemoData : testing::Test {
    const std::string project = newFolder("project");
    ~DemoData() override { removeTree(project); }

    void write(const std::string& file, const std::string& text) const { writeFile(project + "/" + file, text); }
    // The error that World throws, with a line for each mistake. Empty if there is none.
    std::string mistakes() const {
        try {
            World world(project);
            return "";
        } catch (const std::runtime_error& error) { return error.what(); }
    }
};

// Tables are written in .json5 files, texts in .txt files. Several files can have rows of the same table.
TEST_F(DemoData, RowsOfAllFilesAreMerged) {
    write("demo/data/a.json5", R"({  // comments are allowed
        fields: {item: {name: "text", "limit.cool": "number?", drops: "item[]?"}, level: "int"},
        item: {1: {name: "a\"b", limit: {cool: 0.5}, drops: [2,],}},
    })");
    write("demo/data/b.json5", R"({item: {2: {name: "two"}}, level: {7: -3}})");
    write("demo/data/b.txt", "heading\n10013 = day = 1\n");
    write("demo/data/words.txt", "x=1");
    write("src/a.cpp", "table(\"item\")[1]; language(10013); language(id); language(\"x\")");
    World world(project);
    EXPECT_EQ(toJson(world.tables),
              R"({"item":{"1":{"name":"a\"b","limit":{"cool":0.5},"drops":[2]},"2":{"name":"two"}},"level":{"7":-3}})");
    EXPECT_EQ(world.texts, (std::map<std::string, std::string>{{"10013", "day = 1"}}));
}

// "fields" says which fields and types the code reads. Each row must fit it, and each table and text that the code
// uses must exist.
TEST_F(DemoData, MistakesAreShownWhereTheyStand) {
    write("demo/data/a.json5", R"({
        fields: {item: {name: "text", lvl: "int?", drop: "item?", "limit.cool": "int", "npc.*.x": "int"}},
        item: {
            1: {name: 5, limit: {cool: 1}},
            2: {lvl: 1.5, drop: 9, limit: {}},
            3: {name: "", nmae: "", limit: {cool: 1}, npc: {7: {}}},
        },
        monster: {},
    })");
    write("demo/data/b.json5", "{item: {\n1: {name: \"\", limit: {cool: 1}}}}");
    write("demo/data/c.json5", "{item: {\n4: {name: \"\"\n\n]}}");
    write("demo/data/a.txt", "1=a\n1=b\n");
    write("src/a.cpp",
          "\ntable(\"itme\"); alertLanguage(2); AlertCode(-3, 1)\n"
          "constexpr int32_t a = 1,\n b = 4; language(isOn ? a : b);");
    EXPECT_EQ(mistakes(), R"(
demo/data/a.txt:2: text 1 is there twice
demo/data/c.json5:4: expected "," or "}"
demo/data/b.json5:2: item.1 is there twice
demo/data/a.json5:4: item.1.name should be: text
demo/data/a.json5:5: item.2.lvl should be: int
demo/data/a.json5:5: item.2.drop should be: item
demo/data/a.json5:5: item.2.limit lacks "cool"
demo/data/a.json5:5: item.2 lacks "name"
demo/data/a.json5:6: item.3 has "nmae", which the code doesn't read
demo/data/a.json5:6: item.3.npc.7 lacks "x"
demo/data/a.json5:8: "fields" doesn't say what the code reads of table "monster"
src/a.cpp:2: no file in demo/data has a table "itme"
src/a.cpp:2: no file in demo/data has a text 2
src/a.cpp:2: no file in demo/data has a text -3
src/a.cpp:4: no file in demo/data has a text 4)");
}

// runInParallel() divides work among all processors. Each part of the work may call runInParallel() again. That mustn't
// lead to a deadlock, even if there are more parts than processors.
TEST(DemoPack, WorkIsDividedWithinWork) {
    constexpr size_t parts = 100;
    std::atomic<size_t> done = 0;
    runInParallel(parts, [&](size_t) { runInParallel(parts, [&](size_t) { ++done; }); });
    EXPECT_EQ(done, parts * parts);
}

// The demo world must use every field of the tables that the code reads: at least one row has the field, and not all
// rows have the same value. Otherwise nobody can see in the game what the field does. Exceptions are listed here with
// their reasons.
TEST(DemoWorld, PlayersMeetWhatTheCodeReads) {
    constexpr std::pair<const char*, const char*> exceptions[] = {
        {"the table is made when the world is packed", "mmp"},
        {"all rows have the same price, prize or amount",
         R"(
         activity_swy.*.award_num back.*.bind_rate baozhu.*.sub_item change.*.day_num equip_baohu.*.maxcount
         equip_baohu.*.sub_item equip_baohu.*.sub_num equip_illustrations_inherit.*.money_type equiplvl_suit.*.count
         guojia_liangcang.*.fabu_time guojia_liangcang.*.monster hj_skill.*.show hj_skill.*.tequan
         kf_tongguan.*.award_item kf_tongguan.*.monster_num kf_tongguan.*.time kuafuqufen.*
         league_battle_award.*.award_item liangong.*.npc_type lucky_award.*.limit_time lucky_award.*.open_time
         mounts.*.item_id offline.*.award_item offline.*.base_level part_refine.rafine.*.item_id pet_level.*.equip
         qiling.level.*.sub_item qiling.shuxing.*.property qiling.taozhuang.*.skill_id scene.*.safety.*.show
         scene_boss.*.*.type shengling.level.*.sub_item shenlu_ex.*.num shop.*.*.price_type
         t_routine.*.award.goods.award_item t_routine.*.complete.talk
         t_routine.*.target t_routine.*.track.comp tejie_refine.shuxing.*.name tejie_refine.shuxing.*.sub_item
         time_limit_store.*.*.show title.title.*.type tongguan.*.award_item wing_level.*.item_id wing_level.*.kill_id
         wk_tongguan.*.award_item wk_tongguan.*.monster_num wk_tongguan.*.time xilian.*.bfbsx xilian.*.item_id
         xilian.*.item_num xilian.*.lock_money xilian.*.lock_num xilian.*.money xilian.*.money_type xilian.*.weiyi
         xinshi.comp.*.*.sub_num xuemai.*.item_id yugao.info.*.level yugao.info.*.time_type zhuling.info.*.hc_num
         zhuling.info.*.sub_item zhuling.info.*.zy_item zhuling.info.*.zy_num zhuling.info.*.zy_rate)"},
        {"these fields matter only on servers that are older or were merged",
         R"(
         escort.*.double escort.*.kaifuday language_client.*.kaifu_day mall.*.*.open_day
         newdialog.*.suit_day post.*.hefu_zhihou qiling.level.*.kaifu_day t_truck.*.double t_truck.*.kaifuday)"},
        {"a record contains these fields, but no window shows them",
         "duplicate.*.add_gold duplicate.*.buy_gold duplicate.*.saodang_level item.*.zhul_num"},
        {"the players of one gender couldn't use such an offer", "exchange.*.*.sex"},
        {"nothing in the mall is reduced in price", "mall.*.*.normal_price"},
    };
    std::set<std::string> expected;
    for (const auto& [reason, fields] : exceptions) {
        std::istringstream names(fields);
        expected.insert(std::istream_iterator<std::string>(names), {});
    }
    std::vector<std::string> unplayed = World(inSources()).unplayed, different;
    std::set<std::string> found(unplayed.begin(), unplayed.end());
    std::ranges::set_symmetric_difference(found, expected, std::back_inserter(different));
    EXPECT_EQ(different, std::vector<std::string>{}) << "these fields need rows, or are exceptions without need";
}

// Some windows show a random part of their prizes or goods, and the player can pay for a new choice. So the table must
// list more prizes than the window can show at once. The constants say for each window how many that are.
TEST(DemoWorld, BoardsHaveMoreThanTheyShow) {
    const Value tables = World(inSources()).tables;
    constexpr std::pair<int32_t, size_t> placesOfActivities[] = {{2030, 8}, {2044, 10}, {2060, 10}};
    for (auto [id, places] : placesOfActivities)
        EXPECT_GT(tables["other_activity"][id][0]["award_items"].size(), places) << id;

    constexpr std::pair<int32_t, size_t> placesOfOperations[] = {{504, 10}, {505, 10}, {506, 20}};
    for (const Value::Field& operation : tables["operations"].fields())
        for (auto [type, places] : placesOfOperations)
            if (operation.value.i("type") == type) {
                EXPECT_GT(operation.value["rows"][0]["items"].size(), places) << operation.key.s();
            }
}

// The rows of an activity are its prizes or goods. Each can name the days after the opening of the server on which it
// is shown. If the first row has no days, the client ignores the days of the others.
TEST(DemoWorld, RowsOfAnActivityNameTheirDaysAllOrNone) {
    const Value tables = World(inSources()).tables;
    for (const Value::Field& activity : tables["other_activity"].fields())
        for (const Value& row : activity.value.items())
            EXPECT_EQ(row["kf_day"].isNull(), activity.value[0]["kf_day"].isNull()) << activity.key.s();
}

// The rankings contain invented rivals. Their ids belong to other servers: a real player with the id of a rival would
// get the rival's place and prize.
TEST(DemoWorld, RivalsInRankingsAreOfOtherServers) {
    const Value tables = World(inSources()).tables;
    constexpr int32_t lastOwnServer = 2, idsOfAServer = 100'000;
    for (const Value::Field& operation : tables["operations"].fields())
        for (const Value& rival : operation.value["rivals"].items()) {
            const std::string name = rival[0].s();
            int32_t server = rival[1].i() / idsOfAServer;
            EXPECT_GT(server, lastOwnServer) << name;
            EXPECT_FALSE(tables["qufu_show"][server].isNull()) << "the server of " << name << " has no name";
        }
}

// For each level of the privileges, from 0 for players without one, a dungeon says how many more entries the player can
// buy. Dungeons that sell none have no such list.
TEST(DemoWorld, EachPrivilegeSaysHowManyEntriesItSells) {
    World world(inSources());
    const size_t highestLevel = world.tables["VIP"]["vip_month"].size();
    for (const Value::Field& dungeon : world.tables["duplicate"].fields()) {
        const Value& entriesByLevel = dungeon.value["buy_times"];
        if (entriesByLevel.size()) { EXPECT_EQ(entriesByLevel.size(), highestLevel + 1) << dungeon.key.s(); }
    }
}

}  // namespace
