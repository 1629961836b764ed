// The tasks of the day (活跃): each finished task brings points, and with enough points the player can open chests.
#include "features/goals/liveness/events.h"
#include "features/goals/liveness/messages.h"

#include "Asked.h"
#include "Bag.h"
#include "base/lists.h"
#include "base/maps.h"
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Pass.h"
#include "screens/texts.h"
#include "Server.h"

namespace liveness {

using namespace demo;

const Value& taskRows() { return table("active_info")["active"]; }
const Value& chestRows() { return table("active_info")["award"]; }

// The tasks that the player has done today, and the chests that he has opened.
struct Today {
    static constexpr const char* saved = "liveness";
    int32_t day = 0;
    std::map<int32_t, int32_t> done;  // how often, by the ids of the tasks
    std::vector<int32_t> opened;      // indexes of the chests
};

Today& today(Role& role) {
    auto& today = role.get<Today>();
    if (role.server.updateDay(today.day)) {
        today.done.clear();
        today.opened.clear();
    }
    return today;
}

// The points, tasks and chests as the client shows them. A task that doesn't count anything is always done.
Liveness livenessOf(const Today& today) {
    constexpr int32_t taskIsDone = -1;
    Liveness shown;
    int32_t& points = shown.huoyue;
    for (const Value& task : taskRows().items()) {
        int32_t id = task.i("id"), neededTimes = task.i("times");
        bool countsDeeds = !task["deed"].isNull();
        int32_t times = countsDeeds ? valueIn(today.done, id) : neededTimes;
        bool isDone = times >= neededTimes;
        if (isDone) points += task.i("active");
        shown.tasks.push_back({id, isDone ? taskIsDone : times});
    }
    for (const Value& chest : chestRows().items()) {
        auto index = static_cast<int32_t>(shown.chests.size());
        Liveness::Chest state = Liveness::Locked;
        if (points >= chest.i("active")) state = Liveness::Claimable;
        if (has(today.opened, index)) state = Liveness::Opened;
        shown.chests.push_back({index, state});
    }
    return shown;
}

// Counts what the player does. A task that he finishes also gives experience for the battle pass.
const OnDeed count([](Role& role, Deed deed, int32_t, int32_t times) {
    for (const Value& task : taskRows().items()) {
        if (!isCalled(deed, task["deed"].view())) continue;
        int32_t& done = today(role).done[task.i("id")];
        int32_t doneBefore = done, neededTimes = task.i("times");
        done += times;
        bool isJustFinished = doneBefore < neededTimes && done >= neededTimes;
        if (!isJustFinished) continue;
        gainPassExp(role, task.i("active"));
        role.send(askLiveness, livenessOf(today(role)));
    }
});

const OnCommand list(askLiveness, [](Role& role) { return livenessOf(today(role)); });

const OnCommand openChest(Events::receivePrestigeTaskAward, [](Role& role, int32_t index) {
    Liveness shown = livenessOf(today(role));
    if (placeIn(shown.chests, index).count != Liveness::Claimable) throw Refused{Texts::notClaimable};
    const Value& chest = chestRows()[index];
    role.get<Bag>().claim(today(role).opened, index, chest["award_item"], chest["award_num"]);
});

// Chests that the player hasn't opened until midnight are sent by mail.
void listDue(const Role& role, DueList& due) {
    for (const Liveness::Count& chest : livenessOf(role.get<Today>()).chests) {
        if (chest.count != Liveness::Claimable) continue;
        const Value& row = chestRows()[chest.id];
        due.add(chest.id, role.server.date(), row["award_item"], row["award_num"]);
    }
}
const OnDue chests("活跃目标", {.list = listDue, .begin = [](Role& role) { today(role); }});

}  // namespace liveness
