#pragma once
#include "base/Rows.h"
#include "features/crossserver/battles/messages.h"
#include "Server.h"

#include <array>

namespace demo {

enum class Verdict : uint8_t { Won, Drawn, Lost };

// How a character fares in duels: the points of this week, which is a season, and what he has done for the tasks.
struct Duellist {
    static constexpr const char* saved = "duels";

    explicit Duellist(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(coins, points, best, day, today, season, taken, bestOfAll); }

    struct Count {
        int32_t fights = 0, wins = 0;
    };
    void newDay();  // what counts for a day alone begins anew
    void finish(Verdict verdict);
    int32_t grade() const { return gradeOf(points); }
    // The highest points of all seasons, which decide what the shop sells to the player.
    int32_t bestEver() const { return std::max(best, bestOfAll); }
    static int32_t gradeOf(int32_t points);
    void gainCoins(int32_t gain);  // or loses some

    Role& role;
    int32_t coins = 0, points = 0, best = 0, day = 0;
    Count today, season;
    std::map<int32_t, int32_t> taken;  // tasks whose reward he has
    int32_t bestOfAll = 0;             // the highest points of the seasons that are over
};

// Two who wait for the same scene fight there. Whoever fights there says what it means for them:
//   const OnDuel season(37000, [](Role& role, Verdict verdict, const std::string& foe) { ... });
struct OnDuel : Rows<OnDuel, int32_t, void (*)(Role& role, Verdict verdict, const std::string& foe)> {
    using Rows::Rows;
};
void waitForDuel(Role& role, int32_t scene, int32_t wish);
void waitForDuel(Role& role, int32_t scene, int32_t wish, int64_t foe);  // for nobody else, where there is one
bool waitsForDuel(Role& role, int32_t scene);
void callOffDuel(Role& role);  // he waits no longer, and didn't wish so
void enterDuel(Role& role, int32_t scene);
void leaveDuel(Role& role, int32_t scene);
bool awaitsFight(Role& role);  // he is in a duel that hasn't begun
// When nobody has come after some seconds, the server sends an opponent of its own.
void sendRival(Role& role, int32_t scene);

}  // namespace demo
