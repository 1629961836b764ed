#include "world/player/ThingPickControl.h"

#include "base/clock.h"
#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/UserData.h"
#include "net/Refusal.h"
#include "screens/alerts/alerts.h"
#include "screens/NewSoundControl.h"
#include "screens/texts.h"
#include "script/PackageRule.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/player/messages.h"
#include "world/player/Player.h"

namespace {

const Refusal picks(Silent, {pickUpItem});
// A function of scripts that can decide whether a kind of item is picked up automatically. Without an answer the
// settings decide.
const PackageRule filter("ScriptViewUtil", "canPickType");

// How far items may be from the player to be picked up, in cells. The second number is for the time after a fight,
// before the player leaves the scene.
constexpr int farthest = 10, farthestAfterFight = 20;
constexpr int askPause = 300;  // milliseconds until the client may ask for the same item again
constexpr int firstItem = 10;  // lower ids are kinds of money
constexpr int32_t ingots = 1;

using Fuzhu = FuzhuDatacontrol;

// Whether the assist settings let the player pick up this piece of equipment.
bool isEquipmentWanted(const Value& row) {
    constexpr int32_t awakened = 100;  // equipment with a type above it
    int32_t part = row.i("part"), level = row.i("lvl");
    if (row.i("type") > awakened) return Fuzhu::getPickbyType(Fuzhu::pickJueXing);
    if (EqConst::isWingPart(part)) return Fuzhu::getPickbyType(Fuzhu::pickYuMao);
    if (EqConst::isShenZhuang(part)) return Fuzhu::getPickbyType(Fuzhu::pickShenZhuang);
    if (EqConst::isHunZhuang(part)) return Fuzhu::getPickbyType(Fuzhu::picjHunZhuang);
    int32_t lowestLevel = Fuzhu::arr[Fuzhu::pickLevel];
    bool isHighEnough = !level || !lowestLevel || level >= lowestLevel;
    return Fuzhu::arr[Fuzhu::pickEquip] && isHighEnough;
}

// Whether the assist settings let the player pick up this kind of item.
bool isWanted(int32_t cid) {
    const Value& row = table("item")[cid];
    if (cid < firstItem) return cid == ingots || Fuzhu::arr[Fuzhu::pickMoney];
    if (ItemConst::isType(cid, ItemConst::EQUIP)) return isEquipmentWanted(row);
    constexpr int32_t noType = 0, equipment = 1, potion = 2, other = 4;  // all further types are materials
    int32_t type = row.i("type");
    if (type == noType) return true;
    if (EqConst::isMajuType(type)) return Fuzhu::getPickbyType(Fuzhu::pickZuoqi);
    switch (type) {
        case equipment: return Fuzhu::arr[Fuzhu::pickEquip];
        case potion: return Fuzhu::arr[Fuzhu::pickPotions];
        case other: return Fuzhu::arr[Fuzhu::pickOthers];
        default: return Fuzhu::arr[Fuzhu::pickMaterials];
    }
}

int secondsLeft(const ThingData& item) { return GlobalConfig::daojishi(static_cast<int64_t>(item.time)); }

// The order in which items are picked up; lower numbers come first. Near equipment comes before other items, and money
// last, except for ingots. After a fight only the distance counts, because the player takes everything.
int64_t turnOf(const Thing& thing) {
    constexpr int64_t lastMoney = 100, turnOfIngots = 50, afterAllItems = 10'000'000;
    int64_t cid = thing.data().cid;
    int distance = MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition);
    if (session<WayOut>().isOpen()) return distance;
    if (cid == ingots) return turnOfIngots;
    if (cid < lastMoney) return cid * afterAllItems;
    return ItemConst::isType(thing.data().cid, ItemConst::EQUIP) ? distance : distance * 1000;
}

}  // namespace

// Listens to the answers of the server to requests for items, and to events after which refused items can be picked up.
ThingPickControl::ThingPickControl() {
    addEvent(Events::s_pickthing, [this](int64_t item) { ask(item); });
    // In another scene, and with more room in the bag, the player tries again to pick up what was refused.
    addEvent(Events::changemapmoster, &ThingPickControl::tryAll);
    addEvent(Events::delete_bagitem, [this](int32_t) { tryAll(); });
    reply(pickUpItem, [this](Asked<int64_t> item) {
        NewSoundControl::getInstance().playAudio("shiqu");
        pickedarr_.add(item);  // the server removes it from the scene a moment later
    });
    refused(pickUpItem, [this](int32_t code, Asked<int64_t> item) {
        giveUp(item);
        bool isStillThere = ThingUtil::getThingById(item);  // otherwise he sees that another player has taken it
        if (isStillThere) AlertCode(code);
    });
}

bool ThingPickControl::ask(int64_t item) {
    double now = CacheTimer::GetTimer(), lastTime = std::exchange(askedAt_[item], now);
    if (now - lastTime < askPause) return false;
    con.Send(pickUpItem, item);
    return true;
}

bool ThingPickControl::canPick(const ThingData& item) {
    bool isFree = !item.pickID || item.pickID == myself().id || session<TeamDataManager>().contains(item.pickID);
    return isFree || (item.time > 0 && secondsLeft(item) < 0);
}

// Whether the player picks up this kind of item automatically. A script can decide it. Otherwise it depends on his
// settings and on the room in his bag; if the bag is full, he is told.
bool ThingPickControl::canPickType(int32_t cid) {
    if (ScriptValue answer = filter(cid); !answer.isNothing()) return answer.truthy();
    bool isMoney = cid < firstItem;  // it needs no room in the bag
    if (isMoney) return isWanted(cid);
    if (table("item")[cid].isNull() || !isWanted(cid)) return false;
    const auto& items = session<ItemDataManager>();
    bool isStackable = !ItemConst::isType(cid, ItemConst::EQUIP);
    bool mayFitOnStack = isStackable && items.getVoByCid(cid);  // he has such items already
    if (!items.IsBagfall() || mayFitOnStack) return true;
    session<ThingPickControl>().tellFull();
    return false;
}

// Tells the player that his bag is full, but at most every 15 seconds: during an automatic fight this is called all the
// time.
void ThingPickControl::tellFull() {
    constexpr double pause = 15000;  // milliseconds
    double now = CacheTimer::GetTimer();
    if (toldFull_ && now - toldFull_ < pause) return;
    toldFull_ = now;
    AlertCode(Texts::bagFull);
}

// The items near the player that he hasn't asked for yet, and to which he can walk.
std::vector<Thing*> ThingPickControl::inReach() const {
    int reach = session<WayOut>().isOpen() ? farthestAfterFight : farthest;
    std::vector<Thing*> items;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        if (thing.data().kind != AnKind::TOOL || pickedarr_.has(thing.key.id)) return;
        bool isNear = MapUtil::canReach(avatar().pathPosition, thing.pathPosition, reach);
        if (isNear && session<MapData>().isWalk(thing.pathPosition)) items.push_back(&thing);
    });
    return items;
}

bool ThingPickControl::leavesLoot() const {
    return any(inReach(), [](const Thing* thing) { return canPick(thing->data()) && isWanted(thing->data().cid); });
}

Thing* ThingPickControl::getPickdata() const {
    std::vector<Thing*> items = inReach();
    sortBy(items, [](const Thing* thing) { return turnOf(*thing); });
    for (Thing* thing : items)
        if (canPick(thing->data()) && canPickType(thing->data().cid)) return thing;
    return nullptr;
}

void ThingPickControl::pick(const ThingData& item) {
    constexpr int32_t freeInSeconds = 10002, belongsToOther = -2301;
    if (canPick(item)) {
        askedAt_.erase(item.id);  // so that `ask` doesn't refuse the request
        pickedarr_.add(item.id);
        ask(item.id);
        return;
    }
    int seconds = item.time > 0 ? secondsLeft(item) : 0;
    if (seconds > 0) Alert(language(freeInSeconds, seconds));
    else AlertCode(belongsToOther);
}

static const Controller<ThingPickControl> thingPickControl;
