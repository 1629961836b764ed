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

constexpr int32_t notYet = -2222;

const OnCommand list(listGoals, [](Role& role) {
    std::vector<ReachedGoal> all;
    for (const auto& [name, row] : table("goal").fields())
        all.push_back({row.i("goal_id"), role.get<Goals>().taken[row.i("goal_id")]});
    return all;
});

// Some have one for each class.
int32_t awardOf(const Role& role, const Value& row) {
    for (const Value& item : row["award_item"].items())
        if (isFor(role, item.i())) return item.i();
    return row.i("award");
}
const OnCommand take(Events::sendzuoshangdata, [](Role& role, Known<"goal"> id) {
    const Value& row = id.row();
    int32_t &taken = role.get<Goals>().taken[id], item = awardOf(role, row);
    if (role.record.lvl < row.i("level")) throw Refused{notYet};
    if (auto bring = OnGoal::find(id)) {
        book(taken, 1);
        (*bring)(role, item);
    } else if (!item) book(taken, 1);
    else
        role.get<Bag>().claim(taken, 1, std::vector<Value>{item}, std::vector<Value>{std::max(1, row.i("award_num"))},
                              Came::Found);
});

}  // namespace goals

}  // namespace demo
