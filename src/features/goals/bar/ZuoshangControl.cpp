#include "features/goals/bar/ZuoshangControl.h"

#include "gamedata/Definitions.h"
#include "gamedata/JionPanel.h"
#include "script/registry.h"

namespace {

constexpr int32_t wingsOfHeroes = 10029, bossShield = 10019;

}  // namespace

ZuoshangControl::ZuoshangControl() {
    addEvent("sendzuoshangdata", [this](int32_t id) { con.Send(102953, asked_ = id); });
    reply(502951, [this](const std::vector<GoalState>& goals) {
        goals_ = goals;
        for (const GoalState& goal : goals) session<JionPanel>().setZuoShang({goal.id, goal.isL});
        SendEvent("updateZuoShangTiShi");
    });
    reply(502953, [this] {
        for (GoalState& goal : goals_)
            if (goal.id == asked_) goal.isL = 1;
        session<JionPanel>().setZuoShang({asked_, 1});
        if (asked_ == wingsOfHeroes) SendEvent("jihuohero_chibang");
        if (asked_ == bossShield) SendEvent("JIHUOSHENSHI");
        SendEvent("updateZuoShangTiShi");
    });
    con.Send(102951);
}

const GoalState* ZuoshangControl::getZuoshang(int32_t id) const {
    for (const GoalState& goal : goals_)
        if (goal.id == id) return &goal;
    return nullptr;
}

const Value& ZuoshangControl::next() const {
    static const Value none;
    const Value* first = &none;
    for (const Value::Field& field : table("goal").fields()) {
        const Value& row = field.value;
        const GoalState* state = getZuoshang(row.i("goal_id"));
        bool isLeft = row.i("auto_open") == 1 && state && state->isL != 1;
        if (isLeft && (first->isNull() || row.i("level") < first->i("level"))) first = &row;
    }
    return *first;
}

static const Registered<ZuoshangControl> entered;
