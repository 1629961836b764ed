#include "gamedata/TaskTrackItemVO.h"

#include "gamedata/ItemConst.h"

namespace {

// Whoever gives the reward is written in one place only.
std::string withThing(std::string text, int32_t thing) {
    auto targets = RouteTarget::in(text);
    for (auto target = targets.rbegin(); target != targets.rend(); ++target) {
        auto number = [](int32_t n) { return std::to_string(n); };
        text.replace(target->at, target->size,
                     "(" + number(target->scene) + "," + number(thing) + "," + number(target->x) + "," +
                         number(target->y) + ")");
    }
    return text;
}

}  // namespace

bool TaskTrackItemVO::fugai() const {
    switch (typeindex()) {
        case T_fuben:
        case T_tafang:
        case T_loop:
        case T_zhixian:
        case T_OTHER: return false;
        default: return true;
    }
}

bool TaskTrackItemVO::isSuperTask(std::string_view kind) const {
    std::string type = other();
    return std::string_view(type).substr(0, type.find(';')) == kind;
}

bool TaskTrackItemVO::asksFor(std::string_view effect) const {
    int32_t wanted = row()["execute"]["use"][0].i();
    return tState == ACCEPTED && table("prop")[wanted]["effect"]["name"].view() == effect;
}

std::string TaskTrackItemVO::trackText() const {
    if (tState <= ACCEPT) return target();
    const Value& track = row()["track"];
    if (tState != DELIVER) return track.s("exec");
    bool isBound = typeindex() != T_fuben && completeid();
    return isBound ? withThing(track.s("comp"), completeid()) : track.s("comp");
}

std::optional<AutoRouteVO> TaskTrackItemVO::autoRoute() const {
    auto route = getAutoVobyTaskStr(trackText());
    if (!route) return {};
    if (!route->thingId) route->thingId = AutoRouteVO::anyMonster;
    route->task = tID;
    return route;
}

int32_t TaskTrackItemVO::animalId() const {
    auto route = autoRoute();
    if (!route) return 0;
    bool isMonster = ItemConst::isType(route->thingId, ItemConst::MONSTER);
    return isMonster || route->thingId == AutoRouteVO::anyMonster ? route->thingId : 0;
}
