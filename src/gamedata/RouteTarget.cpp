#include "gamedata/RouteTarget.h"

#include "base/random.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

#include <charconv>

namespace {

// In the guild city there are eight sides, and each has its own copies of some NPCs and monsters. The last digit of the
// id is the side, from 0.
constexpr int32_t sides = 8;
int32_t randomSide() { return std::min(static_cast<int32_t>(chance() * sides), sides - 1); }

// The id of the copy to which the player walks: that of his own side, or for an enemy's guard that of another side.
// Other things have no copies, and are returned unchanged.
int32_t getExeNpcId(int32_t thing) {
    constexpr int32_t ownNpcs = 8005020, enemyGuard = 500910091;
    bool hasCopies = thing == enemyGuard || thing / 100 == ownNpcs;
    if (!hasCopies) return thing;
    int32_t ownSide = myself().getLongChengIndex() - 1;
    if (thing == enemyGuard) {
        int32_t distance = 1 + randomSide() % (sides - 1);  // never 0, which would be his own side
        return thing + (ownSide + distance) % sides;
    }
    return thing / 10 * 10 + ownSide;
}

// For a warrior in the guild city the id of the same warrior on a random side. Other things are returned unchanged.
int32_t getLongChengKillCid(int32_t thing) {
    constexpr int32_t firstWarrior = 500910130, lastWarrior = 500910160;
    bool isWarrior = thing >= firstWarrior && thing <= lastWarrior;
    return isWarrior ? thing / 10 * 10 + randomSide() : thing;
}
const Offer<getExeNpcId, getLongChengKillCid> ofSides("TaskUtil");

// Returns the entry of an NPC or a monster in the row of a scene. It contains the cell on which the NPC or monster
// stands. Null if the scene doesn't have it.
const Value& entryOf(const Value& scene, int32_t thing) {
    if (ItemConst::isType(thing, ItemConst::NPC)) return scene["npc"][thing];
    const Value& another = scene["monster"][getLongChengKillCid(thing)];
    return another.isNull() ? scene["monster"][thing] : another;
}

// Reads the place with which `text` begins: "(scene,thing,x,y)". Empty if the text begins with something else.
std::optional<RouteTarget> readPlace(std::string_view text) {
    RouteTarget target;
    size_t at = 0;  // the index of the character in front of the next number
    for (int32_t* number : {&target.scene, &target.thing, &target.x, &target.y}) {
        auto [end, error] = std::from_chars(text.data() + at + 1, text.data() + text.size(), *number);
        at = static_cast<size_t>(end - text.data());
        char expected = number == &target.y ? ')' : ',';
        bool isValid = error == std::errc() && *number >= 0 && at < text.size() && text[at] == expected;
        if (!isValid) return {};
    }
    target.size = at + 1;
    return target;
}

}  // namespace

std::vector<RouteTarget> RouteTarget::in(std::string_view text) {
    std::vector<RouteTarget> targets;
    for (size_t open = text.find('('); open != text.npos; open = text.find('(', open + 1)) {
        std::optional<RouteTarget> target = readPlace(text.substr(open));
        if (!target) continue;  // these parentheses contain something else
        target->at = open;
        targets.push_back(*target);
    }
    return targets;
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
    constexpr Cell placeOfCompanion{15, 40};
    if (thing == companion) route.cell = placeOfCompanion;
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
