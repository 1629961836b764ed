// Equipment of the second class is exchanged for better pieces, for each part so many times.
#include "Bag.h"
#include "features/opsactivities/exchange/BackChange.h"
#include "features/opsactivities/exchange/messages.h"
#include "OnCommand.h"
#include "Operations.h"

namespace exchanges {

using namespace demo;

constexpr int32_t notYet = -2222;

struct Exchanges {
    static constexpr const char* saved = "equipmentexchanges";
    std::map<int32_t, int32_t> done;  // by part
};

const OnCommand counts(listPartExchanges, [](Role& role) {
    std::vector<PartExchanges> all;
    for (auto [part, count] : role.get<Exchanges>().done) all.push_back({part, count});
    return all;
});

const OnCommand exchange(exchangeParts, [](Role& role, int32_t cid) {
    mustRun(role, ActivityVO::Equipment);
    const auto& classes = role.record.funArr;
    int32_t second = classes.size() > 1 ? classes[1] : 0;
    if (!BackChange::isExchangeable(cid, second, role.record.gender)) throw Refused{notYet};
    auto target = BackChange::getCanUse(cid, second, role.record.gender);
    int32_t& done = role.get<Exchanges>().done[table("item")[target.cid].i("part")];
    if (done >= target.limit) throw Refused{notYet};
    auto& bag = role.get<Bag>();
    bag.spend(cid);
    bag.give(target.cid, 1, Came::Reward);
    ++done;
});

}  // namespace exchanges
