// The exchange of equipment (装备觉醒): the player gives ordinary equipment of his second class away, and gets a better
// piece for the same part. That is possible a limited number of times for each part.
#include "Bag.h"
#include "features/opsactivities/exchange/BackChange.h"
#include "features/opsactivities/exchange/messages.h"
#include "OnCommand.h"
#include "Operations.h"
#include "screens/texts.h"

namespace exchanges {

using namespace demo;

struct Exchanges {
    static constexpr const char* saved = "equipmentexchanges";
    std::map<int32_t, int32_t> done;  // the number of exchanges, by part of the equipment
};

const OnCommand counts(listPartExchanges, [](Role& role) {
    std::vector<PartExchanges> exchanges;
    for (auto [part, count] : role.get<Exchanges>().done) exchanges.push_back({part, count});
    return exchanges;
});

// Takes an ordinary piece of equipment from the player's bag, `cid`, and gives him the better piece for the same part.
const OnCommand exchange(exchangeParts, [](Role& role, int32_t cid) {
    mustRun(role, ActivityVO::Equipment);
    const auto& classes = role.record.funArr;
    int32_t secondClass = classes.size() > 1 ? classes[1] : 0;
    if (!BackChange::isExchangeable(cid, secondClass, role.record.gender)) throw Refused{Texts::conditionsNotMet};
    // `target` is the better piece, and how often the player can get one for this part.
    auto target = BackChange::getCanUse(cid, secondClass, role.record.gender);
    int32_t part = table("item")[target.cid].i("part");
    int32_t& exchangesOfPart = role.get<Exchanges>().done[part];
    if (exchangesOfPart >= target.limit) throw Refused{Texts::conditionsNotMet};
    auto& bag = role.get<Bag>();
    bag.spend(cid);
    bag.give(target.cid, 1, Came::Reward);
    ++exchangesOfPart;
});

}  // namespace exchanges
