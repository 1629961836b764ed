// Activities in which the players of the server compete.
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

constexpr int32_t byRecharge = 2033, beasts = 2009;

const OnRanking charged(byRecharge, [](Role& role) { return role.get<Recharged>().all(); });
const OnActivity ranking(byRecharge, OnActivity::never);
const OnActivity invasion(beasts, OnActivity::never);
const OnActivity brawl(XinHuoDongGanS::kfJidou, OnActivity::never);
const OnActivity mergeBrawl(XinHuoDongGanS::hfJidou, OnActivity::never);

const OnCommand list(Events::send_xinhdrankdata, [](Role& role, const ActivityRankingAsk& ask) {
    ActivityRanking answer;
    std::vector<Ranked> all = rankedBy(role, ask.id);
    shorten(all);
    for (const Ranked& ranked : all) {
        answer.names += (answer.names.empty() ? "" : "&&") + ranked.name;
        answer.amounts.push_back(ranked.value);
    }
    return answer;
});

// Whoever was among the first gets his prize once it is over.
struct CompetitionPrizes {
    static constexpr const char* saved = "competitionprizes";
    int32_t isSent = 0;
};
const OnDeed prizes([](Role& role, Deed deed, int32_t, int32_t) {
    const Value& info = table("activity_info")[byRecharge];
    int32_t& isSent = role.server.get<CompetitionPrizes>().isSent;
    if (deed != Deed::Entered || isSent || role.server.day() <= info.i("time_end")) return;
    isSent = 1;
    std::vector<Ranked> all = rankedBy(role, byRecharge);
    const Value& rows = table("other_activity")[byRecharge];
    for (size_t place = 0; place < std::min(all.size(), rows.size()); ++place) {
        const Value& row = rows[static_cast<int64_t>(place)];
        role.server.accounts.findRole(all[place].id)
            ->get<Mailbox>()
            .reward(info.s("name"), "恭喜获得第" + std::to_string(place + 1) + "名！", row["award_items"],
                    row["award_num"]);
    }
});

}  // namespace competitions
