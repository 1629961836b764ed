// The functions of the player's own character that scripts can call, as in GlobalVar.player.moveTo(cell), and those for
// picking up items, for the automatic banner and for the keyboard.
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "screens/NewSoundControl.h"
#include "script/Offer.h"
#include "velm/TextInput.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/KeyboardControl.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/player/ThingPickControl.h"
#include "world/player/ZiDongZhanDou3DView.h"

namespace {

PlayerRoute& route() { return session<PlayerRoute>(); }

// Scripts pass the target of a walk as a thing or as a cell.
const ScriptShape<Player::Target> targets(
    [](const Player::Target& target) -> ScriptValue {
        // Tries the alternatives in turn: a cell is passed on as it is, while a thing is stored
        // only by its key and has to be looked up among the things of the scene. A target that
        // holds neither takes the null branch of the last line.
        if (auto* cell = std::get_if<Cell>(&target)) return toScript(*cell);
        auto* key = std::get_if<ThingKey>(&target);
        return toScript(key ? session<ThingSprite>().getThing(*key) : nullptr);
    },
    [](const ScriptValue& given) -> Player::Target {
        // Null from a script gives the default target, which is neither a cell nor a thing. This
        // comes first because the cell conversion below is the last resort for everything else.
        if (given.isNothing()) return {};
        auto object = given.object() ? given.object()->behind() : nullptr;
        // A cast of a null pointer gives null, so a plain script object without a native one
        // behind it falls through to the cell. For a thing only the key is kept, so the target
        // holds no pointer to an object that may leave the scene.
        if (auto* thing = dynamic_cast<Thing*>(object.get())) return thing->key;
        return fromScript<Cell>(given);
    });
constexpr auto gather = [](Player&, int64_t thing) { fight().produce(thing); };
// Each function gets the player first and then the script's arguments. Values after a function
// fill in arguments that the script omits at the end: `moveBydir(3)` walks 1 step in direction 3.
const OfferMember figure[] = {
    {"moveTo", [](Player& player, Cell goal) { player.moveTo(goal); }},
    {"moveToObject", &Player::moveToObject, Player::ACTION_AUTO},
    {"playerGo", [](Player& player, Cell goal) { player.playerGo(MapUtil::getRealPosition(goal), false); }},
    {"moveBydir",
     [](Player& player, int direction, int steps) {
         // The direction is an index into STEPS, and 0 is refused like anything outside the table.
         // With 9 entries, 1 to 8 would pass. `std::ssize` is signed, so a negative direction is
         // compared correctly.
         if (direction > 0 && direction < std::ssize(MapUtil::STEPS)) player.moveBydir(direction, steps);
     },
     1},
    {"clearAllMove", &Player::stand},
    {"cancelAllPath", &Player::cancelAllPath},
    {"goPosauto", &Player::goPosauto},
    {"isIntoNpcArea", &Player::isIntoNpcArea},
    {"upDateMusic", &Player::upDateMusic},
    {"clickThing",
     [](Player& player, Thing* thing) {
         if (thing) player.clickThing(*thing);
     }},
    {"produce", gather},
    {"produceBeastSoul", gather},
    {"pickAllItem", [](Player&) { SendEvent(Events::s_pickallthing); }},
    {"moveToMap", [](Player&, AutoRouteVO goal) { route().moveToMap(goal); }},
    {"setMoveAuto", [](Player&, AutoRouteVO goal) { route().moveToMap(goal); }},
    {"exeAutoMove", [](Player&, AutoRouteVO goal, std::optional<int>, std::optional<bool> isTrues,
                       std::optional<bool> flies) { route().exeAutoMove(goal, isTrues, flies); }},
    {"exechangpos", [](Player&) { route().resume(); }},
    {"exeFly", [](Player&) { route().exeFly(); }},
};
// Sounds that scripts have set for scenes. Each one is played once, when the player enters its scene.
struct Greetings : Owner {
    // Keyed by scene, with at most one waiting sound for each.
    std::map<int32_t, std::string> sounds;
    Greetings() {
        addEvent(Events::minmapChangeid, [this](int32_t scene) {
            // `extract` takes the entry out of the map, which is why a second visit is silent. The
            // node owns the string until the statement ends, so the name stays valid during the
            // call. A scene without an entry gives an empty node.
            if (auto sound = sounds.extract(scene)) NewSoundControl::getInstance().playAudio(sound.mapped());
        });
    }
};
// `try_emplace` keeps a sound that is already waiting: after "a" and then "b" for scene 5,
// entering it plays "a". Only then can another be set for that scene.
const OfferMember arrivals[] = {
    {"addSound",
     [](Player&, int32_t scene, std::string sound) { session<Greetings>().sounds.try_emplace(scene, sound); }},
    {"returnChuansong",
     [](Player& player) {
         player.stand();
         NewSoundControl::getInstance().playAudio("chuansong");
     }},
};
const OfferProperty states[] = {
    {"autoHook", [](Player&) { return fight().isHook(); },
     [](Player&, bool on) {
         // Only true has an effect, and only while no automatic walk is under way; writing false
         // leaves the fight as it is.
         if (on && !route().isGoing()) fight().startHook();
     }},
    {"stopAction", &Player::stopAction},
    {"isDartMove", [](Player&) { return route().isDartMove; }, [](Player&, bool on) { route().isDartMove = on; }},
    {"onAutoing", [](Player&) { return route().isGoing(); }, [](Player&, bool on) { route().onAutoing(on); }},
    {"lastMoveAuto", [](Player&) { return route().goal(); },
     [](Player&, std::optional<AutoRouteVO> goal) { goal ? route().want(*goal, MapUtil::here()) : route().forget(); }},
};
// `player.pendingPath` can only be read, and `player.lastKilltarget = monster` only be written: it attacks the monster
// next.
const bool pathAndTargetAreEntered = [] {
    auto path = [](Player& player) {
        // Copies the cells, so the script holds a list of its own that doesn't change as the
        // player walks on.
        return std::vector<Cell>(player.pendingPath().begin(), player.pendingPath().end());
    };
    ScriptOffers::enter("pendingPath", ScriptOffers::onEach(path), ScriptOffers::Read);
    auto fightsNext = [](Player&, Thing* foe) {
        if (foe) fight().nextAttobj(foe->key, Player::ACTION_KILL);
    };
    ScriptOffers::enter("lastKilltarget", ScriptOffers::onEach(fightsNext), ScriptOffers::Written);
    return true;
}();

// `new AutoRouteVO(scene, thing, ...)` in scripts. If the script passes no thing, it means any monster.
ScriptValue newGoal(const ScriptArgs& args) {
    ScriptValue goal = OfferRecord<AutoRouteVO>::make(args);
    // Counts the arguments instead of looking at the value: `new AutoRouteVO(5)` gets
    // `anyMonster`, but `new AutoRouteVO(5, 0)` keeps its 0.
    if (args.size() < 2) goal.object()->set("thingId", AutoRouteVO::anyMonster);
    return goal;
}
const bool newGoalIsEntered = [] {
    ScriptOffers::enter("AutoRouteVO", "new", {false, newGoal});
    return true;
}();

// The item on the ground to which this record of a script belongs; null if the item has gone.
const Thing* itemOf(const ScriptValue& item) {
    if (!item.object()) return nullptr;
    // Only the id is taken from the script's record. The thing is looked up anew on each call,
    // because the record can outlive the item.
    const Thing* thing = ThingUtil::getThingById(fromScript<int64_t>(item.get("id")));
    // An id may also belong to something that isn't an item, so the kind is checked too.
    return thing && thing->data().kind == AnKind::TOOL ? thing : nullptr;
}
const OfferAs pickingUp[] = {
    {"ThingPickControl.canPick",
     [](ScriptValue item) {
         const Thing* thing = itemOf(item);
         return thing && ThingPickControl::canPick(thing->data());
     }},
    {"ThingPickControl.getPickdata",
     []() -> const ThingData* {
         const Thing* next = session<ThingPickControl>().getPickdata();
         return next ? &next->data() : nullptr;
     }},
    {"ThingPickControl.startPick",
     [](ScriptValue item) {
         // Goes through the player's movement with the pick action, whereas `pick` below calls the
         // pick control directly.
         if (const Thing* thing = itemOf(item)) avatar().moveToObject(thing->key, Player::ACTION_PICK);
     }},
    {"ThingPickControl.pick",
     [](ScriptValue item) {
         if (const Thing* thing = itemOf(item)) session<ThingPickControl>().pick(thing->data());
     }},
};

using Banner = ZiDongZhanDou3DView;
// Every name except "zidongzhandou" means walking, even an unknown one. Hiding with such a name
// therefore also stops the countdown of the walking banner.
Banner::Mode modeOf(const std::string& name) { return name == "zidongzhandou" ? Banner::zhandou : Banner::xunlu; }
const OfferAs others[] = {
    {"ZiDongZhanDou3DView.alertRoot", [](std::string mode) { session<Banner>().alertRoot(modeOf(mode)); }},
    {"ZiDongZhanDou3DView.hideRoot", [](std::string mode) { session<Banner>().hideRoot(modeOf(mode)); }},
    {"KeyboardControl.isExe", [] { return !TextInput::focused(); }},
    {"KeyboardControl.shiftDown", Told{[] { return session<KeyboardControl>().isHeld(Key::Shift); }}},
    {"KeyboardControl.addUiClickEvent",
     [](UIBase3D* part, int32_t key, std::string, Callback instead) {
         if (!part) return;
         // The key code also serves as the label: 65 is shown as "A".
         session<KeyboardControl>().addUiClickEvent(*part, Key{key}, std::string(1, static_cast<char>(key)), {12, 12},
                                                    instead);
     },
     "click", nullptr},
    {"ThingPickControl.clearPickId", &ThingPickControl::tryAll},
    {"ThingPickControl.arrLvl", Told{[] {
         constexpr int32_t levelsText = 215389;  // the levels among which the player can choose, as a list
         std::vector<int32_t> levels;
         // The list has no stored length; the first empty entry ends it. The texts "60", "70" and
         // "" give 60 and 70, and anything after the gap would be ignored. `atoi` turns text
         // without a leading number into 0.
         for (size_t i = 0; !languageList(levelsText, i).empty(); ++i)
             levels.push_back(std::atoi(languageList(levelsText, i).c_str()));
         return levels;
     }}},
};
const Offer<&ThingPickControl::canPickType, &ThingPickControl::deletePick, &KeyboardControl::CheakMoveDir> wanted;
std::optional<Cell> currPoint() {
    const User* player = session<ThingSprite>().player();
    // Empty as long as there is no player among the things; otherwise a copy of his position at
    // this moment.
    return player ? std::optional(player->pathPosition) : std::nullopt;
}
const OfferAs ownPlace("UserData.currPoint", Told{currPoint});

}  // namespace
