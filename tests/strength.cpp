#include "gamedata/Strength.h"
#include "base/random.h"
#include "data/World.h"
#include "Fighter.h"
#include "PackageServer.h"
#include "world/replication/messages.h"

namespace {

Value given;  // to all who play, besides what they have
const demo::OnStrength more([](demo::Role&) -> const Value& { return given; });

// Where a list of attributes gives something, for whatever class or level.
void findGiven(const Value& table, std::set<int32_t>& places) {
    auto isGiven = [](auto isGiven, const Value& number) -> bool {
        return number.size()
                   ? std::ranges::any_of(number.items(), [&](const Value& one) { return isGiven(isGiven, one); })
                   : number.d() != 0;
    };
    for (const Value::Field& field : table.fields())
        if (field.key.s() != "property") findGiven(field.value, places);
        else
            for (int32_t place = 0; place < std::ssize(field.value.items()); ++place)
                if (isGiven(isGiven, field.value[place])) places.insert(place);
    for (const Value& one : table.items()) findGiven(one, places);
}

struct PackageStrength : PackageServer {
    demo::Player* player = nullptr;
    demo::Monster* foe = nullptr;

    PackageStrength() {
        constexpr int32_t strong = 500930030;
        role(a).record.lvl = 60;
        ask(a, beReady);
        player = &role(a).get<demo::Player>();
        foe = &player->scene->spawn(strong, player->scene->openNear(player->cell()));
    }
    ~PackageStrength() override { given = {}; }

    void give(std::initializer_list<int32_t> places, double amount) {
        std::vector<Value> all(Strength::count, 0);
        for (int32_t place : places) all[static_cast<size_t>(place)] = amount;
        given = all;
        for (auto run : demo::OnWear::all()) run(player->role);
    }
    // What he does to the monster, what it leaves him, and how much he can bear.
    int64_t worth() {
        const PlayerRecord& record = player->role.record;
        int64_t sum = record.maxhp + record.maxmp + record.maxNeiGongMP;
        randomRow.seed(1);
        for (int blow = 0; blow < 500; ++blow) {
            foe->hp = foe->maxhp;
            player->hp = player->maxhp / 2;
            demo::strike(*player, *foe);
            demo::strike(*foe, *player);
            sum += foe->maxhp - foe->hp + player->hp;
        }
        return sum;
    }
};

// A new one that the fight doesn't count fails here.
TEST_F(PackageStrength, WhateverATableGivesCounts) {
    const Value tables = World(inSources()).tables;
    std::set<int32_t> places{Strength::MoreLife, Strength::MoreForce};  // those have fields of their own
    for (const Value::Field& table : tables.fields())
        if (table.key.s() != "down_level") findGiven(table.value, places);  // there it is what they are worth
    for (const Value::Field& row : tables["xilian"].fields())
        for (const Value& place : row.value["index"].items()) places.insert(place.i());
    for (const Value::Field& row : tables["yuanshen"].fields())
        for (const Value& place : row.value["shuxing_id"].items()) places.insert(place.i());
    give({}, 0);
    int64_t before = worth();
    for (int32_t place : places) {
        if (place < Strength::Hit) continue;  // life, attack and defence
        give({place}, Strength::isShare(place) ? 2000 : 100);
        EXPECT_GT(worth(), before) << place;
    }
}

TEST_F(PackageStrength, ArmourNeverTakesAWholeBlow) {
    constexpr int32_t blows = 100;
    int64_t attack = static_cast<int64_t>(foe->strength()[Strength::Attack]), felt = 0;
    give({Strength::Defence, Strength::Defence + 1}, 3. * static_cast<double>(attack));
    for (int blow = 0; blow < blows; ++blow) {
        player->hp = player->maxhp;
        demo::strike(*foe, *player);
        felt += player->maxhp - player->hp;
    }
    EXPECT_GT(felt, blows * attack / 6);
}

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

TEST_F(PackageStrength, NobodyBecomesUntouchable) {
    give({Strength::Dodge, Strength::Toughness, Strength::Protection, Strength::LessDamage}, 1e6);
    int felt = 0;
    for (int blow = 0; blow < 100; ++blow) {
        player->hp = player->maxhp;
        demo::strike(*foe, *player);
        felt += player->maxhp - player->hp > 1;
    }
    EXPECT_GT(felt, 40);
}

}  // namespace
