// Battlefields are joined and left in the same way. What each asks for, its gate knows.
#include "Excursion.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "Server.h"

namespace battlefields {

using namespace demo;

const OnCommand join(102204, [](Role& role, int32_t id) {
    constexpr int32_t unknown = -3108, first = 30001;
    auto field = role.server.world.scene(id);
    if (!field || id < first || !OnGate::find(id)) throw Refused{unknown};
    const Value& enter = field->row()["enter"];
    role.get<Player>().travel(field, {enter[0].i(), enter[1].i()});
});

const OnCommand leave(102205, [](Role& role) {
    constexpr int32_t isNowhere = -2106;
    if (!OnGate::find(role.record.sceneId)) throw Refused{isNowhere};
    bringHome(role);
});

}  // namespace battlefields
