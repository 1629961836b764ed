// On some evenings the eight sides fight for the dragon city. Whoever has touched the pillar last holds it, which
// brings his side points.
#include "DragonWar.h"
#include "Bag.h"
#include "Deeds.h"
#include "Fighter.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "Hours.h"
#include "OnCommand.h"
#include "OnGate.h"

using namespace demo;

namespace {

constexpr int32_t war = 36000, dragon = 500930030;
constexpr size_t sideCount = 8;

struct Score {
    int64_t role;
    int32_t kills = 0, points = 0;
};
struct DragonWar {
    explicit DragonWar(Server& server) : server(server) {}

    Score& of(int64_t role) {
        auto found = std::ranges::find(scores, role, &Score::role);
        return found == scores.end() ? scores.emplace_back(Score{role}) : *found;
    }
    int32_t placeOf(int64_t role) const {
        auto found = std::ranges::find(scores, role, &Score::role);
        if (found == scores.end() || !found->points) return 0;
        return 1 + static_cast<int32_t>(
                       std::ranges::count_if(scores, [&](const Score& one) { return one.points > found->points; }));
    }
    Server& server;
    int32_t begins = 0, ends = 0;  // in seconds
    std::vector<Score> scores;
    std::array<int32_t, sideCount> points{};
    int32_t holder = 0;  // the side that has the pearl
    bool isDragonDead = false;
};

int32_t sideOf(const Role& role) {
    auto side = static_cast<int32_t>(role.record.id / 100000 % static_cast<int64_t>(sideCount));
    return side ? side : static_cast<int32_t>(sideCount);
}
DragonWar& warOf(const Role& role) { return role.server.get<DragonWar>(); }
bool isThere(Role& role) { return role.get<Player>().scene && role.get<Player>().scene->id == war; }
bool isFighting(Role& role) {
    int32_t now = role.server.seconds();
    return isThere(role) && now >= warOf(role).begins && now < warOf(role).ends;
}
template <class F> void eachFighter(Server& server, F f) {
    server.accounts.eachRole([&](Role& role) {
        if (role.gate && role.record.sceneId == war) f(role);
    });
}

void tell(Role& role) {
    DragonWar& own = warOf(role);
    const Score& score = own.of(role.record.id);
    int32_t now = own.server.seconds();
    bool isEarly = now < own.begins;
    role.send(801105, Battlefield::Phase{score.kills, score.points, isEarly,
                                         std::max((isEarly ? own.begins : own.ends) - now, 0),
                                         own.isDragonDead || own.holder, own.holder});
    BattleRanks ranking{.own = own.placeOf(role.record.id)};
    for (size_t side = 0; side < sideCount; ++side) ranking.sides[side].points = own.points[side];
    for (const Score& one : own.scores)
        if (auto player = one.points ? own.server.accounts.findRole(one.role) : nullptr)
            ranking.ranks.push_back({one.role, player->record.nickname, one.points, sideOf(*player)});
    role.send(801103, ranking);
}

void reward(Role& role, const std::string& of, int32_t place) {
    const Value& terms = table("battle")[war];
    int row = MoreUtil::rankOf(terms[of + "_rank"], place);
    if (row >= 0) role.get<Bag>().reward(terms[of + "_item"][row], terms[of + "_item_num"][row]);
}

void end(DragonWar& own) {
    constexpr int32_t dragonWar = 12;
    eachFighter(own.server, [&](Role& role) {
        int32_t mine = own.points[static_cast<size_t>(sideOf(role)) - 1], place = own.placeOf(role.record.id);
        auto better = std::ranges::count_if(own.points, [&](int32_t points) { return points > mine; });
        tell(role);
        reward(role, "zy", static_cast<int32_t>(better) + 1);
        reward(role, "gr", place);
        role.send(801104, dragonWar, place);
    });
}

// Once a second, as long as it lasts.
void watch(DragonWar& own) {
    constexpr int32_t forPearl = 2;
    if (own.server.seconds() >= own.ends) return end(own);
    if (own.holder) own.points[static_cast<size_t>(own.holder) - 1] += forPearl;
    std::ranges::stable_sort(own.scores, std::greater(), &Score::points);
    eachFighter(own.server, tell);
    own.server.after(1000, own.server.world.scene(war), [own = &own] { watch(*own); });
}

// Whoever comes first in its hour finds it prepared. At other times the place is open as well.
const OnGate gate(war, [](Role& role) {
    const Value& hour = table("activity")[58];
    DragonWar& own = warOf(role);
    int32_t now = role.server.seconds(), left = leftOf(role.server, hour["open_time"][0].i(), hour["open_time"][1].i());
    if (!left || now < own.ends || hour["open_week"][0].i() != Calendar(role.server.now()).weekDay) return;
    own.scores.clear(), own.points = {}, own.holder = 0, own.isDragonDead = false;
    own.ends = now + left, own.begins = std::min(now + table("battle")[war].i("ready_time"), own.ends);
    role.server.after(1000, role.server.world.scene(war), [own = &own] { watch(*own); });
});

const OnDeed arrived([](Role& role, Deed deed, int32_t what, int32_t) {
    constexpr int32_t sceneIsReady = 100009;
    if (deed == Deed::Asked && what == sceneIsReady && role.record.sceneId == war) tell(role);
});

void score(Role& role, int32_t points) {
    DragonWar& own = warOf(role);
    Score& mine = own.of(role.record.id);
    ++mine.kills, mine.points += points;
    own.points[static_cast<size_t>(sideOf(role)) - 1] += points;
}
const OnDeed killed([](Role& role, Deed deed, int32_t monster, int32_t) {
    if (deed != Deed::Killed || !isFighting(role)) return;
    score(role, table("robot")[monster].i("lvl"));
    if (monster == dragon) warOf(role).isDragonDead = true;
});
const OnFall fell([](Role& role, Living& killer) {
    constexpr int32_t forPlayer = 50;
    Player* winner = killer.master();
    if (winner && isFighting(role) && sideOf(winner->role) != sideOf(role)) score(winner->role, forPlayer);
});
const OnBlow early([](Role& role, int64_t damage, const Living&) {
    return isThere(role) && role.server.seconds() < warOf(role).begins ? int64_t{0} : damage;
});

}  // namespace

void demo::takePillar(Role& role) {
    warOf(role).holder = sideOf(role);
    eachFighter(role.server, tell);
}
