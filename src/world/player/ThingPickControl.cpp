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
const PackageRule filter("ScriptViewUtil", "canPickType");

constexpr int farthest = 10, farthestBehindFight = 20;
constexpr int again = 300;     // milliseconds before the same thing is asked for once more
constexpr int firstItem = 10;  // ids below are money

using Fuzhu = FuzhuDatacontrol;

// As his assist settings say.
bool isWanted(int32_t cid) {
    const Value& row = table("item")[cid];
    int32_t type = row.i("type"), part = row.i("part");
    if (cid < firstItem) return cid == 1 || Fuzhu::arr[Fuzhu::pickMoney];
    if (ItemConst::isType(cid, ItemConst::EQUIP)) {
        if (type > 100) return Fuzhu::getPickbyType(Fuzhu::pickJueXing);
        if (EqConst::isWingPart(part)) return Fuzhu::getPickbyType(Fuzhu::pickYuMao);
        if (EqConst::isShenZhuang(part)) return Fuzhu::getPickbyType(Fuzhu::pickShenZhuang);
        if (EqConst::isHunZhuang(part)) return Fuzhu::getPickbyType(Fuzhu::picjHunZhuang);
        int32_t least = Fuzhu::arr[Fuzhu::pickLevel], level = row.i("lvl");
        return Fuzhu::arr[Fuzhu::pickEquip] && (!level || !least || level >= least);
    }
    if (!type) return true;
    if (EqConst::isMajuType(type)) return Fuzhu::getPickbyType(Fuzhu::pickZuoqi);
    constexpr Fuzhu::Setting kinds[] = {Fuzhu::pickEquip, Fuzhu::pickPotions, Fuzhu::pickMaterials, Fuzhu::pickOthers};
    return Fuzhu::arr[kinds[type <= 4 ? type - 1 : 2]];
}

int secondsLeft(const ThingData& item) { return GlobalConfig::daojishi(static_cast<int64_t>(item.time)); }

int64_t turnOf(const Thing& thing) {
    int64_t cid = thing.data().cid;
    int distance = MapUtil::getPathDistance(avatar().pathPosition, thing.pathPosition);
    if (session<WayOut>().isOpen()) return distance;  // he takes all, and the shortest way
    if (cid == 1) return 50;
    if (cid < 100) return cid * 10'000'000;
    return ItemConst::isType(thing.data().cid, ItemConst::EQUIP) ? distance : distance * 1000;
}

}  // namespace

ThingPickControl::ThingPickControl() {
    addEvent(Events::s_pickthing, [this](int64_t item) { ask(item); });
    addEvent(Events::changemapmoster, &ThingPickControl::tryAll);
    addEvent(Events::delete_bagitem, [this](int32_t) { tryAll(); });  // there is more room
    reply(pickUpItem, [this](Asked<int64_t> item) {
        NewSoundControl::getInstance().playAudio("shiqu");
        pickedarr_.add(item);  // it goes a moment later
    });
    refused(pickUpItem, [this](int32_t code, Asked<int64_t> item) {
        giveUp(item);
        if (ThingUtil::getThingById(item)) AlertCode(code);  // else he has seen who was quicker
    });
}

bool ThingPickControl::ask(int64_t item) {
    double now = CacheTimer::GetTimer(), before = std::exchange(askedAt_[item], now);
    if (now - before < again) return false;
    con.Send(pickUpItem, item);
    return true;
}

bool ThingPickControl::canPick(const ThingData& item) {
    bool isFree = !item.pickID || item.pickID == myself().id || session<TeamDataManager>().contains(item.pickID);
    return isFree || (item.time > 0 && secondsLeft(item) < 0);
}

bool ThingPickControl::canPickType(int32_t cid) {
    if (ScriptValue says = filter(cid); !says.isNothing()) return says.truthy();
    if (cid < firstItem) return isWanted(cid);
    if (table("item")[cid].isNull() || !isWanted(cid)) return false;
    const auto& items = session<ItemDataManager>();
    bool hasBegun = !ItemConst::isType(cid, ItemConst::EQUIP) && items.getVoByCid(cid);  // a pile on which it may fit
    if (!items.IsBagfall() || hasBegun) return true;
    session<ThingPickControl>().tellFull();
    return false;
}

// While he fights by himself it is asked all the time.
void ThingPickControl::tellFull() {
    constexpr double between = 15000;
    double now = CacheTimer::GetTimer();
    if (toldFull_ && now - toldFull_ < between) return;
    toldFull_ = now;
    AlertCode(Texts::bagFull);
}

std::vector<Thing*> ThingPickControl::inReach() const {
    int reach = session<WayOut>().isOpen() ? farthestBehindFight : farthest;
    std::vector<Thing*> near;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        bool isNear = MapUtil::canReach(avatar().pathPosition, thing.pathPosition, reach);
        if (thing.data().kind == AnKind::TOOL && isNear && !pickedarr_.has(thing.key.id) &&
            session<MapData>().isWalk(thing.pathPosition))
            near.push_back(&thing);
    });
    return near;
}

bool ThingPickControl::leavesLoot() const {
    return any(inReach(), [](const Thing* thing) { return canPick(thing->data()) && isWanted(thing->data().cid); });
}

Thing* ThingPickControl::getPickdata() const {
    std::vector<Thing*> near = inReach();
    sortBy(near, [](const Thing* thing) { return turnOf(*thing); });
    for (Thing* thing : near)
        if (canPick(thing->data()) && canPickType(thing->data().cid)) return thing;
    return nullptr;
}

void ThingPickControl::pick(const ThingData& item) {
    if (canPick(item)) {
        askedAt_.erase(item.id);
        pickedarr_.add(item.id);
        ask(item.id);
    } else if (int left = item.time > 0 ? secondsLeft(item) : 0; left > 0) Alert(language(10002, left));
    else AlertCode(-2301);
}

static const Controller<ThingPickControl> thingPickControl;
