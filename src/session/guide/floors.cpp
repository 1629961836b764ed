#include "session/guide/floors.h"

#include "gamedata/AnKind.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "velm/Taps.h"
#include "velm/UIBase3D.h"
#include "world/map/MapUtil.h"

namespace {

// The way to a gate that leads to a higher floor, at most `reach` floors up. If there is none, it is the way to an NPC
// who takes players there; `guide` says which one if there are several. The scenes of floors have consecutive ids, so a
// gate to a larger id leads up.
std::optional<AutoRouteVO> nextFloor(int32_t reach, FloorButtons::Guide guide) {
    int32_t here = MapUtil::here();
    const Value& scene = MapUtil::getScene();
    std::optional<AutoRouteVO> way;
    for (const Value& gate : scene["exits"].items()) {
        int32_t target = gate.i("id");
        bool leadsUp = target > here && target <= here + reach;
        if (leadsUp) way = {.sceneId = here, .cell = Cell{gate.i("posX"), gate.i("posY")}};
    }
    if (way) return way;
    for (const Value::Field& npc : scene["npc"].fields()) {
        int32_t service = table("robot")[npc.key.i()].i("type");
        bool takesPlayers = !table("post")[service].isNull();
        if (!takesPlayers) continue;
        way = RouteTarget{.scene = here, .thing = npc.key.i()}.route();
        if (guide == FloorButtons::First) break;
    }
    return way;
}

}  // namespace

FloorButtons::FloorButtons(UIBase3D& panel, UIBase3D& on, UIBase3D& out)
    : panel_(panel), on_(on), out_(out), outX_(out.x()) {
    on.clickHandler(then([this] {
        if (next_) SendEvent(Events::player_automove, *next_);
    }));
}

void FloorButtons::find(int32_t reach, Guide guide) {
    next_ = nextFloor(reach, guide);
    showIf(next_.has_value(), on_);
    double x = next_ ? outX_ : (panel_.width() - out_.width()) / 2;
    if (out_.x() == x) return;
    Taps::appeared(out_);  // a quick second tap was meant for the button that was there before
    out_.x(x);
}

int32_t floorBoss() {
    for (const Value::Field& monster : MapUtil::getScene()["monster"].fields())
        if (AnKind::isBoss(monster.key.i())) return monster.key.i();
    return 0;
}
