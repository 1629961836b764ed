// Boxes from which the player chooses one of several rewards.
#include "Bag.h"
#include "features/items/choice/events.h"
#include "features/items/choice/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

namespace choices {

using namespace demo;

constexpr int32_t notUsable = 18068;

// Opens one or more boxes of a slot. The player gets the chosen reward for each of them.
const OnCommand choose(Events::s_xuanzejiangli, [](Role& role, const ChosenReward& wanted) {
    auto& bag = role.get<Bag>();
    const ItemRecord box = bag.at(usualSlot(role, wanted.seq));
    const Value& effect = table("prop")[std::to_string(box.cid)]["effect"];
    const Value &rewards = effect["value"], &counts = effect["interval"];
    bool isChoice = effect.s("name") == "choose";
    bool isReward = wanted.index >= 0 && wanted.index < static_cast<int32_t>(rewards.size());
    bool isCount = wanted.count >= 1 && wanted.count <= box.counts;
    if (!isChoice || !isReward || !isCount) throw Refused{notUsable};
    int64_t amount = counts[wanted.index].i(1) * int64_t{wanted.count};
    bag.pack(rewards[wanted.index].i(), amount, Came::Reward);
    bag.take(box.seq, wanted.count, Went::Used);
});

}  // namespace choices
