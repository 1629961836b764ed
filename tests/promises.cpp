// What windows promise, beside what the server gives from: over all tables of the demo world.
#include "clone.h"
#include "data/World.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <stdexcept>
#include <tuple>

namespace {

const Value& demoTables() {
    static const Value tables = World(inSources()).tables;
    return tables;
}

struct Promises : testing::Test {
    const Value& tables = demoTables();
    std::string broken;
    ~Promises() override { EXPECT_EQ(broken, ""); }

    std::string nameOf(int32_t thing) const { return tables["item"][thing].s("name") + " " + std::to_string(thing); }
};

// Numbers of a list, and of the lists in it.
void addAll(const Value& list, std::set<int32_t>& all) {
    if (list.kind() == Value::Number) all.insert(list.i());
    for (const Value& part : list.items()) addAll(part, all);
}

// What somebody may bring home from a place: what falls there, and what it is won for.
struct PromisesOfPlaces : Promises {
    static constexpr int32_t season = 37000;
    std::set<int32_t> given, known;

    void addMonster(int32_t monster) {
        for (const Value& drop : tables["drop"][monster]["items"].items()) given.insert(drop.i("item"));
    }
    // Whoever stands there may lead on, or take what was found for something better.
    void addPerson(int32_t person) {
        addPlace(tables["robot"][person].i("type"));
        addPlace(tables["npc_show"][person].i("scid"));
        addAll(tables["change"][person]["item_list"], given);
    }
    void addScene(int32_t id) {
        const Value& scene = tables["scene"][id];
        for (const Value::Field& monster : scene["monster"].fields()) addMonster(monster.key.i());
        for (const Value::Field& person : scene["npc"].fields()) addPerson(person.key.i());
        for (const Value& exit : scene["exits"].items())  // not into the world again
            if (int32_t next = exit.i("id"); tables["scene"][next]["exits"].isNull()) addPlace(next);
    }
    // However a battle divides them, by place and by side.
    void addAwards(const Value& row) {
        for (const Value::Field& field : row.fields()) {
            std::string_view name = field.name();
            if (name.find("num") != name.npos || name.ends_with("rank")) continue;
            if (name != "show_item" && (name.find("award") != name.npos || name.ends_with("item")))
                addAll(field.value, given);
            addAwards(field.value);
            for (const Value& part : field.value.items()) addAwards(part);
        }
    }
    // A scene, a station that leads to some, a battle, a dungeon with its first scene behind it, or a single monster.
    void addPlace(int32_t id) {
        if (!id || !known.insert(id).second) return;
        addMonster(id);
        addScene(id);
        for (const Value& scene : tables["post"][id]["scene"].items()) addPlace(scene.i());
        for (const char* kind : {"battle", "kf_battle", "duplicate", "league_battle"}) addAwards(tables[kind][id]);
        addMonster(tables["battle"][id].i("flag_id"));
        if (!tables["script"][id].isNull()) addPlace(id + 1);
        for (auto [door, place] : {std::pair(355, 14501), {455, 445}, {750, season}})  // that no table tells
            if (id == door) addPlace(place);
        constexpr int32_t escorts = 11, guildGuards = 23700;
        if (id == escorts) addAll(tables["escort"]["single"]["car"], given);
        if (id == guildGuards) addAwards(tables["league_tafang"]);
    }
    static Value thingsOf(const Value& operation) {
        Value things;
        for (const Value& item : operation["rows"][0]["items"].items()) things.push(item[0]);
        return things;
    }
    void check(const std::string& where, const Value& shown) {
        constexpr int32_t experience = 5, prestige = 9;  // come with all that one does
        std::set<int32_t> promised;
        addAll(shown, promised);
        for (int32_t thing : promised)
            if (!given.contains(thing) && thing != experience && thing != prestige)
                broken += "\n" + where + ": " + nameOf(thing);
        given.clear();
        known.clear();
    }
    void check(const std::string& where, const Value& shown, int32_t place) {
        addPlace(place);
        check(where, shown);
    }
};

TEST_F(PromisesOfPlaces, OfBossesComeTrue) {
    for (const Value::Field& boss : tables["scene_elite"].fields())
        check(boss.value.s("name"), boss.value["show_item"], boss.key.i());
    for (const Value::Field& group : tables["scene_boss"].fields())
        for (const Value& row : group.value.items()) {
            for (const Value& floor : group.value.items()) addPlace(floor.i("scene"));
            check(row.s("name"), row["show"]);
        }
}

TEST_F(PromisesOfPlaces, OfDungeonsComeTrue) {
    for (const Value::Field& dungeon : tables["script"].fields())
        for (const char* list : {"show_item", "rwydshow_item"})
            check(tables["duplicate"][dungeon.key.i()].s("name"), dungeon.value[list], dungeon.key.i());
    for (const Value::Field& room : tables["liangong"].fields())
        check(tables["scene"][room.key.i()].s("name"), room.value["item_show"], room.key.i());
    for (const Value::Field& battle : tables["kf_battle"].fields())
        for (const char* list : {"show_item", "showitem"}) {
            if (battle.key.i() == season) continue;  // gives from its list
            addPlace(battle.value.i("enter_fb"));
            check("battle " + battle.key.s(), battle.value[list], battle.key.i());
        }
    for (const Value& step : tables["back_gaosheng"][1].items()) {
        addAwards(step);
        check("a step for " + step.s("recharge_num"), step["show_item"]);
    }
}

TEST_F(PromisesOfPlaces, OfPeopleComeTrue) {
    for (const Value::Field& person : tables["npc_show"].fields()) {
        const Value &row = tables["robot"][person.key.i()], &awards = person.value["award_item"],
                    &scenes = tables["post"][row.i("type")]["scene"];
        bool isForEach = person.value.i("jiemian");
        for (int64_t i = 0; isForEach && i < std::ssize(awards.items()); ++i)
            check(row.s("name"), awards[i], scenes[i].i());
        addPerson(person.key.i());
        check(row.s("name"), awards);
    }
}

// Whom somebody is led to who lacks a thing: "(scene,monster or person,0,0)|(…)".
TEST_F(PromisesOfPlaces, OfHintsComeTrue) {
    for (const Value::Field& hint : tables["chanchu"].fields()) {
        std::string ways = hint.value.s("get");
        bool isSold = ways.find("new_shangcheng") != ways.npos;
        if (ways.find('<') != ways.npos && !isSold) continue;  // to a window that may have anything
        for (const Value::Field& page : tables["mall"].fields())
            for (const Value& row : page.value.items())
                if (isSold) given.insert(row.i("item_id"));
        for (size_t at = ways.find('('); at != ways.npos; at = ways.find('(', at + 1)) {
            int32_t target = std::stoi(ways.substr(ways.find(',', at) + 1));
            addMonster(target);
            addPerson(target);
        }
        check("hint " + hint.key.s(), hint.value["item"]);
    }
}

TEST_F(PromisesOfPlaces, OfTheCalendarComeTrue) {
    for (const Value::Field& activity : tables["activity"].fields()) {
        std::string way = activity.value.s("open");  // to a place or a person
        addPlace(std::atoi(way.c_str()));
        if (size_t person = way.find(",8005"); person != way.npos) addPerson(std::stoi(way.substr(person + 1)));
        for (auto [id, place] : {std::pair(26, 30600), {58, 36000}})  // the siege of the dead, and the dragon city
            if (activity.key.i() == id) addPlace(place);
        check(activity.value.s("name"), activity.value["award"]);
    }
}

TEST_F(PromisesOfPlaces, OfPagesComeTrue) {
    const Value &shown = tables["award_show"], &activities = tables["other_activity"],
                &operations = tables["operations"];
    const std::tuple<const char*, Value, std::vector<int32_t>> pages[] = {
        {"the islands", shown["kuafurongyao_birnal"], {445}},
        {"the villa", shown["pelmarshanzhuang"], {13600}},
        {"the treasure of the villa", shown["pelmarbaozangbaoming"], {30700}},
        {"the dragon", activities[2009][0]["award_items"], {500910009}},
        {"the ring", activities[2101][0]["award_items"], {11900}},
        {"the ring of the merge", activities[3005][0]["award_items"], {11901}},
        {"bosses outside", thingsOf(operations[31]), {500910003, 500910009}},
        {"one's own bosses", thingsOf(operations[88]), {22000, 22100, 22200}},
        {"bosses that leave more", thingsOf(operations[53]), {500960004, 500960021, 500960022, 500960023, 500960024}},
    };
    for (const auto& [name, things, places] : pages) {
        for (int32_t place : places) addPlace(place);
        check(name, things);
    }
    for (const Value::Field& row : tables["random"].fields()) addAll(row.value["show"], given);
    check("the hunt for treasures", thingsOf(operations[30]));
    for (const Value::Field& page : tables["exchange"].fields())
        for (const Value::Field& thing : page.value.fields()) given.insert(thing.key.i());
    check("what points of the hunt buy", thingsOf(operations[87]));
}

// Only one's first class wears ordinary equipment.
TEST_F(Promises, ToTheSecondClassFitIt) {
    constexpr int32_t ofSecond = 101;
    for (const Value::Field& activity : tables["other_activity"].fields())
        for (const Value& pack : activity.value.items())
            for (const Value& thing : pack["award_items"].items())
                if (const Value& item = tables["item"][thing.i()];
                    pack.i("career_limit") && item.i("job") && item.i("type") != ofSecond)
                    broken += "\n" + nameOf(thing.i());
}

// Whoever has paid at the door must still have as many chances as it takes to strike those whom he is led to.
TEST_F(Promises, BossesCanBeFoughtBehindTheirDoors) {
    constexpr int32_t chances = 18;
    int32_t most = tables["fight_sundry"][21][0].i();  // more never come by themselves
    for (const Value::Field& station : tables["post"].fields())
        for (int64_t i = 0; i < std::ssize(station.value["scene"].items()); ++i) {
            int32_t toll = station.value["type1"][i].i() == chances ? station.value["type1_num"][i].i() : 0;
            for (const Value::Field& foe : tables["scene"][station.value["scene"][i].i()]["monster"].fields())
                if (const Value& boss = tables["robot"][foe.key.i()]; boss.i("boss_point") + toll > most)
                    broken += "\n" + boss.s("name") + " behind the door " + station.key.s();
        }
}

// A VIP sees the boss of his own level and the next one: without one for each level somebody would lose his by rising.
TEST_F(Promises, EachVipLevelHasItsBoss) {
    std::set<int32_t> levels;
    for (const Value::Field& dungeon : tables["duplicate"].fields())
        if (int32_t level = dungeon.value.i("vip_level")) levels.insert(level);
    EXPECT_EQ(*levels.rbegin(), std::ssize(levels));
}

// Each list of things has one of numbers beside it, such as "sub_item" and "sub_num".
struct PromisesOfNumbers : Promises {
    static bool areAlike(const Value& things, const Value& counts) {
        if (things.kind() != Value::List || counts.kind() != Value::List) return true;
        for (int64_t i = 0; i < std::ssize(things.items()); ++i)
            if (!areAlike(things[i], counts[i])) return false;
        return things.size() == counts.size();
    }
    void check(const std::string& where, const Value& row) {
        for (const Value::Field& field : row.fields()) {
            std::string name = field.key.s();
            if (name == "award_items" && row["award_num"].isNull()) broken += "\n" + where + " has no numbers";
            size_t item = name.find("item");
            if (item != name.npos && !name.ends_with("num"))
                for (const std::string& counts : {name + "_num", name + "num", name.substr(0, item) + "num"})
                    if (counts != name && !areAlike(field.value, row[counts])) broken += "\n" + where + "." + name;
            check(where + "." + name, field.value);
        }
        for (int64_t i = 0; i < std::ssize(row.items()); ++i) check(where + "." + std::to_string(i), row[i]);
    }
};

TEST_F(PromisesOfNumbers, AreThereForEachThing) {
    for (const Value::Field& table : tables.fields()) check(table.key.s(), table.value);
}

// What things cost, in ingots: in the mall, and where that hasn't got them in the other shops.
struct PromisesOfPrices : Promises {
    static constexpr int32_t ingots = 1, coins = 4;
    static constexpr double unsold = 1e9;
    std::map<int32_t, double> prices{{ingots, 1}, {coins, 1 / coinsPerIngot()}};

    PromisesOfPrices() {
        std::map<int32_t, double> elsewhere;
        for (int page : {2, 3, 7})
            for (const Value& row : tables["mall"][page].items())
                note(prices, row.i("item_id"), 1, row.i("pay_type"), row.i("price"));
        for (const Value::Field& store : tables["time_limit_store"].fields())
            for (const Value& row : store.value.items())
                note(elsewhere, row.i("item_id"), 1, row["price"][0].i(), row["price"][1].i());
        const Value& shop = tables["other_activity"][2030][0];
        for (int64_t i = 0; i < std::ssize(shop["award_items"].items()); ++i) {
            std::vector<Value> thing{shop["award_items"][i]}, count{shop["award_num"][i]};
            int32_t money = shop["consume_item"][i].i(), price = shop["consume_num"][i].i();
            check("the mysterious shop", thing, count, money, price);
            note(elsewhere, thing[0].i(), count[0].i(), money, price);
        }
        prices.merge(elsewhere);
    }
    double coinsPerIngot() const {
        constexpr int32_t bar = 210299002;
        for (const Value& row : tables["mall"][2].items())
            if (row.i("item_id") == bar)
                return tables["gamegift"][tables["prop"][bar]["effect"].i("value")]["award"][0]["award_num"][0].d() /
                       row.i("price");
        throw std::runtime_error("the mall has no bars of gold");
    }
    void note(std::map<int32_t, double>& all, int32_t thing, int32_t count, int32_t money, int32_t price) {
        double each = price * prices.at(money) / count;
        auto [known, isNew] = all.emplace(thing, each);
        if (!isNew) known->second = std::min(known->second, each);
    }
    // To a man: what is for women he doesn't get.
    double worth(const Value& things, const Value& counts, double otherwise = unsold) const {
        double sum = 0;
        for (int64_t i = 0; i < std::ssize(things.items()); ++i)
            if (tables["item"][things[i].i()].i("sex") != 2) sum += priceOf(things[i].i(), otherwise) * counts[i].i(1);
        return sum;
    }
    double priceOf(int32_t thing, double otherwise) const {
        auto price = prices.find(thing);
        const Value& pack = tables["gamegift"][thing]["award"][0];
        if (price != prices.end()) return price->second;
        return pack.isNull() ? otherwise : worth(pack["award_item"], pack["award_num"], otherwise);
    }
    void check(const std::string& where, const Value& things, const Value& counts, int32_t money, double price,
               double before = 0) {
        double now = price * prices.at(money), usual = worth(things, counts), known = worth(things, counts, 0);
        std::string what = "\n" + where + ", " + nameOf(things[0].i()) + ": " + Value(now).s();
        if (now >= usual) broken += what + ", and elsewhere " + Value(usual).s();
        if (before * prices.at(money) > known || (before && before <= price))
            broken += what + ", and before " + Value(before).s() + ", and elsewhere " + Value(known).s();
    }
};

TEST_F(PromisesOfPrices, AreBetterThanTheMall) {
    for (const Value::Field& store : tables["time_limit_store"].fields())
        for (const Value& row : store.value.items()) {
            int32_t thing = row.i("item_id"), tenths = row.i("discount");
            double price = row["price"][1].d() * prices.at(row["price"][0].i());
            if (tenths && std::abs(price * 10 - prices.at(thing) * tenths) > 1e-6)
                broken += "\n" + nameOf(thing) + " has another discount";
        }
    for (const Value& level : tables["VIP"]["vip_item"].items())
        check("a pack for VIPs", level["vip_item"], level["vip_num"], level["xianjia"][0].i(), level["xianjia"][1].i(),
              level["yuanjia"][1].i());
    for (const Value::Field& sale : tables["operations"].fields())
        for (const Value& row : sale.value["rows"].items()) {
            std::vector<Value> things, counts;
            for (const Value& item : row["items"].items()) {
                things.push_back(item[0]);
                counts.push_back(item[1]);
            }
            const Value& costs = row["costs"];
            if (sale.value.i("type") == 502)
                check(sale.value.s("name"), things, counts, costs[0][0].i(), costs[0][1].i(), costs[0][2].i());
            if (sale.value.i("type") != 505) continue;
            for (size_t i = 0; i < things.size(); ++i) {
                const Value& cost = costs[static_cast<int64_t>(i)];
                check(sale.value.s("name"), std::vector{things[i]}, std::vector{counts[i]}, cost[0].i(), cost[1].i());
            }
        }
    for (int32_t id : {1013, 2001, 2047, 2017, 2052, 2036, 2048, 3002, 3012})
        for (const Value& row : tables["other_activity"][id].items()) {
            bool isMerged = id >= 3000, isBox = id == 2048;
            int32_t price = isBox ? row.i("special_condition") : row["consume_num"][0].i();
            int32_t before = isMerged ? row.i("get_condition1") : 0;
            check(tables["activity_info"][id].s("name"), row["award_items"], row["award_num"],
                  row["consume_item"][0].i(ingots), price, before);
            if (isMerged && row["special_condition_desc"].i() * before != price * 10)
                broken += "\n" + nameOf(row["award_items"][0].i()) + " has another discount";
        }
}

}  // namespace
