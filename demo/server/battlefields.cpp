// Battlefields are joined and left in the same way. What each asks for, its gate knows.
#include "Battle.h"
#include "Excursion.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "Server.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace battlefields {

using namespace demo;

// Camps arrive apart from each other.
Cell arrivalOf(Role& role, const Scene& field) {
    const Value &camps = field.row()["camps"], &enter = field.row()["enter"];
    auto battle = Battle::in(role.server, field.id);
    if (battle) battle->begin();
    if (!camps.size()) return {enter[0].i(), enter[1].i()};
    const Value& own = camps[battle->fighter(role).camp - 1];
    return {own[0].i(), own[1].i()};
}

const OnCommand join(Events::zhenying_join, [](Role& role, int32_t id) {
    constexpr int32_t unknown = -3108, first = 30001;
    auto field = role.server.world.scene(id);
    if (!field || id < first || !OnGate::find(id)) throw Refused{unknown};
    role.get<Player>().travel(field, arrivalOf(role, *field));
});

const OnCommand leave(leaveBattlefield, [](Role& role) {
    constexpr int32_t notInside = -2106;
    if (!OnGate::find(role.record.sceneId)) throw Refused{notInside};
    bringHome(role);
});

}  // namespace battlefields
