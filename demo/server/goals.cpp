#include "Goals.h"
#include "Bag.h"
#include "features/goals/bar/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

namespace demo {

namespace {

constexpr int32_t notYet = -2222, bagFull = -1406;

const OnCommand list(102951, [](Role& role) {
    std::vector<ReachedGoal> all;
    for (const auto& [name, row] : table("goal").fields())
        all.push_back({row.i("goal_id"), role.get<Goals>().taken[row.i("goal_id")]});
    return all;
});

const OnCommand take(102953, [](Role& role, int32_t id) {
    const Value& row = table("goal")[id];
    int32_t& taken = role.get<Goals>().taken[id];
    if (row.isNull() || taken || role.record.lvl < row.i("level")) throw Refused{notYet};
    int32_t item = row.i("award");
    if (auto bring = OnGoal::find(id)) (*bring)(role, item);
    else if (item && !role.get<Bag>().add(item, std::max(1, row.i("award_num")), Came::Found)) throw Refused{bagFull};
    taken = 1;
});

}  // namespace

}  // namespace demo
