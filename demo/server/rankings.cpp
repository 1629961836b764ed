// The rankings of all characters, such as by level or by combat power.
#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"

#include "Asked.h"
#include "OnRanking.h"
#include "Rebirths.h"
#include "Server.h"

namespace rankings {

using namespace demo;

constexpr int32_t byLevel = 1, byPower = 2;  // numbers of rankings
const OnRanking level(byLevel, [](Role& role) { return role.record.lvl; });
const OnRanking power(byPower, [](Role& role) { return role.record.zhandou; });

// Sends the rows `from` to `to` of a ranking. `minType` is a class, or 0 for all of them.
const OnCommand list(listRanking, [](Role& role, const RankingRequest& page) {
    std::vector<Ranked> ranked = rankedBy(role, page.type, page.minType);
    Ranking ranking{static_cast<int32_t>(ranked.size()), {}};
    auto rows = rowsOf(ranked, page.from, page.to);
    ranking.rows.assign(rows.begin(), rows.end());
    return ranking;
});

// Sends the player's own place in a ranking, which is 0 if he isn't ranked.
const OnCommand own(Events::s_myindex, [](Role& role, int32_t type, int32_t faction) {
    const PlayerRecord& record = role.record;
    OwnRank ownRank{0, record.id, record.nickname, record.faction, 0};
    for (const Ranked& row : rankedBy(role, type, faction))
        if (row.id == record.id) {
            ownRank.index = row.index;
            ownRank.value = row.value;
        }
    return ownRank;
});

}  // namespace rankings

// The characters that have a value in a ranking, the best first. With a `faction` only those of this class are listed.
std::vector<Ranked> demo::rankedBy(const Role& asker, int32_t type, int32_t faction) {
    std::vector<Ranked> ranked;
    auto valueOf = OnRanking::find(type);
    if (!valueOf) return ranked;
    asker.server.accounts.eachRole([&](Role& role) {
        const PlayerRecord& record = role.record;
        int32_t value = (*valueOf)(role);
        bool isOfClass = !faction || record.faction == faction;
        if (value && isOfClass)
            ranked.push_back(
                {0, record.id, record.nickname, record.familyName, record.faction, value, role.get<Rebirths>().level});
    });
    std::ranges::stable_sort(ranked, std::greater(), &Ranked::value);
    int32_t place = 0;
    for (Ranked& row : ranked) {
        ++place;
        row.index = place;
    }
    return ranked;
}
