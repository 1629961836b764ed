#include "features/social/rankings/events.h"
#include "features/social/rankings/messages.h"

#include "Asked.h"
#include "OnRanking.h"
#include "Rebirths.h"
#include "Server.h"

namespace rankings {

using namespace demo;

const OnRanking level(1, [](Role& role) { return role.record.lvl; });
const OnRanking power(2, [](Role& role) { return role.record.zhandou; });

const OnCommand list(listRanking, [](Role& role, const RankingRequest& page) {
    std::vector<Ranked> all = rankedBy(role, page.type, page.minType);
    Ranking ranking{static_cast<int32_t>(all.size()), {}};
    auto rows = rowsOf(all, page.from, page.to);
    ranking.rows.assign(rows.begin(), rows.end());
    return ranking;
});

const OnCommand own(Events::s_myindex, [](Role& role, int32_t type, int32_t faction) {
    const PlayerRecord& record = role.record;
    OwnRank place{0, record.id, record.nickname, record.faction, 0};
    for (const Ranked& row : rankedBy(role, type, faction))
        if (row.id == record.id) {
            place.index = row.index;
            place.value = row.value;
        }
    return place;
});

}  // namespace rankings

std::vector<Ranked> demo::rankedBy(const Role& asker, int32_t type, int32_t faction) {
    std::vector<Ranked> all;
    auto valueOf = OnRanking::find(type);
    if (!valueOf) return all;
    asker.server.accounts.eachRole([&](Role& role) {
        const PlayerRecord& record = role.record;
        int32_t value = (*valueOf)(role);
        if (value && (!faction || record.faction == faction))
            all.push_back(
                {0, record.id, record.nickname, record.familyName, record.faction, value, role.get<Rebirths>().level});
    });
    std::ranges::stable_sort(all, std::greater(), &Ranked::value);
    for (int32_t place = 0; Ranked & row : all) row.index = ++place;
    return all;
}
