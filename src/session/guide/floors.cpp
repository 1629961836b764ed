#include "session/guide/floors.h"

#include "gamedata/AnKind.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/RouteTarget.h"
#include "velm/Taps.h"
#include "velm/UIBase3D.h"
#include "world/map/MapUtil.h"

namespace {

// Floors have numbers one behind the other.
std::optional<AutoRouteVO> nextFloor(int32_t reach, FloorButtons::Guide guide) {
    int32_t here = MapUtil::here();
    const Value& scene = MapUtil::getScene();
    std::optional<AutoRouteVO> next;
    for (const Value& exit : scene["exits"].items())
        if (int32_t to = exit.i("id"); to > here && to <= here + reach)
            next = {.sceneId = here, .cell = Cell{exit.i("posX"), exit.i("posY")}};
    if (next) return next;
    for (const Value::Field& npc : scene["npc"].fields()) {
        if (table("post")[table("robot")[npc.key.i()].i("type")].isNull()) continue;
        next = RouteTarget{.scene = here, .thing = npc.key.i()}.route();
        if (guide == FloorButtons::First) break;
    }
    return next;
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
    if (out_.x() != x) {
        Taps::appeared(out_);
        out_.x(x);
    }
}

int32_t floorBoss() {
    for (const Value::Field& monster : MapUtil::getScene()["monster"].fields())
        if (AnKind::isBoss(monster.key.i())) return monster.key.i();
    return 0;
}
