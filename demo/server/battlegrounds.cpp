// Hands what is asked of a battleground to whoever keeps it.
#include "Asked.h"
#include "Deeds.h"
#include "Excursion.h"
#include "features/crossserver/battles/events.h"
#include "features/crossserver/battles/messages.h"
#include "features/dungeons/team/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnBattleground.h"
#include "OnCommand.h"
#include "Server.h"
#include "world/notices/messages.h"

namespace battlegrounds {

using namespace demo;

constexpr int32_t unknown = -3108;

BattlegroundCommands keeperOf(int32_t id) {
    constexpr int32_t forTeams = 14;
    bool isTeams = table("kf_battle")[id].i("type") == forTeams;
    auto commands = OnBattleground::find(isTeams ? MAP_TEAMS : id);
    return commands ? *commands : BattlegroundCommands();
}
template <auto part, class... A> NoAnswer hand(Role& role, int32_t id, A... values) {
    auto run = keeperOf(id).*part;
    if (!run) throw Refused{unknown};
    run(role, id, values...);
    return {};
}

using Commands = BattlegroundCommands;
const OnCommand state(askBattleground, [](Role& role, int32_t id) {
    if (keeperOf(id).state) return hand<&Commands::state>(role, id);
    role.send(askBattleground, BattlegroundState{.id = id});  // a client asks for all of them when it comes
    return NoAnswer{};
});
void stopWaiting(Role& role, int32_t but) {
    for (const auto& [id, keeper] : OnBattleground::all())
        if (id != but && keeper.waits && keeper.waits(role, id)) keeper.match(role, id, 0);
}
// For one at a time: whoever wishes another one gives up the first.
const OnCommand match(joinBattleground, [](Role& role, int32_t id, int32_t wish) {
    hand<&Commands::match>(role, id, wish);
    if (wish) stopWaiting(role, id);
    return NoAnswer{};
});
// Who stays away waits no more: he would be taken along as soon as he is back, whatever he wants by then.
const OnDeed leaves([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Lost) return;
    role.server.after(toComeBack * 1000, role, [](Role& role) {
        if (!role.gate) stopWaiting(role, 0);
    });
});
const OnCommand enter(Events::MobileKuaFuIntoBattleground,
                      [](Role& role, int32_t id) { return hand<&Commands::enter>(role, id); });
const OnCommand leave(leaveBattleground, [](Role& role, int32_t id) { return hand<&Commands::leave>(role, id); });

const OnCommand ranking(askBattleRanking, [](Role& role, const RankingOf& wanted) {
    return hand<&Commands::ranking>(role, wanted.id, wanted.division);
});

}  // namespace battlegrounds

void demo::tellRanking(Role& role, BattleRanking ranking) {
    std::ranges::stable_sort(ranking.rows, std::greater(), &BattleRanked::jifen);
    for (size_t i = 0; i < ranking.rows.size(); ++i)
        if (ranking.rows[i].id == role.record.id) ranking.own.index = static_cast<int32_t>(i) + 1;
    shorten(ranking.rows);
    role.send(askBattleRanking, ranking);
}

void demo::tellRanking(Role& role, int32_t id, int64_t (*pointsOf)(Role& role)) {
    BattleRanking ranking{id, {}, {pointsOf(role)}};
    role.server.accounts.eachRole([&](Role& other) {
        if (int64_t points = pointsOf(other))
            ranking.rows.push_back({other.record.id, other.record.nickname, points, other.record.faction});
    });
    tellRanking(role, std::move(ranking));
}
