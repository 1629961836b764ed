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

// A package may keep an update to itself, and hears when one has changed the player.
const PackageRule infoUpDate("AnimalScript", "infoUpDate"), selfInfoUpDate("AnimalScript", "selfInfoUpDate");
const PackageRule fightUpDate("AnimalScript", "fightUpDate"), selfFightUpDate("AnimalScript", "selfFightUpDate");

// Behind whoever runs with a ring that leaves a trail.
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

// Keeps the scene as the server tells it: who comes, walks and leaves.
struct ThinginfoControl : BaseControl {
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
        reply(thingStays, [](int64_t id) {
            if (!ThingUtil::getThingById(id)) SendEvent(Events::s_thing_init, id);
        });
        reply(valuesChanged, *this, &ThinginfoControl::update);
        reply(plantCame, [](const ProduceEnters& produce) { addNew(recordOf(produce), &ThingSprite::addPro); });
        reply(itemFell, [](const ToolFalls& tool) { addNew(recordOf(tool), &ThingSprite::addToolThing); });
        reply(fireRose, [](const FireRises& fire) { addNew(recordOf(fire), &ThingSprite::addhuoThing); });
    }

    // They are told once, and stay as they are.
    static void addNew(std::shared_ptr<ThingData> data, void (ThingSprite::*add)(std::shared_ptr<ThingData>)) {
        if (data && !ThingUtil::getThingById(data->id)) (session<ThingSprite>().*add)(std::move(data));
    }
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
    void update(const Message& message) {
        Reader body(message.body);
        auto id = body.get<int64_t>();
        auto kind = body.get<int32_t>();
        bool isFight = message.id() == OnFight::message, isTold = infoUpDate.isThere();
        auto values = isTold ? OnUpdate::valuesOf(message.id(), kind, body) : std::vector<ScriptValue>();
        if ((isFight ? fightUpDate : infoUpDate)(id, kind, values).truthy()) return;
        OnUpdate::tell(message.id(), kind, id, body);
        if (isTold && id == myself().id)
            (isFight ? selfFightUpDate : selfInfoUpDate)(ThingUtil::getAnimalById(id), kind, values);
    }
};

const Controller<ThinginfoControl> thinginfoControl;

}  // namespace
