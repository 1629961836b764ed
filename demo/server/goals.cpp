// The goals (目标) beside the portrait: each time that the player reaches a certain level, he can claim a reward or a
// new feature, such as his first mount.
#include "Goals.h"
#include "Asked.h"
#include "Bag.h"
#include "features/goals/bar/events.h"
#include "features/goals/bar/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "screens/texts.h"

namespace demo {

namespace goals {

const OnCommand list(listGoals, [](Role& role) {
    std::vector<ReachedGoal> goals;
    for (const auto& [name, row] : table("goal").fields()) {
        int32_t id = row.i("goal_id");
        goals.push_back({id, role.get<Goals>().taken[id]});
    }
    return goals;
});

// Returns the item that the goal gives to this player; 0 for none. Some goals have a different item for each class.
int32_t awardOf(const Role& role, const Value& row) {
    for (const Value& item : row["award_item"].items())
        if (isFor(role, item.i())) return item.i();
    return row.i("award");
}

// The player claims the reward of a goal. For some goals an OnGoal gives it, instead of putting an item into the bag.
const OnCommand take(Events::sendzuoshangdata, [](Role& role, Known<"goal"> id) {
    const Value& row = id.row();
    if (role.record.lvl < row.i("level")) throw Refused{Texts::conditionsNotMet};
    int32_t& taken = role.get<Goals>().taken[id];
    int32_t item = awardOf(role, row);
    if (auto giveAward = OnGoal::find(id)) {
        book(taken, 1);
        (*giveAward)(role, item);
    } else if (item) {
        std::vector<Value> items{item}, counts{std::max(1, row.i("award_num"))};
        role.get<Bag>().claim(taken, 1, items, counts, Came::Found);
    } else book(taken, 1);
});

}  // namespace goals

}  // namespace demo
