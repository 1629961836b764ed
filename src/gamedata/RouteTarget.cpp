#include "gamedata/RouteTarget.h"

#include "base/random.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

#include <charconv>

namespace {

// The guild city has a copy of its things for each side.
constexpr int32_t directions = 8;
int32_t anySide() { return std::min(static_cast<int32_t>(chance() * directions), directions - 1); }

// The copy that this player is led to: his own, or for an enemy's guard one of the others.
int32_t getExeNpcId(int32_t thing) {
    constexpr int32_t ofTheirOwn = 8005020, enemy = 500910091;
    if (thing / 100 != ofTheirOwn && thing != enemy) return thing;
    int32_t own = myself().getLongChengIndex() - 1;
    return thing == enemy ? thing + (own + 1 + anySide() % (directions - 1)) % directions : thing / 10 * 10 + own;
}

// A warrior of any side in place of this one.
int32_t getLongChengKillCid(int32_t thing) {
    constexpr int32_t firstWarrior = 500910130, lastWarrior = 500910160;
    return thing >= firstWarrior && thing <= lastWarrior ? thing / 10 * 10 + anySide() : thing;
}
const Offer<getExeNpcId, getLongChengKillCid> ofSides("TaskUtil");

// Where it stands in a scene.
const Value& entryOf(const Value& scene, int32_t thing) {
    if (ItemConst::isType(thing, ItemConst::NPC)) return scene["npc"][thing];
    const Value& another = scene["monster"][getLongChengKillCid(thing)];
    return another.isNull() ? scene["monster"][thing] : another;
}

}  // namespace

std::vector<RouteTarget> RouteTarget::in(std::string_view text) {
    std::vector<RouteTarget> all;
    const char* end = text.data() + text.size();
    for (size_t open = text.find('('); open != text.npos; open = text.find('(', open + 1)) {
        RouteTarget target;
        const char* at = text.data() + open;
        bool isWhole = true;
        for (int32_t* number : {&target.scene, &target.thing, &target.x, &target.y}) {
            auto [behind, error] = std::from_chars(at + 1, end, *number);
            isWhole &= error == std::errc() && *number >= 0 && behind < end;
            if (!isWhole) break;
            at = behind;
            isWhole = *at == (number == &target.y ? ')' : ',');
        }
        target.at = open;
        target.size = static_cast<size_t>(at + 1 - text.data()) - open;
        if (isWhole) all.push_back(target);
    }
    return all;
}

std::optional<AutoRouteVO> RouteTarget::route() const {
    AutoRouteVO route;
    route.sceneId = scene;
    if (!thing) {
        if (!scene) return {};
        route.cell = Cell{x, y};
        return route;
    }
    const Value& row = table("scene")[scene];
    if (row.isNull()) return {};
    route.thingId = getExeNpcId(thing);
    const Value& entry = entryOf(row, route.thingId);
    if (thing == companion) route.cell = Cell{15, 40};
    else if (entry.isNull()) return {};
    else route.cell = Cell{entry.i("posX"), entry.i("posY")};
    return route;
}

std::string RouteTarget::name() const {
    if (!thing) return table("scene")[scene].s("name");
    if (thing == companion) return language(180201);
    if (thing == corpse) return language("尸体");
    int32_t cid = getExeNpcId(thing);
    return table(ItemConst::isProduce(cid) ? "grass" : "robot")[cid].s("name");
}

std::optional<AutoRouteVO> getThingVo(int32_t scene, int32_t thing) {
    const Value& row = table("scene")[scene];
    const Value& npc = row["npc"][thing];
    const Value& entry = npc.isNull() ? row["monster"][thing] : npc;
    if (entry.isNull()) return {};
    AutoRouteVO route;
    route.sceneId = scene;
    route.thingId = thing;
    route.cell = Cell{entry.i("posX"), entry.i("posY")};
    return route;
}

std::optional<AutoRouteVO> getAutoVobyTaskStr(std::string_view text) {
    if (text.find("<br><two>") != text.npos) text = text.substr(0, text.find("<br>"));
    auto targets = RouteTarget::in(text);
    if (targets.empty()) return {};
    return targets.back().route();
}
