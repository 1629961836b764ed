// All players dig for treasures together. Whoever makes the number full finds one of the prizes.
#include "base/lists.h"
#include "Deeds.h"
#include "features/opsactivities/dig/events.h"
#include "features/opsactivities/dig/messages.h"
#include "Lots.h"
#include "Mailbox.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "Operations.h"

namespace digs {

using namespace demo;

struct Found {
    static constexpr const char* saved = "dugprizes";
    std::vector<int32_t> cids;
};
struct Digs {
    static constexpr const char* saved = "digs";
    int32_t count = 0;  // since the last prize
    std::vector<DigRecord> records;
};

const OnActivity merged(XinHuoDongGanS::TanBaoXinId, OnActivity::never);
bool isOn(const Role& role) {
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
    constexpr int32_t notYet = -2222;
    if (!isOn(role)) throw Refused{notYet};
    return stateOf(role);
});
const OnCommand records(listDigRecords, [](Role& role) { return role.server.get<Digs>().records; });

// One that he doesn't have yet, as long as there is any.
void findPrize(Role& role) {
    constexpr size_t kept = 30;
    std::vector<DigPrize> left = stateOf(role).prizes, all = left;
    drop(left, [](const DigPrize& prize) { return prize.isFound; });
    const std::vector<DigPrize>& some = left.empty() ? all : left;
    const DigPrize& prize = some[static_cast<size_t>(pick(some.size()))];
    if (!prize.isFound) role.get<Found>().cids.push_back(prize.cid);
    auto& records = role.server.get<Digs>().records;
    records.insert(records.begin(), {prize.cid, role.record.nickname});
    records.resize(std::min(records.size(), kept));
    role.get<Mailbox>().send(
        {.title = "全服寻宝", .text = "恭喜你挖到一件珍品！", .items = {{prize.cid, prize.count}}});
}

const OnDeed digs([](Role& role, Deed deed, int32_t, int32_t count) {
    if (deed != Deed::Dug || !isOn(role)) return;
    int32_t& dug = role.server.get<Digs>().count;
    for (dug += count; dug >= rules().i("every"); dug -= rules().i("every")) findPrize(role);
});

}  // namespace digs
