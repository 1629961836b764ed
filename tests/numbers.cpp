// The server's files of the players refer to rows of the game's tables by their number or by their place in a list. If
// a row is removed, or its number is given to another one, players would own something else. So numbers.txt lists the
// numbers and their meanings, and this test compares it with the tables.
#include "base/files.h"
#include "base/lists.h"
#include "base/text.h"
#include "clone.h"
#include "data/World.h"
#include "Due.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace {

// The rows that the server's files refer to.
constexpr struct {
    const char* states;  // the parts of a player's file that refer to the rows
    const char* rows;    // paths to the rows in the tables; "*" stands for all rows of a table
    // The fields whose values mustn't change, because they say what the row means. What a row gives the player may
    // change. Empty if only the numbers of the rows matter, such as levels that a player has reached.
    const char* means = "";
} namedRows[] = {
    {"activityrecords bag blessings climber digs due dugprizes excursion guilds heroes luckywheels mail operations "
     "raredrops ruins season seeker shelf talismans treasure treasurenews treasuremaps wardrobe",
     "item.*", "name part"},
    {"bag", "dazao.* equip_illustrations_level equip_illustrations_refine"},
    {"skills wardrobe", "skill.*", "name"},
    {"skills", "skill_prop.*"},
    {"record wardrobe", "title.title.*", "name"},
    {"wardrobe", "sz_dazao.*"},
    {"bossesback excursion record teamdungeons", "scene.*", "name"},
    {"bossesback firstkills privileges", "robot.*", "name"},
    {"bossreminders", "scene_elite.*", "name"},
    {"bounties tasks", "t_branch.* t_client.* t_escort.* t_loop.* t_routine.* t_truck.* t_zhixian.*", "name"},
    {"dungeons", "duplicate.*", "name"},
    {"activities", "activity_info.*", "name"},
    {"activities bossgoals funds maze race", "other_activity.*.*", "special_condition get_condition1"},
    {"activities battlepass", "sign_in.* fighting_exp.*"},
    {"operations settledrankings", "operations.*", "name"},
    {"operations", "operations.*.rows.*", "need need2"},
    {"achievements", "chengjiu.*.*.detail.*", "child_id amount"},
    {"books", "skill_up.*.*", "child value child_ex value_ex"},
    {"castle", "league_battle_award.*", "chenghao"},
    {"cities", "guojia_liangcang.*", "renwuname"},
    {"furnace", "back_ronglian.shop.*", "shop_item"},
    {"goals", "goal.*", "goal_id level"},
    {"hunter", "back_boss.*.*.*", "boss_num"},
    {"luck", "back_lucky_duobao.*", "award_count"},
    {"road", "goal_award.*.*.*", "child num amount"},
    {"sets", "suit.*.*", "taozhuangname"},
    {"climber collections guild rings seeker weapons",
     "back_gaosheng.* collection league_build.* tejie_refine.rafine.* back_baozang.* shenqi.class.* shenqi.start.*"},
    {"abroad awakening beastsouls bloodline furnace heroes holyspirits mines places prestige privileges rebirths "
     "record reincarnation rings shield talents talismans tower treasuremaps trophies washing",
     "kf_tongguan qiling.level yuanshen xuemai back_ronglian.level pet_quality.* pet_skill shengling.level wk_tongguan "
     "part_refine.rafine weiwang.shuxing VIP.vip_item VIP.vip_month transmigration.data_base title_point.title "
     "lunhui.base tejie_refine.shuxing shield new_talent mojinshenfu tongguan treasure.info exchange_award xilian"},
};
// The parts of a player's file that refer to no rows, or only until the end of the day, the week or the hour.
constexpr const char* unnamed =
    "admiration assist battlerewards battles blessing bosspoints bossscrolls bottles campchest camps castlereward "
    "citizen codes codexpackets competitionprizes daily defence dragonpearl duels equipmentexchanges escorts "
    "exchanges firstrecharge freeoutfit friends heroshield hunt ingotwheel lastseason limited liveness loops "
    "lottery magicboxes mansiondigs mergesigns mergevisits miner offers.mystery offers.outfit office opening "
    "otherworld phones prayers raid realname recharged rechargepackets rechargepool retrievals revivals "
    "seasonflowers secondpassword seen sieges spirits stars starwheels stays teamrewards trainingpool uses warmth "
    "week@weekly week@weeks worldboss worships xiuluo";

// Collects the meaning of each row, by its path in the tables.
struct Meanings {
    const Value tables = World(inSources()).tables;
    std::map<std::string, std::string> byPath;

    // Returns the meaning of a row as text: the values of `fields`, which are separated by spaces. If `fields` is
    // empty, the text has the keys of the row's own fields, or the places in the row if it is a list.
    static std::string meaningOf(const Value& row, std::string_view fields) {
        std::string text;
        int place = 0;
        if (fields.empty()) {
            for (const Value::Field& field : row.fields()) text += " " + field.key.s();
            while (place < std::ssize(row.items())) text += " " + std::to_string(place++);
        }
        for (std::string_view field : split(fields, ' '))
            if (const Value& value = row[field]; !value.isNull())
                text += " " + (value.kind() == Value::List ? toJson(value) : value.s());
        return text;
    }
    // Adds the rows that `path` leads to: with "operations.*.rows.*" all rows of all operations. `name` is the part of
    // the path that was followed already.
    void add(const Value& rows, std::string_view path, std::string_view fields, const std::string& name = "") {
        if (path.empty()) {
            byPath[name] = meaningOf(rows, fields);
            return;
        }
        size_t dot = std::min(path.find('.'), path.size());
        std::string_view step = path.substr(0, dot), followingSteps = path.substr(std::min(dot + 1, path.size()));
        std::string prefix = name.empty() ? "" : name + ".";
        if (step != "*") return add(rows[step], followingSteps, fields, prefix + std::string(step));
        for (const Value::Field& row : rows.fields()) add(row.value, followingSteps, fields, prefix + row.key.s());
        int place = 0;
        for (const Value& row : rows.items()) add(row, followingSteps, fields, prefix + std::to_string(place++));
    }
};

}  // namespace

// Compares the meaning of each row with the one in numbers.txt. New rows are written to build/numbers.txt.
TEST(Saved, NumbersKeepTheirMeaning) {
    Meanings now;
    for (const auto& [states, rows, means] : namedRows)
        for (std::string_view path : split(rows, ' ')) now.add(now.tables, path, means);
    for (const auto& [source, rules] : demo::OnDue::all())
        if (source != "随时会过期") now.byPath["due." + source];  // this source belongs to a test

    // Each line of numbers.txt has the path of a row and its former meaning.
    std::string list, known = *readFile(inSources("tests/numbers.txt"));
    for (std::string_view line : split(known, '\n')) {
        size_t colon = line.find(':');
        if (colon == line.npos) continue;
        std::string before(line.substr(colon + 1));
        // If the row is missing, it is added, so that the new list keeps it.
        auto [row, isGone] = now.byPath.try_emplace(std::string(line.substr(0, colon)), before);
        EXPECT_FALSE(isGone)
            << row->first << " is gone, which was" << before
            << "\nPlayers may still have it, so the row must stay in the table, also if players no longer "
               "get it.";
        EXPECT_TRUE((row->second + " ").starts_with(before + " "))
            << row->first << " was" << before << "\nand is now" << row->second
            << "\nUnless that is the same by another name, players would have something else.";
    }

    for (const auto& [name, meaning] : now.byPath) list += name + ":" + meaning + "\n";
    writeFile(inBuild("numbers.txt"), list);
    EXPECT_TRUE(list == known) << "once nothing above says that players lose something: cp build/numbers.txt tests";
}

// Each part of a player's file is listed above, either with the rows that it refers to or among the `unnamed` ones.
TEST(Saved, EachStateTellsWhichRowsItNames) {
    std::string listedStates = unnamed;
    for (const auto& row : namedRows) listedStates += std::string(" ") + row.states;
    std::istringstream names(listedStates);
    std::set<std::string, std::less<>> known(std::istream_iterator<std::string>(names), {});
    std::string fields = *readFile(inSources("tests/saved.txt"));
    for (std::string_view line : split(fields, '\n')) {
        std::string_view state = line.substr(0, line.find_first_of(" :"));
        EXPECT_TRUE(state.empty() || known.contains(state)) << state << " must be added to namedRows or to unnamed";
    }
}
