#include "animations/AnConst.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "script/PackageRule.h"
#include "script/registry.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"
#include "world/replication/messages.h"
#include "world/replication/records.h"
#include "world/replication/updates.h"

namespace {

const Refusal entities(Never, {userCame, appearanceChanged, valuesChanged});

// Functions of scripts that are called when the server changes the data of a character. If the first one of each pair
// returns true, the game ignores the change, because the script has handled it. The second one is called after a change
// of the player himself.
const PackageRule infoUpDate("AnimalScript", "infoUpDate"), selfInfoUpDate("AnimalScript", "selfInfoUpDate");
const PackageRule fightUpDate("AnimalScript", "fightUpDate"), selfFightUpDate("AnimalScript", "selfFightUpDate");

// Shows a trail behind a player who wears a ring for it (特戒). `next` is the cell to which he runs.
void leaveTrail(const Thing& thing, Cell next) {
    AnKind::Kind kind = thing.data().kind;
    if (kind != AnKind::USER && kind != AnKind::PLAYER) return;
    int32_t trail = static_cast<const User&>(thing).usData().tejie1;
    auto effect = trail ? EffectUtil::getEffect(std::to_string(trail)) : nullptr;
    if (!effect) return;
    effect->setPosition(thing.x(), -2 * thing.y());
    effect->rotationZ(-AnConst::getYrot(MapUtil::getDirection(thing.pathPosition, next)));
    BasicEngine3D::current->root3d.add(std::move(effect));
}

// Keeps the things in the scene up to date: the server sends who comes into view, walks, changes and leaves.
struct ThinginfoControl : BaseControl {
    // Connects each message about a thing in the scene with the function that adds, changes, moves or removes the
    // thing.
    ThinginfoControl() {
        reply(userCame, [](const UserEnters& user) { session<ThingSprite>().addUser(recordOf(user)); });
        reply(petCame, [](const PetEnters& pet) {
            if (!pet.ownerName.empty()) session<ThingSprite>().addPet(recordOf(pet));
        });
        reply(monsterCame, [](const MonsterEnters& monster) {
            if (monster.isThere()) session<ThingSprite>().addAnimal(recordOf(monster));
        });
        reply(appearanceChanged, *this, &ThinginfoControl::update);
        reply(thingMoved, *this, &ThinginfoControl::moves);
        reply(thingGone, [](int64_t id) { session<ThingSprite>().delAnimal(id); });
        // The server reports that a thing is still in the scene. If the client doesn't know the thing, it asks for its
        // data.
        reply(thingStays, [](int64_t id) {
            if (!ThingUtil::getThingById(id)) SendEvent(Events::s_thing_init, id);
        });
        reply(valuesChanged, *this, &ThinginfoControl::update);
        reply(plantCame, [](const ProduceEnters& produce) { addNew(recordOf(produce), &ThingSprite::addPro); });
        reply(itemFell, [](const ToolFalls& tool) { addNew(recordOf(tool), &ThingSprite::addToolThing); });
        reply(fireRose, [](const FireRises& fire) { addNew(recordOf(fire), &ThingSprite::addhuoThing); });
    }

    // Adds a plant, an item or a fire, unless the scene has it already: these things don't change, so the old one
    // stays.
    static void addNew(std::shared_ptr<ThingData> data, void (ThingSprite::*add)(std::shared_ptr<ThingData>)) {
        if (data && !ThingUtil::getThingById(data->id)) (session<ThingSprite>().*add)(std::move(data));
    }
    // Lets a thing walk along the path. If the client doesn't know the thing yet, it asks for its data, but only if the
    // thing walks to a place near the player.
    void moves(const ThingMoves& moves) {
        std::vector<Cell> path;
        for (Place cell : moves.pathArr) path.push_back({cell.x, cell.y});
        if (path.empty()) return;
        auto& scene = session<ThingSprite>();
        if (Thing* thing = ThingUtil::getThingById(moves.id)) {
            leaveTrail(*thing, path[0]);
            scene.thingMove(moves.id, path, moves.spd);
        } else if (ThingSprite::isInview(path.back(), ThingSprite::disposeRange)) {
            SendEvent(Events::s_thing_init, moves.id);
        }
    }
    // Changes the data of a character. The message contains his id, the kind of change, and the new values. Scripts are
    // called first, and can handle the change themselves.
    void update(const Message& message) {
        Reader body(message.body);
        auto id = body.get<int64_t>();
        auto kind = body.get<int32_t>();
        bool isFight = message.id() == OnFight::message, doScriptsListen = infoUpDate.isThere();
        std::vector<ScriptValue> values;
        if (doScriptsListen) values = OnUpdate::valuesOf(message.id(), kind, body);
        const PackageRule& scriptRule = isFight ? fightUpDate : infoUpDate;
        bool isHandledByScript = scriptRule(id, kind, values).truthy();
        if (isHandledByScript) return;
        OnUpdate::tell(message.id(), kind, id, body);
        const PackageRule& selfChanged = isFight ? selfFightUpDate : selfInfoUpDate;
        bool isPlayerHimself = id == myself().id;
        if (doScriptsListen && isPlayerHimself) selfChanged(ThingUtil::getAnimalById(id), kind, values);
    }
};

const Controller<ThinginfoControl> thinginfoControl;

}  // namespace
