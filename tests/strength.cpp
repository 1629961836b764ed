#include "gamedata/Strength.h"
#include "base/random.h"
#include "data/World.h"
#include "Fighter.h"
#include "PackageServer.h"
#include "world/replication/messages.h"

namespace {

// Attributes that the tests give to all players, besides those of their equipment.
Value given;
const demo::OnStrength giveAttributes([](demo::Role&) -> const Value& { return given; });

// Whether a number, or any number of a list, isn't 0.
bool hasAmount(const Value& value) {
    if (!value.size()) return value.d() != 0;
    return std::ranges::any_of(value.items(), hasAmount);
}

// Adds to `places` the numbers of all attributes that a table gives to any class at any level.
void findGiven(const Value& table, std::set<int32_t>& places) {
    for (const Value::Field& field : table.fields())
        if (field.key.s() != "property") findGiven(field.value, places);
        else
            for (int32_t place = 0; place < std::ssize(field.value.items()); ++place)
                if (hasAmount(field.value[place])) places.insert(place);
    for (const Value& row : table.items()) findGiven(row, places);
}

// The player fights a strong monster, and the tests change his attributes.
struct PackageStrength : PackageServer {
    demo::Player* player = nullptr;
    demo::Monster* monster = nullptr;

    PackageStrength() {
        constexpr int32_t strong = 500930030;
        role(a).record.lvl = 60;
        ask(a, beReady);
        player = &role(a).get<demo::Player>();
        monster = &player->scene->spawn(strong, player->scene->openNear(player->cell()));
    }
    ~PackageStrength() override { given = {}; }

    // Gives the player this amount of each of these attributes.
    void give(std::initializer_list<int32_t> places, double amount) {
        std::vector<Value> attributes(Strength::count, 0);
        for (int32_t place : places) attributes[static_cast<size_t>(place)] = amount;
        given = attributes;
        for (auto run : demo::OnWear::all()) run(player->role);
    }
    // A number for the player's strength: his life and force, the damage that he deals in 500 blows, and the life that
    // the monster's blows leave him. A better attribute must make it larger.
    int64_t worth() {
        const PlayerRecord& record = player->role.record;
        int64_t sum = record.maxhp + record.maxmp + record.maxNeiGongMP;
        randomRow.seed(1);
        for (int blow = 0; blow < 500; ++blow) {
            monster->hp = monster->maxhp;
            player->hp = player->maxhp / 2;
            demo::strike(*player, *monster);
            demo::strike(*monster, *player);
            sum += monster->maxhp - monster->hp + player->hp;
        }
        return sum;
    }
};

// Each attribute that any table gives must make the player stronger in a fight. A new attribute that the fight ignores
// fails here.
TEST_F(PackageStrength, WhateverATableGivesCounts) {
    const Value tables = World(inSources()).tables;
    std::set<int32_t> places{Strength::MoreLife, Strength::MoreForce};  // tables give these in fields of their own
    for (const Value::Field& table : tables.fields())
        // This table lists how much each attribute counts.
        if (table.key.s() != "down_level") findGiven(table.value, places);
    for (const Value::Field& row : tables["xilian"].fields())
        for (const Value& place : row.value["index"].items()) places.insert(place.i());
    for (const Value::Field& row : tables["yuanshen"].fields())
        for (const Value& place : row.value["shuxing_id"].items()) places.insert(place.i());
    give({}, 0);
    int64_t before = worth();
    for (int32_t place : places) {
        if (place < Strength::Hit) continue;  // life, attack and defence are tested elsewhere
        give({place}, Strength::isShare(place) ? 2000 : 100);
        EXPECT_GT(worth(), before) << place;
    }
}

// With a defence of three times the attack the player still feels more than a sixth of it.
TEST_F(PackageStrength, ArmourNeverTakesAWholeBlow) {
    constexpr int32_t blows = 100;
    int64_t attack = static_cast<int64_t>(monster->strength()[Strength::Attack]), damage = 0;
    give({Strength::Defence, Strength::Defence + 1}, 3. * static_cast<double>(attack));
    for (int blow = 0; blow < blows; ++blow) {
        player->hp = player->maxhp;
        demo::strike(*monster, *player);
        damage += player->maxhp - player->hp;
    }
    EXPECT_GT(damage, blows * attack / 6);
}

// Poison takes a percentage of the life each second. A boss has so much life that this is limited to the player's
// attack.
TEST_F(PackageStrength, PoisonTakesNoMoreFromABossThanABlow) {
    constexpr int32_t worldBoss = 500930048, poisoned = 14, percent = 4, seconds = 3;
    auto& boss = player->scene->spawn(worldBoss, player->scene->openNear(player->cell()));
    demo::affect(boss, poisoned, percent, seconds, *player);
    for (int i = 0; i < seconds; ++i) {
        server->advance(1000);
        frame();
    }
    EXPECT_LT(boss.hp, boss.maxhp);
    EXPECT_GE(boss.hp, boss.maxhp - seconds * static_cast<int64_t>(player->strength()[Strength::Attack + 1]));
}

// Even with the highest protection many of the monster's blows hit the player.
TEST_F(PackageStrength, NobodyBecomesUntouchable) {
    give({Strength::Dodge, Strength::Toughness, Strength::Protection, Strength::LessDamage}, 1e6);
    int hits = 0;
    for (int blow = 0; blow < 100; ++blow) {
        player->hp = player->maxhp;
        demo::strike(*monster, *player);
        hits += player->maxhp - player->hp > 1;
    }
    EXPECT_GT(hits, 40);
}

}  // namespace
