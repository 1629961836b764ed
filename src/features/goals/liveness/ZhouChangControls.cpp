/*
 * Keeps the player's progress with the weekly challenges and derives the totals and the red dot
 * flag from it. Other replies and pushes leave the stored state alone and ask for the whole list
 * again; its arrival replaces the old copy, recounts and then notifies listeners. Lookups match
 * that copy to the table rows by index.
 */
#include "features/goals/liveness/ZhouChangControls.h"

#include "features/goals/liveness/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Period.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "session/hud/events.h"

ZhouChangControls::ZhouChangControls() {
    reply(502507, *this, &ZhouChangControls::came);
    reply(502508, [this] { sendZhouInfo(); });
    reply(502509, [this] {
        Alert("提交成功");
        sendZhouInfo();
    });
    // A task is done, or an award can be had: only the whole list says which.
    for (int32_t news : {800912, 800913}) reply(news, [this] { sendZhouInfo(); });
}

const Value& ZhouChangControls::getData() { return Period::rows(table("achievement"), DateUtil::Mydays()); }

// A negative count means finished and yields the full amount: with amount 5, a stored -1 gives 5.
// A task that isn't in the list gives 0.
int32_t ZhouChangControls::done(int32_t entry, int32_t task) const {
    int32_t needed = getData()[entry]["info"][task].i("amount");
    for (const auto& known : ZhouData.list)
        for (const auto& [index, times] : known.tasks)
            if (known.entry == entry && index == task)
                return times < 0 ? needed : static_cast<int32_t>(std::min<int64_t>(times, INT32_MAX));
    return 0;
}

// A step absent from the list is out of reach; a listed state other than 0 counts as taken.
int32_t ZhouChangControls::step(int32_t entry, int32_t step) const {
    for (const auto& known : ZhouData.awardList)
        for (const auto& [wnum, state] : known.steps)
            if (known.entry == entry && wnum == step) return state == Reached ? Reached : Taken;
    return OutOfReach;
}

// Takes the first match in table order and points into the table's own data.
const Value* ZhouChangControls::due(int32_t entry) const {
    for (const Value& wanted : getData()[entry]["award_count"].items())
        if (step(entry, wanted.i()) == Reached) return &wanted;
    return nullptr;
}

void ZhouChangControls::came(const WeekState& state) {
    ZhouData = state;
    // Has to run before the event, so that listeners read the new totals.
    count();
    SendEvent(Events::sendzhouchang_infos);
}

void ZhouChangControls::count() {
    zhouTishi = false, wanums = maxnums = 0;
    int32_t entries = static_cast<int32_t>(getData().size());
    for (int32_t entry = 0; entry < entries; ++entry) {
        zhouTishi |= due(entry) != nullptr;
        const Value& tasks = getData()[entry]["info"];
        for (int32_t task = 0; task < static_cast<int32_t>(tasks.size()); ++task, ++maxnums)
            wanums += done(entry, task) >= tasks[task].i("amount");
    }
}

namespace {

const Refusal weeks(Silent, {502507});

const RedDot weekWaits("huoyuedu", 2, [] { return session<ZhouChangControls>().zhouTishi; });
const Controller<ZhouChangControls> zhouChangControls;

}  // namespace
