#pragma once
#include "base/Rows.h"
#include "features/crossserver/battles/messages.h"
#include "Server.h"

#include <array>

namespace demo {

enum class Verdict : uint8_t { Won, Drawn, Lost };

// The results of a character in duels between two players. The points belong to a season, which is a week.
struct Duellist {
    static constexpr const char* saved = "duels";

    explicit Duellist(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(coins, points, best, day, today, season, taken, bestOfAll); }

    struct Count {
        int32_t fights = 0, wins = 0;
    };
    void newDay();                 // resets the counters of the day if a new one has begun
    void finish(Verdict verdict);  // books the result of a duel
    int32_t grade() const { return gradeOf(points); }
    // The highest points of all seasons, which decide what the shop sells to the player.
    int32_t bestEver() const { return std::max(best, bestOfAll); }
    static int32_t gradeOf(int32_t points);  // the rank for these points
    void gainCoins(int32_t gain);            // a negative `gain` takes coins

    Role& role;
    int32_t coins = 0, points = 0, best = 0, day = 0;
    Count today, season;
    std::map<int32_t, int32_t> taken;  // the tasks whose rewards he has claimed
    int32_t bestOfAll = 0;             // the highest points of the seasons that are over
};

// Registers a kind of duel by its scene. Two players who wait for the same scene fight against each other. The function
// is called for both of them with the result:
//   const OnDuel season(37000, [](Role& role, Verdict verdict, const std::string& foe) { ... });
struct OnDuel : Rows<OnDuel, int32_t, void (*)(Role& role, Verdict verdict, const std::string& foe)> {
    using Rows::Rows;
};
// Lets the player wait for an opponent, or ends that if `wish` is 0.
void waitForDuel(Role& role, int32_t scene, int32_t wish);
// Lets the player wait for a duel against a certain player, or against anybody if `foe` is 0. A `wish` of 0 ends his
// waiting.
void waitForDuel(Role& role, int32_t scene, int32_t wish, int64_t foe);
bool waitsForDuel(Role& role, int32_t scene);
void callOffDuel(Role& role);  // ends the player's waiting and tells his client, because he can't fight now
void enterDuel(Role& role, int32_t scene);
void leaveDuel(Role& role, int32_t scene);
bool awaitsFight(Role& role);  // whether he is in the scene of a duel that hasn't begun yet
// If no other player has come after some seconds, the server creates an opponent.
void sendRival(Role& role, int32_t scene);

}  // namespace demo
