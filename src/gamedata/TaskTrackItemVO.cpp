#include "gamedata/TaskTrackItemVO.h"

#include "gamedata/ItemConst.h"

namespace {

// The text of a task contains places such as "(10110,500910001,30,12)". This replaces the second number, which is a
// monster or an NPC, by `thing` in all of them.
std::string withThing(std::string text, int32_t thing) {
    auto targets = RouteTarget::in(text);
    for (auto target = targets.rbegin(); target != targets.rend();
         ++target) {  // from the end, so that `at` stays valid
        std::string place;
        for (int32_t number : {target->scene, thing, target->x, target->y})
            place += (place.empty() ? "(" : ",") + std::to_string(number);
        text.replace(target->at, target->size, place + ")");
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
    // The text may lead to another NPC than the one who gives the reward. The latter is right.
    bool hasGiver = typeindex() != T_fuben && completeid();
    return hasGiver ? withThing(track.s("comp"), completeid()) : track.s("comp");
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
    int32_t thing = route->thingId;
    bool isMonster = thing == AutoRouteVO::anyMonster || ItemConst::isType(thing, ItemConst::MONSTER);
    return isMonster ? thing : 0;
}
