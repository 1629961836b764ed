// Answers the commands for battlegrounds, which several features use together: it calls the function that the feature
// has registered for the battleground in OnBattleground.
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

constexpr int32_t notOpen = -3108;

// The functions for this battleground. All dungeons for teams share those that are registered for MAP_TEAMS. Without a
// registered battleground all functions are null.
BattlegroundCommands commandsOf(int32_t id) {
    constexpr int32_t forTeams = 14;
    bool isForTeams = table("kf_battle")[id].i("type") == forTeams;
    auto commands = OnBattleground::find(isForTeams ? MAP_TEAMS : id);
    return commands ? *commands : BattlegroundCommands();
}
// Calls a function of the feature to which the battleground `id` belongs, such as &BattlegroundCommands::enter. This
// function sends the answer to the client. The command is refused if the feature has no such function.
template <auto function, class... A> NoAnswer callFeature(Role& role, int32_t id, A... values) {
    auto run = commandsOf(id).*function;
    if (!run) throw Refused{notOpen};
    run(role, id, values...);
    return {};
}

using Commands = BattlegroundCommands;
const OnCommand state(askBattleground, [](Role& role, int32_t id) {
    if (commandsOf(id).state) return callFeature<&Commands::state>(role, id);
    // A client asks for the state of all battlegrounds when it starts, also for those without an own state.
    role.send(askBattleground, BattlegroundState{.id = id});
    return NoAnswer{};
});
// Removes the player from the queues of all battlegrounds, except the one with the id `exceptId`.
void leaveQueues(Role& role, int32_t exceptId) {
    for (const auto& [id, commands] : OnBattleground::all()) {
        bool isWaiting = id != exceptId && commands.waits && commands.waits(role, id);
        constexpr int32_t stopsWaiting = 0;
        if (isWaiting) commands.match(role, id, stopsWaiting);
    }
}
// Puts the player into the queue of a battleground, or removes him from it. He can wait for only one battleground.
const OnCommand match(joinBattleground, [](Role& role, int32_t id, int32_t wantsToWait) {
    callFeature<&Commands::match>(role, id, wantsToWait);
    if (wantsToWait) leaveQueues(role, id);
    return NoAnswer{};
});
// A player who has lost his connection leaves the queues if he doesn't return in time. Otherwise he would be taken to a
// battle as soon as he logs in again.
const OnDeed leaves([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed != Deed::Lost) return;
    role.server.after(toComeBack * 1000, role, [](Role& role) {
        if (!role.gate) leaveQueues(role, 0);
    });
});
const OnCommand enter(Events::MobileKuaFuIntoBattleground,
                      [](Role& role, int32_t id) { return callFeature<&Commands::enter>(role, id); });
const OnCommand leave(leaveBattleground,
                      [](Role& role, int32_t id) { return callFeature<&Commands::leave>(role, id); });

const OnCommand ranking(askBattleRanking, [](Role& role, const RankingOf& wanted) {
    return callFeature<&Commands::ranking>(role, wanted.id, wanted.division);
});

}  // namespace battlegrounds

void demo::tellRanking(Role& role, BattleRanking ranking) {
    std::ranges::stable_sort(ranking.rows, std::greater(), &BattleRanked::jifen);
    for (size_t i = 0; i < ranking.rows.size(); ++i)
        if (ranking.rows[i].id == role.record.id) ranking.own.index = static_cast<int32_t>(i) + 1;
    shorten(ranking.rows);  // so that they fit into the message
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
