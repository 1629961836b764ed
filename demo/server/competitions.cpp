// Activities in which the players of the server compete, such as the ranking by recharged ingots (充值排行).
#include "Asked.h"
#include "Deeds.h"
#include "features/activities/frame/events.h"
#include "features/activities/frame/messages.h"
#include "features/social/rankings/messages.h"
#include "gamedata/Definitions.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnRanking.h"
#include "Recharged.h"
#include "Server.h"

namespace competitions {

using namespace demo;

constexpr int32_t rechargeRanking = 2033, beastInvasion = 2009;

const OnRanking rechargedIngots(rechargeRanking, [](Role& role) { return role.get<Recharged>().all(); });
// The pages of these activities have no rewards to claim. The server gives their prizes in another way.
const OnActivity ranking(rechargeRanking, OnActivity::never);
const OnActivity invasion(beastInvasion, OnActivity::never);
const OnActivity brawl(XinHuoDongGanS::kfJidou, OnActivity::never);
const OnActivity mergeBrawl(XinHuoDongGanS::hfJidou, OnActivity::never);

const OnCommand list(Events::send_xinhdrankdata, [](Role& role, const ActivityRankingAsk& ask) {
    ActivityRanking answer;
    std::vector<Ranked> players = rankedBy(role, ask.id);
    shorten(players);
    for (const Ranked& player : players) {
        // The client gets all names in one string, separated by "&&".
        if (!answer.names.empty()) answer.names += "&&";
        answer.names += player.name;
        answer.amounts.push_back(player.value);
    }
    return answer;
});

struct CompetitionPrizes {
    static constexpr const char* saved = "competitionprizes";
    int32_t isSent = 0;
};
// After the last day of the ranking its prizes are sent by mail, as soon as a player enters a scene.
const OnDeed sendPrizes([](Role& role, Deed deed, int32_t, int32_t) {
    const Value& info = table("activity_info")[rechargeRanking];
    int32_t& isSent = role.server.get<CompetitionPrizes>().isSent;
    bool isOver = role.server.day() > info.i("time_end");
    if (deed != Deed::Entered || isSent || !isOver) return;
    isSent = 1;
    std::vector<Ranked> winners = rankedBy(role, rechargeRanking);
    const Value& prizes = table("other_activity")[rechargeRanking];
    winners.resize(std::min(winners.size(), prizes.size()));
    for (int32_t place = 1; const Ranked& winner : winners) {
        const Value& prize = prizes[place - 1];
        auto& mailbox = role.server.accounts.findRole(winner.id)->get<Mailbox>();
        std::string text = "恭喜获得第" + std::to_string(place) + "名！";
        mailbox.reward(info.s("name"), text, prize["award_items"], prize["award_num"]);
        ++place;
    }
});

}  // namespace competitions
