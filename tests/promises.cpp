// Windows show what the player can get from a boss, a dungeon, an event or a shop. These tests compare the items that
// are shown with the tables from which the server takes the rewards and prices. All tables of the demo world are
// checked.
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

// `broken` collects the promises that aren't kept, one per line. The test fails if there are any.
struct Promises : testing::Test {
    const Value& tables = demoTables();
    std::string broken;
    ~Promises() override { EXPECT_EQ(broken, ""); }

    std::string nameOf(int32_t item) const { return tables["item"][item].s("name") + " " + std::to_string(item); }
};

// Adds the numbers of a list, and of the lists in it, to `numbers`.
void addAll(const Value& list, std::set<int32_t>& numbers) {
    if (list.kind() == Value::Number) numbers.insert(list.i());
    for (const Value& element : list.items()) addAll(element, numbers);
}

// Collects in `given` the items that a player can get at a place: the drops of its monsters and the rewards for
// winning.
struct PromisesOfPlaces : Promises {
    static constexpr int32_t season = 37000;
    std::set<int32_t> given, visited;  // items, and places that were added already

    void addMonster(int32_t monster) {
        for (const Value& drop : tables["drop"][monster]["items"].items()) given.insert(drop.i("item"));
    }
    // An NPC may lead the player to another place, or exchange items that he has found.
    void addNpc(int32_t npc) {
        addPlace(tables["robot"][npc].i("type"));
        addPlace(tables["npc_show"][npc].i("scid"));
        addAll(tables["change"][npc]["item_list"], given);
    }
    void addScene(int32_t id) {
        const Value& scene = tables["scene"][id];
        for (const Value::Field& monster : scene["monster"].fields()) addMonster(monster.key.i());
        for (const Value::Field& npc : scene["npc"].fields()) addNpc(npc.key.i());
        // Exits to scenes that have exits themselves lead back into the open world, and aren't followed.
        for (const Value& exit : scene["exits"].items())
            if (int32_t next = exit.i("id"); tables["scene"][next]["exits"].isNull()) addPlace(next);
    }
    // Adds the rewards in a row of a table, however they are nested by rank and by side. Columns with numbers and ranks
    // are skipped.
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
    // Adds all that a player can get at a place. `id` is the number of a scene, a travel station, a battle, a dungeon
    // or a monster: a number that a table lacks adds nothing. The first scene of a dungeon has the number behind it.
    void addPlace(int32_t id) {
        if (!id || !visited.insert(id).second) return;
        addMonster(id);
        addScene(id);
        for (const Value& scene : tables["post"][id]["scene"].items()) addPlace(scene.i());
        for (const char* kind : {"battle", "kf_battle", "duplicate", "league_battle"}) addAwards(tables[kind][id]);
        addMonster(tables["battle"][id].i("flag_id"));
        if (!tables["script"][id].isNull()) addPlace(id + 1);
        // The server knows which place these entrances lead to, but no table says it.
        for (auto [door, place] : {std::pair(355, 14501), {455, 445}, {750, season}})
            if (id == door) addPlace(place);
        constexpr int32_t escorts = 11, guildGuards = 23700;
        if (id == escorts) addAll(tables["escort"]["single"]["car"], given);
        if (id == guildGuards) addAwards(tables["league_tafang"]);
    }
    // The items in the first row of an event.
    static Value itemsOf(const Value& operation) {
        Value items;
        for (const Value& item : operation["rows"][0]["items"].items()) items.push(item[0]);
        return items;
    }
    // Notes each item of `shown` that wasn't given by the places that were added, and then forgets these places.
    void check(const std::string& where, const Value& shown) {
        constexpr int32_t experience = 5, prestige = 9;  // the player gets them for all that he does
        std::set<int32_t> promised;
        addAll(shown, promised);
        for (int32_t item : promised)
            if (!given.contains(item) && item != experience && item != prestige)
                broken += "\n" + where + ": " + nameOf(item);
        given.clear();
        visited.clear();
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

// Checks the rewards that are shown for dungeons, training rooms, battles and the steps of an event that are sold for
// ingots.
TEST_F(PromisesOfPlaces, OfDungeonsComeTrue) {
    for (const Value::Field& dungeon : tables["script"].fields())
        for (const char* list : {"show_item", "rwydshow_item"})
            check(tables["duplicate"][dungeon.key.i()].s("name"), dungeon.value[list], dungeon.key.i());
    for (const Value::Field& room : tables["liangong"].fields())
        check(tables["scene"][room.key.i()].s("name"), room.value["item_show"], room.key.i());
    for (const Value::Field& battle : tables["kf_battle"].fields())
        for (const char* list : {"show_item", "showitem"}) {
            if (battle.key.i() == season) continue;  // its rewards are taken from the list that is shown
            addPlace(battle.value.i("enter_fb"));
            check("battle " + battle.key.s(), battle.value[list], battle.key.i());
        }
    for (const Value& step : tables["back_gaosheng"][1].items()) {
        addAwards(step);
        check("a step for " + step.s("recharge_num"), step["show_item"]);
    }
}

// NPCs show the rewards of the scenes that they lead to, either for each scene or all in one list.
TEST_F(PromisesOfPlaces, OfPeopleComeTrue) {
    for (const Value::Field& npc : tables["npc_show"].fields()) {
        const Value &row = tables["robot"][npc.key.i()], &awards = npc.value["award_item"],
                    &scenes = tables["post"][row.i("type")]["scene"];
        bool isListForEachScene = npc.value.i("jiemian");
        for (int64_t i = 0; isListForEachScene && i < std::ssize(awards.items()); ++i)
            check(row.s("name"), awards[i], scenes[i].i());
        addNpc(npc.key.i());
        check(row.s("name"), awards);
    }
}

// If the player lacks an item, a hint leads him to monsters or NPCs that give it. The column "get" lists them as
// "(scene,monster or NPC,0,0)|(…)".
TEST_F(PromisesOfPlaces, OfHintsComeTrue) {
    for (const Value::Field& hint : tables["chanchu"].fields()) {
        std::string ways = hint.value.s("get");
        bool isSold = ways.find("new_shangcheng") != ways.npos;
        // The hint leads to a window, whose items aren't checked here.
        if (ways.find('<') != ways.npos && !isSold) continue;
        for (const Value::Field& page : tables["mall"].fields())
            for (const Value& row : page.value.items())
                if (isSold) given.insert(row.i("item_id"));
        for (size_t at = ways.find('('); at != ways.npos; at = ways.find('(', at + 1)) {
            int32_t target = std::stoi(ways.substr(ways.find(',', at) + 1));
            addMonster(target);
            addNpc(target);
        }
        check("hint " + hint.key.s(), hint.value["item"]);
    }
}

TEST_F(PromisesOfPlaces, OfTheCalendarComeTrue) {
    for (const Value::Field& activity : tables["activity"].fields()) {
        std::string way = activity.value.s("open");  // the number of a place, or a link to an NPC
        addPlace(std::atoi(way.c_str()));
        if (size_t npc = way.find(",8005"); npc != way.npos) addNpc(std::stoi(way.substr(npc + 1)));
        for (auto [id, place] : {std::pair(26, 30600), {58, 36000}})  // the siege of the dead, and the dragon city
            if (activity.key.i() == id) addPlace(place);
        check(activity.value.s("name"), activity.value["award"]);
    }
}

// Checks pages of windows that show the rewards of certain places, by the name of the page.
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
        {"bosses outside", itemsOf(operations[31]), {500910003, 500910009}},
        {"one's own bosses", itemsOf(operations[88]), {22000, 22100, 22200}},
        {"bosses that leave more", itemsOf(operations[53]), {500960004, 500960021, 500960022, 500960023, 500960024}},
    };
    for (const auto& [name, items, places] : pages) {
        for (int32_t place : places) addPlace(place);
        check(name, items);
    }
    for (const Value::Field& row : tables["random"].fields()) addAll(row.value["show"], given);
    check("the hunt for treasures", itemsOf(operations[30]));
    for (const Value::Field& page : tables["exchange"].fields())
        for (const Value::Field& item : page.value.fields()) given.insert(item.key.i());
    check("what points of the hunt buy", itemsOf(operations[87]));
}

// Players with a second class wear special equipment for it. So packs for them must not contain equipment of a first
// class.
TEST_F(Promises, ToTheSecondClassFitIt) {
    constexpr int32_t secondClassEquipment = 101;
    for (const Value::Field& activity : tables["other_activity"].fields())
        for (const Value& pack : activity.value.items())
            for (const Value& reward : pack["award_items"].items()) {
                const Value& item = tables["item"][reward.i()];
                bool isForFirstClass = item.i("job") && item.i("type") != secondClassEquipment;
                if (pack.i("career_limit") && isForFirstClass) broken += "\n" + nameOf(reward.i());
            }
}

// Some travel stations charge attack chances, and an attack on a boss costs chances, too. The most chances that a
// player gets without buying any must be enough for both.
TEST_F(Promises, BossesCanBeFoughtBehindTheirDoors) {
    constexpr int32_t chances = 18;
    int32_t mostChances = tables["fight_sundry"][21][0].i();  // players get no more than this without buying them
    for (const Value::Field& station : tables["post"].fields())
        for (int64_t i = 0; i < std::ssize(station.value["scene"].items()); ++i) {
            int32_t toll = station.value["type1"][i].i() == chances ? station.value["type1_num"][i].i() : 0;
            for (const Value::Field& monster : tables["scene"][station.value["scene"][i].i()]["monster"].fields())
                if (const Value& boss = tables["robot"][monster.key.i()]; boss.i("boss_point") + toll > mostChances)
                    broken += "\n" + boss.s("name") + " behind the door " + station.key.s();
        }
}

// A VIP player sees the dungeons for his own VIP level and for the next one. If a level had none, a player who reaches
// it would see fewer dungeons than before.
TEST_F(Promises, EachVipLevelHasItsBoss) {
    std::set<int32_t> levels;
    for (const Value::Field& dungeon : tables["duplicate"].fields())
        if (int32_t level = dungeon.value.i("vip_level")) levels.insert(level);
    EXPECT_EQ(*levels.rbegin(), std::ssize(levels));
}

// Beside each list of items is a list of their counts, such as "sub_item" and "sub_num". Both must have the same
// length.
struct PromisesOfNumbers : Promises {
    // Whether two lists have the same length, and so have the lists in them. True if one of the values is no list.
    static bool haveSameLengths(const Value& items, const Value& counts) {
        if (items.kind() != Value::List || counts.kind() != Value::List) return true;
        for (int64_t i = 0; i < std::ssize(items.items()); ++i)
            if (!haveSameLengths(items[i], counts[i])) return false;
        return items.size() == counts.size();
    }
    // Checks a row of a table, and all lists and rows in it.
    void check(const std::string& where, const Value& row) {
        for (const Value::Field& field : row.fields()) {
            std::string name = field.key.s();
            if (name == "award_items" && row["award_num"].isNull()) broken += "\n" + where + " has no numbers";
            size_t item = name.find("item");
            if (item != name.npos && !name.ends_with("num"))
                for (const std::string& counts : {name + "_num", name + "num", name.substr(0, item) + "num"})
                    if (counts != name && !haveSameLengths(field.value, row[counts]))
                        broken += "\n" + where + "." + name;
            check(where + "." + name, field.value);
        }
        for (int64_t i = 0; i < std::ssize(row.items()); ++i) check(where + "." + std::to_string(i), row[i]);
    }
};

// Each item in each table has a count.
TEST_F(PromisesOfNumbers, AreThereForEachThing) {
    for (const Value::Field& table : tables.fields()) check(table.key.s(), table.value);
}

// `prices` are the prices of items in ingots: those of the mall, and for items that the mall doesn't sell those of the
// other shops.
struct PromisesOfPrices : Promises {
    static constexpr int32_t ingots = 1, coins = 4, female = 2;
    static constexpr double unsold = 1e9;  // the price of an item that no shop sells
    std::map<int32_t, double> prices{{ingots, 1}, {coins, 1 / coinsPerIngot()}};

    // Reads the prices of the mall, of the shop with changing offers and of the mysterious shop.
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
            std::vector<Value> item{shop["award_items"][i]}, count{shop["award_num"][i]};
            int32_t money = shop["consume_item"][i].i(), price = shop["consume_num"][i].i();
            check("the mysterious shop", item, count, money, price);
            note(elsewhere, item[0].i(), count[0].i(), money, price);
        }
        prices.merge(elsewhere);
    }
    // Returns the number of coins that an ingot buys: the mall sells a bar of gold for ingots, and using the bar gives
    // coins.
    double coinsPerIngot() const {
        constexpr int32_t bar = 210299002;
        for (const Value& row : tables["mall"][2].items())
            if (row.i("item_id") == bar) {
                int32_t pack = tables["prop"][bar]["effect"].i("value");
                double coinsInBar = tables["gamegift"][pack]["award"][0]["award_num"][0].d();
                return coinsInBar / row.i("price");
            }
        throw std::runtime_error("the mall has no bars of gold");
    }
    // Adds the price of one item, given the price of `count` of them in the currency `money`. The lowest price counts.
    void note(std::map<int32_t, double>& lowest, int32_t item, int32_t count, int32_t money, int32_t price) {
        double each = price * prices.at(money) / count;
        auto [known, isNew] = lowest.emplace(item, each);
        if (!isNew) known->second = std::min(known->second, each);
    }
    // Returns the price of all items of a pack together in the shops. Clothes for women are in the packs beside those
    // for men, and don't count. `otherwise` is the price of items that no shop sells.
    double worth(const Value& items, const Value& counts, double otherwise = unsold) const {
        double sum = 0;
        for (int64_t i = 0; i < std::ssize(items.items()); ++i)
            if (tables["item"][items[i].i()].i("sex") != female)
                sum += priceOf(items[i].i(), otherwise) * counts[i].i(1);
        return sum;
    }
    // The price of one item. Packs that no shop sells cost as much as their contents.
    double priceOf(int32_t item, double otherwise) const {
        auto price = prices.find(item);
        const Value& pack = tables["gamegift"][item]["award"][0];
        if (price != prices.end()) return price->second;
        return pack.isNull() ? otherwise : worth(pack["award_item"], pack["award_num"], otherwise);
    }
    // An offer must be cheaper than its items in the shops. The old price `before`, which the window shows crossed out,
    // must be higher than the new one, but not higher than the price in the shops. 0 if no old price is shown.
    void check(const std::string& where, const Value& items, const Value& counts, int32_t money, double price,
               double before = 0) {
        double offered = price * prices.at(money), inShops = worth(items, counts);
        double soldInShops = worth(items, counts, 0);  // without the items that no shop sells
        std::string offer = "\n" + where + ", " + nameOf(items[0].i()) + ": " + Value(offered).s();
        if (offered >= inShops) broken += offer + ", and in the shops " + Value(inShops).s();
        bool isOldPriceTooHigh = before * prices.at(money) > soldInShops;
        bool isOldPriceTooLow = before && before <= price;
        if (isOldPriceTooHigh || isOldPriceTooLow)
            broken += offer + ", and before " + Value(before).s() + ", and in the shops " + Value(soldInShops).s();
    }
};

// Checks each kind of sale. Their tables have the items and the prices in different columns.
struct PromisesOfSales : PromisesOfPrices {
    void checkDiscounts();
    void checkVipPacks();
    void checkEventSales();
    void checkActivitySales();
};

// The shop with changing offers shows a discount in tenths.
void PromisesOfSales::checkDiscounts() {
    for (const Value::Field& store : tables["time_limit_store"].fields())
        for (const Value& row : store.value.items()) {
            int32_t item = row.i("item_id"), tenths = row.i("discount");
            double price = row["price"][1].d() * prices.at(row["price"][0].i());
            if (tenths && std::abs(price * 10 - prices.at(item) * tenths) > 1e-6)
                broken += "\n" + nameOf(item) + " has another discount";
        }
}

void PromisesOfSales::checkVipPacks() {
    for (const Value& level : tables["VIP"]["vip_item"].items()) {
        const Value &price = level["xianjia"], &oldPrice = level["yuanjia"];
        check("a pack for VIPs", level["vip_item"], level["vip_num"], price[0].i(), price[1].i(), oldPrice[1].i());
    }
}

// A sale of packs has one price for all items of a row, other sales have a price for each item.
void PromisesOfSales::checkEventSales() {
    constexpr int32_t packSale = 502, singleSale = 505;
    for (const Value::Field& sale : tables["operations"].fields())
        for (const Value& row : sale.value["rows"].items()) {
            std::vector<Value> items, counts;
            for (const Value& item : row["items"].items()) {
                items.push_back(item[0]);
                counts.push_back(item[1]);
            }
            const Value& costs = row["costs"];
            if (sale.value.i("type") == packSale)
                check(sale.value.s("name"), items, counts, costs[0][0].i(), costs[0][1].i(), costs[0][2].i());
            if (sale.value.i("type") != singleSale) continue;
            for (size_t i = 0; i < items.size(); ++i) {
                const Value& cost = costs[static_cast<int64_t>(i)];
                check(sale.value.s("name"), std::vector{items[i]}, std::vector{counts[i]}, cost[0].i(), cost[1].i());
            }
        }
}

// Activities from 3000 on take place after servers were merged. Only they show an old price and a discount.
void PromisesOfSales::checkActivitySales() {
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

TEST_F(PromisesOfSales, AreBetterThanTheMall) {
    checkDiscounts();
    checkVipPacks();
    checkEventSales();
    checkActivitySales();
}

}  // namespace
