#include "features/goals/liveness/events.h"
#include "features/goals/liveness/messages.h"

#include "Asked.h"
#include "Bag.h"
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Pass.h"
#include "Server.h"

namespace liveness {

using namespace demo;

constexpr int32_t notYet = -3703;

// What he has done today, by the tasks of the table.
struct Today {
    static constexpr const char* saved = "liveness";
    int32_t day = 0;
    std::map<int32_t, int32_t> done;
    std::vector<int32_t> opened;
};

Today& today(Role& role) {
    auto& own = role.get<Today>();
    if (role.server.updateDay(own.day)) {
        own.done.clear();
        own.opened.clear();
    }
    return own;
}

Liveness livenessOf(const Today& own) {
    Liveness shown{0, 0, {}, {}};
    for (const Value& row : table("active_info")["active"].items()) {
        int32_t id = row.i("id"), times = row.i("times"), done = row["deed"].isNull() ? times : valueIn(own.done, id);
        if (done >= times) shown.huoyue += row.i("active");
        shown.tasks.push_back({id, done >= times ? -1 : done});
    }
    for (const Value& chest : table("active_info")["award"].items()) {
        auto index = static_cast<int32_t>(shown.chests.size());
        bool isOpen = std::ranges::count(own.opened, index), isDue = shown.huoyue >= chest.i("active");
        shown.chests.push_back({index, isOpen ? Liveness::Opened : isDue ? Liveness::Claimable : Liveness::Locked});
    }
    return shown;
}
// A task that is done also counts for the season.
const OnDeed count([](Role& role, Deed deed, int32_t, int32_t times) {
    for (const Value& row : table("active_info")["active"].items()) {
        if (!isCalled(deed, row["deed"].view())) continue;
        int32_t &done = today(role).done[row.i("id")], before = done, needed = row.i("times");
        done += times;
        if (before < needed && done >= needed) {
            gainPassExp(role, row.i("active"));
            role.send(askLiveness, livenessOf(today(role)));
        }
    }
});

const OnCommand list(askLiveness, [](Role& role) { return livenessOf(today(role)); });

const OnCommand open(Events::receivePrestigeTaskAward, [](Role& role, int32_t chest) {
    Liveness now = livenessOf(today(role));
    if (placeIn(now.chests, chest).count != Liveness::Claimable) throw Refused{notYet};
    const Value& row = table("active_info")["award"][chest];
    role.get<Bag>().claim(today(role).opened, chest, row["award_item"], row["award_num"]);
});

void listDue(const Role& role, DueList& due) {
    for (const Liveness::Count& chest : livenessOf(role.get<Today>()).chests)
        if (const Value& row = table("active_info")["award"][chest.id]; chest.count == Liveness::Claimable)
            due.add(chest.id, role.server.date(), row["award_item"], row["award_num"]);
}
const OnDue chests("活跃目标", {.list = listDue, .begin = [](Role& role) { today(role); }});

}  // namespace liveness
