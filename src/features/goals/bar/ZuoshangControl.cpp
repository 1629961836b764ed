/*
 * Keeps the list of goals that the server reports for the player and tells from it which are still
 * to be taken. The first reply replaces the whole list, while the reply to a claim marks a single
 * entry. Both pass the state on to JionPanel before they send updateZuoShangTiShi. The queries
 * join this list with the table "goal", and the red dots at the end rest on them.
 */
#include "features/goals/bar/ZuoshangControl.h"

#include "base/lists.h"
#include "features/bosses/suit/events.h"
#include "features/companions/wings/events.h"
#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/JionPanel.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "script/registry.h"
#include "session/hud/events.h"

namespace {

constexpr int32_t wingsOfHeroes = 10029, shieldGoal = 10019, office = 10015, prestige = 10018,
                  constellations[] = {10011, 10012, 10016, 10017, 10020};

}  // namespace

ZuoshangControl::ZuoshangControl() {
    request(Events::sendzuoshangdata, 102953);
    reply(502951, [this](const std::vector<ReachedGoal>& goals) {
        goals_ = goals;
        for (const ReachedGoal& goal : goals) session<JionPanel>().setZuoShang({goal.id, goal.isL});
        SendEvent(Events::updateZuoShangTiShi);
    });
    reply(502953, [this](Asked<int32_t> id) {
        // An id that isn't in the list changes nothing here, but the panel and the events below
        // still get it.
        for (ReachedGoal& goal : goals_)
            if (goal.id == id) goal.isL = 1;
        session<JionPanel>().setZuoShang({id, 1});
        if (id == wingsOfHeroes) SendEvent(Events::jihuohero_chibang);
        if (id == shieldGoal) SendEvent(Events::JIHUOSHENSHI);
        if (id == office) SendEvent(Events::jihuoguanzhi);
        if (id == prestige) SendEvent(Events::jihuoshengwang);
        if (has(constellations, id)) SendEvent(Events::jihuoshengludata, id);
        SendEvent(Events::updateZuoShangTiShi);
    });
}

// The pointer leads into goals_, so it must not be kept: the next full list can invalidate it.
const ReachedGoal* ZuoshangControl::getZuoshang(int32_t id) const {
    for (const ReachedGoal& goal : goals_)
        if (goal.id == id) return &goal;
    return nullptr;
}

bool ZuoshangControl::OverState(int32_t id) const {
    const Value& row = table("goal")[id];
    const ReachedGoal* state = getZuoshang(id);
    // A goal that the server hasn't listed has no state and counts as not reached. The null test
    // must come before isL is read.
    return !row.isNull() && state && state->isL != 1 && reachLvl(row.i("level"));
}

const Value& ZuoshangControl::next() const {
    // Static, because the function returns a reference to it when no goal is left.
    static const Value none;
    const Value* first = &none;
    // Pairs compare the level first and the id second: (50, 10012) comes before (60, 10011).
    auto place = [](const Value& row) { return std::pair(row.i("level"), row.i("goal_id")); };
    for (const Value::Field& field : table("goal").fields()) {
        const Value& row = field.value;
        const ReachedGoal* state = getZuoshang(row.i("goal_id"));
        // The player's level isn't checked, so the result can be a goal that he can't take yet.
        bool isLeft = row.i("auto_open") == 1 && state && state->isL != 1;
        if (isLeft && (first->isNull() || place(row) < place(*first))) first = &row;
    }
    return *first;
}

static const Controller<ZuoshangControl> zuoshangControl;

// Features that begin with a goal wait for the player as soon as he has reached it.
template <int32_t goal> static bool waits() { return session<ZuoshangControl>().OverState(goal); }
// The goal's id is a template argument, so each dot gets a plain function without parameters.
static const RedDot dots[] = {
    {"xingchen", 0, waits<10011>}, {"xingchen", 1, waits<10012>}, {"xingchen", 2, waits<10016>},
    {"xingchen", 3, waits<10017>}, {"xingchen", 4, waits<10020>}, {"chibang", waits<10014>},
    {"guanzhi", waits<10015>},     {"shengwang", waits<10018>},   {"bossjifen", waits<10019>},
};
