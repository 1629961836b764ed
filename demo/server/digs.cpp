// The treasure hunt of the server (全服寻宝): all players dig for treasures, and their digs are counted together. Each
// time when a certain number is reached, the player who dug last finds a prize.
#include "base/lists.h"
#include "Deeds.h"
#include "features/opsactivities/dig/events.h"
#include "features/opsactivities/dig/messages.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace digs {

using namespace demo;

// The prizes that the player has found.
struct Found {
    static constexpr const char* saved = "dugprizes";
    std::vector<int32_t> cids;
};
struct Digs {
    static constexpr const char* saved = "digs";
    int32_t count = 0;               // digs of all players since the last prize
    std::vector<DigRecord> records;  // the latest prizes and who has found them, the newest first
};

// After the server was merged with others, the treasure hunt is this activity. Its page has no rewards to claim.
const OnActivity merged(XinHuoDongGanS::TanBaoXinId, OnActivity::never);
bool isRunning(const Role& role) {
    return isActivityOn(role, XinHuoDongGanS::TanBaoXinId) || !runningOperationOf(role, ActivityVO::Digging).isNull();
}
const Value& rules() { return table("back_wabao")[1]; }

DigState stateOf(Role& role) {
    DigState state{role.server.get<Digs>().count, rules().i("every"), {}};
    for (const Value& prize : rules()["prizes"].items())
        state.prizes.push_back({prize[0].i(), prize[1].i(1), has(role.get<Found>().cids, prize[0].i())});
    return state;
}
const OnCommand state(Events::send_tanbao_huanxinfo, [](Role& role) {
    if (!isRunning(role)) throw Refused{Texts::conditionsNotMet};
    return stateOf(role);
});
const OnCommand records(listDigRecords, [](Role& role) { return role.server.get<Digs>().records; });

// Gives the player a random prize that he hasn't found yet. When he has found all of them, he gets any prize.
void findPrize(Role& role) {
    constexpr size_t recordsKept = 30;
    std::vector<DigPrize> allPrizes = stateOf(role).prizes, newPrizes = allPrizes;
    drop(newPrizes, [](const DigPrize& prize) { return prize.isFound; });
    const std::vector<DigPrize>& choice = newPrizes.empty() ? allPrizes : newPrizes;
    const DigPrize& prize = choice[static_cast<size_t>(pick(choice.size()))];
    if (!prize.isFound) role.get<Found>().cids.push_back(prize.cid);
    auto& records = role.server.get<Digs>().records;
    records.insert(records.begin(), {prize.cid, role.record.nickname});
    records.resize(std::min(records.size(), recordsKept));
    role.get<Mailbox>().send(
        {.title = "全服寻宝", .text = "恭喜你挖到一件珍品！", .items = {{prize.cid, prize.count}}});
}

const OnDeed digs([](Role& role, Deed deed, int32_t, int32_t count) {
    if (deed != Deed::Dug || !isRunning(role)) return;
    int32_t digsPerPrize = rules().i("every");
    int32_t& digCount = role.server.get<Digs>().count;
    for (digCount += count; digCount >= digsPerPrize; digCount -= digsPerPrize) findPrize(role);
});

}  // namespace digs
