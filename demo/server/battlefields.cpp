// Answers the commands with which players enter and leave a battlefield. The conditions for entering are rows of OnGate
// in the files of the battles.
#include "Battle.h"
#include "Excursion.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "Server.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace battlefields {

using namespace demo;

// Returns the cell on which the player arrives on the battlefield. If there are camps, each has its own cell.
Cell arrivalOf(Role& role, const Scene& field) {
    const Value &camps = field.row()["camps"], &entrance = field.row()["enter"];
    if (!camps.size()) return {entrance[0].i(), entrance[1].i()};
    int32_t camp = Battle::in(role.server, field.id)->fighter(role).camp;
    const Value& campEntrance = camps[camp - 1];
    return {campEntrance[0].i(), campEntrance[1].i()};
}

const OnCommand join(Events::zhenying_join, [](Role& role, int32_t id) {
    constexpr int32_t notOpen = -3108, firstBattlefield = 30001;
    auto field = role.server.world.scene(id);
    bool isBattlefield = field && id >= firstBattlefield && OnGate::find(id);
    if (!isBattlefield) throw Refused{notOpen};
    if (auto battle = Battle::in(role.server, id)) battle->begin();
    role.get<Player>().travel(field, arrivalOf(role, *field));
});

const OnCommand leave(leaveBattlefield, [](Role& role) {
    constexpr int32_t notInside = -2106;
    if (!OnGate::find(role.record.sceneId)) throw Refused{notInside};
    bringHome(role);
});

}  // namespace battlefields
