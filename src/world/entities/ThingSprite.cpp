#include "world/entities/ThingSprite.h"

#include "base/clock.h"
#include "base/lists.h"
#include "config/GlobalConfig.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "engine/text/Text.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemConst.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/events.h"
#include "screens/Watcher.h"
#include "script/session.h"
#include "velm/StageObj.h"
#include "world/entities/Animal.h"
#include "world/entities/events.h"
#include "world/entities/Pet.h"
#include "world/entities/Produce.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/SmallMaps.h"
#include "world/entities/ThingGouhuo.h"
#include "world/entities/ToolThing.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t statue = 382;        // type of an NPC
constexpr double showPause = 5000;     // milliseconds between two effects that are played on all players
constexpr double dropMemory = 180000;  // milliseconds for which the client remembers that an item has fallen

double textScale() { return StageObj::screenResolutionX / StageObj::mobileWidth; }

Text& addNames(Layer& layer) {
    auto blur = static_cast<int>(std::max(2.0, std::round(2 * textScale())));
    Text& names = layer.add<Text>(16, Glow{0x60, blur}, textScale());
    names.passIndex = 1;
    names.scaleY(-1);
    return names;
}

// The statue of a battle's best player is shown outside the opening hours of the battle.
bool isStatueShown() {
    const Value& hours = table("klmen_scene")[MapUtil::here()]["open_time"];
    if (hours.size() < 2) return false;
    Calendar now = GlobalConfig::getDate();
    int time = now.hours * 100 + now.minutes;  // the table writes 20:30 as 2030
    return time < hours[0].i() || time >= hours[1].i();
}

// Whether the thing is so far from the player that the client removes it. NPCs, exits, effects and steles stay: the
// server doesn't send them again.
bool isOutOfRange(const Thing& thing) {
    AnKind::Kind kind = thing.data().kind;
    bool isFixed = kind == AnKind::NPC || kind == AnKind::EFFECT || kind == AnKind::EXIT || kind == AnKind::SHIBEI;
    return !isFixed && !ThingSprite::isInview(thing.pathPosition, ThingSprite::disposeRange);
}
// Whether the thing isn't removed at any distance. That is so for characters that only this client has created, because
// the server couldn't send them again, and for all things in the battle for the treasure.
bool isKept(const Thing& thing) {
    AnKind::Kind kind = thing.data().kind;
    return kind == AnKind::C_MONSTER || kind == AnKind::C_PET || MapUtil::here() == MAP_DUOBAO;
}

Standing::Kind standingKind(const Animal& animal) {
    if (animal.data().kind == AnKind::USER) return Standing::User;
    bool isHero = animal.data().kind == AnKind::PET &&
                  static_cast<const PetData&>(animal.data()).PetType == PetData::Type_zhanshen;
    return isHero ? Standing::Hero : Standing::Other;
}

// The drawing order: things further down on the map are drawn later, over the others.
bool liesBelow(const Node3D& a, const Node3D& b) { return a.y() != b.y() ? a.y() > b.y() : a.id > b.id; }

}  // namespace

ThingSprite::ThingSprite() : engine_(*BasicEngine3D::current), textLayer_(addNames(engine_.top3d)) {
    addEvent(Events::playersendmaxmap, &ThingSprite::updateInViewState);
    addEvent({Events::taskupdate, Events::settasktrckdata}, &ThingSprite::visExit);
    addEvent(Events::zeroclear_event, &ThingSprite::addNpcs);
    session<MapData>().standing = [] { return session<ThingSprite>().standing(); };
    doFrameLoop(1, &ThingSprite::onFrame);
}

ThingSprite::~ThingSprite() { textLayer_.removeFromLayer(); }

void ThingSprite::addThing(std::shared_ptr<Thing> thing) {
    Thing& added = *thing;
    // No other thing may replace the player's own character, even if the server has given it the same id.
    bool hasPlayersId = added.key == ThingKey{AnKind::T_THING, myself().id};
    if (hasPlayersId && added.data().kind != AnKind::PLAYER) return;
    if (Thing* older = things_.get(added.key)) removeThing(*older);
    if (added.data().kind == AnKind::PLAYER) player_ = static_cast<User*>(&added);
    things_.add(std::move(thing));
    added.start();
}

Animal& ThingSprite::addAnimal(std::shared_ptr<AnData> data) {
    auto animal = make<Animal>(data);
    addThing(animal);
    if (data->npcType == statue)
        follow(*animal, isStatueShown).tell([animal = animal.get()](bool on) {
            animal->setVisible(on);
            animal->sprite.setVisible(on);
        });
    return *animal;
}

User& ThingSprite::addUser(std::shared_ptr<UsData> data) {
    data->kind = AnKind::USER;
    auto user = make<User>(std::move(data));
    addThing(user);
    return *user;
}

// Adds a pet to the scene. If it is one of the player's own heroes, his record is updated as well.
Pet& ThingSprite::addPet(std::shared_ptr<PetData> data) {
    auto pet = make<Pet>(std::move(data));
    addThing(pet);
    for (const auto& hero : myself().heroId) {
        if (!hero || hero->id != pet->key.id) continue;
        hero->hp = pet->anData().hp;
        hero->maxhp = pet->anData().maxhp;
        hero->dietime = 0;  // it is alive
        hero->gjstate = 1;  // and summoned
        SendEvent(Events::herofuhuo);
    }
    return *pet;
}

void ThingSprite::addPro(std::shared_ptr<ThingData> data) {
    data->kind = AnKind::PRODUCE;
    addThing(make<Produce>(std::move(data)));
}

// Adds an item to the scene. Bonfires and chests also arrive as items.
void ThingSprite::addToolThing(std::shared_ptr<ThingData> data) {
    if (ItemConst::isGouhuo(data->cid)) {
        data->kind = AnKind::GOUHUO;
        addThing(make<ThingGouhuo>(data));
    } else if (ItemConst::isChest(data->cid)) {
        data->kind = AnKind::CHEST;
        addThing(make<ThingChest>(data));
    } else {
        data->kind = AnKind::TOOL;
        addThing(make<ToolThing>(data));
    }
    letFall(data->id);
}

// Lets an item bounce on the ground the first time that it comes into view. Later it just lies there.
void ThingSprite::letFall(int64_t id) {
    std::erase_if(dropped_, [](const auto& drop) { return CacheTimer::time - drop.second > dropMemory; });
    bool isNew = dropped_.emplace(id, CacheTimer::time).second;
    if (auto* item = dynamic_cast<ToolThing*>(getThing({AnKind::T_THING, id})); item && isNew) item->fall();
}

void ThingSprite::addhuoThing(std::shared_ptr<ThingData> data) {
    data->kind = AnKind::HUOQIANG;
    data->model = "FS_huoqiang";
    addThing(make<SceneEffect>(std::move(data)));
}

void ThingSprite::delAnimal(int64_t id) {
    Thing* thing = things_.get({AnKind::T_THING, id});
    if (thing && thing != player_) removeThing(*thing);
}

// Takes the thing out of the scene at once, so that `getThing` doesn't find it any more. Its picture fades out.
void ThingSprite::removeThing(Thing& thing) {
    if (&thing == player_) player_ = nullptr;
    if (thing.inView) removeChildThing(thing);
    if (auto* animal = dynamic_cast<Animal*>(&thing)) animal->onTargetGone.send("end of a leader", thing.key.id);
    if (auto removed = things_.remove(thing)) leaving_.push_back(std::move(removed));
}

void ThingSprite::thingMove(int64_t id, std::span<const Cell> path, int speed) {
    auto* animal = dynamic_cast<Animal*>(things_.get({AnKind::T_THING, id}));
    if (!animal || animal == player_ || path.empty()) return;
    bool walksOutOfView = animal->data().kind != AnKind::NPC && !isInview(path.back(), disposeRange);
    if (walksOutOfView) {
        if (!isKept(*animal)) return removeThing(*animal);
        animal->animalMove.dispose();  // it stays in the scene: puts it on the last cell at once
        return animal->setPathPosition(path.back());
    }
    animal->anData().spd = speed;
    animal->addWalkSteps(path);
}

bool ThingSprite::isInview(Cell cell, int range) {
    return MapUtil::isNotRemoveSc() || MapUtil::isInview(cell, range, range);
}

void ThingSprite::updateInViewState() {
    things_.eachValue([this](Thing& thing) {
        thing.updateInViewState();
        if (!thing.inView && isOutOfRange(thing) && !isKept(thing)) removeThing(thing);
    });
}

// The living characters in view except for the player himself. MapData lets paths lead around them.
std::span<const Standing> ThingSprite::standing() {
    standing_.clear();
    for (Thing* thing : thingList_) {
        auto* animal = dynamic_cast<Animal*>(thing);
        if (!animal || animal == player_) continue;
        if (animal->isDied() || animal->data().kind == AnKind::SHIBEI) continue;
        standing_.push_back({animal->pathPosition, animal->walkEnding(), standingKind(*animal)});
    }
    return standing_;
}

// Begins to draw the thing.
void ThingSprite::addChildThing(Thing& thing) {
    // A tap hits the first thing of the list that is under the finger: NPCs come before all others, and plants last.
    auto isPlant = [](const Thing* other) { return other->data().kind == AnKind::PRODUCE; };
    auto place = std::ranges::find_if(thingList_, isPlant);
    if (thing.data().kind == AnKind::NPC) place = thingList_.begin();
    if (isPlant(&thing)) place = thingList_.end();
    thingList_.insert(place, &thing);
    Layer& layer = thing.body->down ? engine_.eff3d0 : engine_.root3d;  // things that lie flat are below all others
    layer.add(thing.body);
    thing.draw();
    thing.added();
    SmallMaps::came(thing);
}

void ThingSprite::removeChildThing(Thing& thing) {
    std::erase(thingList_, &thing);
    onHidden.send("thing that went out of view", thing.key.id);
    thing.inView = false;
    thing.removed();
    SmallMaps::went(thing);
}

// Removes all things but the player, and clears the layers on which they were drawn.
void ThingSprite::dispose() {
    things_.eachValue([this](Thing& thing) {
        if (&thing != player_) removeThing(thing);
        else if (thing.inView) {
            removeChildThing(thing);
            thing.removebody();
        }
    });
    leaving_.clear();
    for (Layer* layer : {&engine_.eff3d0, &engine_.root3d, &engine_.eff3d}) layer->dispose();
    EffectUtil::disposePool();
}

// Called once a frame. Moves all things, removes those that have faded out, and puts the rest into their drawing order.
void ThingSprite::onFrame() {
    textLayer_.dpiScale = textScale();
    auto updateThing = [](Thing& thing) {
        thing.update();
        bool isDrawn = thing.body->parent();
        if (isDrawn) thing.draw();
    };
    things_.eachValue(updateThing);
    for (size_t i = 0; i < leaving_.size(); ++i) updateThing(*leaving_[i]);  // an update may add further things
    auto hasFadedOut = [](const std::shared_ptr<Thing>& thing) { return !thing->body->parent(); };
    drop(leaving_, hasFadedOut);
    engine_.root3d.node->sortChildren(liesBelow);
    placeNames();
}

// Arranges the names of all things in view so that they overlap neither each other nor the main screen. The names of
// the player's own pets also keep clear of the player's name.
void ThingSprite::placeNames() {
    std::vector<Rectangle> covered;  // by the main screen, in pixels of the map
    const Layer& layer = engine_.top3d;
    for (const Rectangle& part : mainScreen) {
        EnginePoint from = StageObj::toEngine({part.x, part.y}), to = StageObj::toEngine({part.right(), part.bottom()});
        covered.push_back({from.x - layer.x(), -from.y - layer.y(), to.x - from.x, from.y - to.y});
    }
    std::vector<Rectangle> coveredForOwnPets = covered;
    if (player_) coveredForOwnPets.push_back(player_->sprite.plate());

    std::vector<Rectangle> names;
    for (Thing* thing : thingList_) {
        auto* pet = thing->data().kind == AnKind::PET ? static_cast<const Pet*>(thing) : nullptr;
        bool isOwnPet = pet && pet->isOwn();
        thing->sprite.placeName(names, isOwnPet ? coveredForOwnPets : covered);
    }
}

bool ThingSprite::onMouseDown(MapPoint finger) {
    auto isTapped = [&](const Thing* thing) { return thing != player_ && thing->hoverTest(finger); };
    auto tapped = std::ranges::find_if(thingList_, isTapped);
    if (tapped == thingList_.end()) return false;
    (*tapped)->clickHandler();
    return true;
}

void ThingSprite::addeff(std::shared_ptr<GameObject3D> effect, bool isOver) {
    (isOver ? engine_.eff3d : engine_.eff3d0).add(std::move(effect));
}

GameClip3D& ThingSprite::addEffdat(const std::string& name, MapPoint place, bool once, bool isUnder, int direction) {
    auto holder = make<GameObject3D>();
    holder->setPosition(place.x, -2 * place.y);
    GameClip3D& clip = holder->add<GameClip3D>();
    if (direction != -1) clip.setDir(direction);
    clip.setSourcedata("player", name);
    Callback remove = holder->then([holder = holder.get()] { holder->removeFromLayer(); });
    clip.SetAction(0, once, once ? remove : Callback());
    addeff(holder, !isUnder);
    return clip;
}

void ThingSprite::playUserLianZhi(const std::string& effect) {
    if (CacheTimer::time < nextShow_) return;
    nextShow_ = CacheTimer::time + showPause;
    things_.eachValue([&](Thing& thing) {
        AnKind::Kind kind = thing.data().kind;
        if (kind == AnKind::USER || kind == AnKind::PLAYER) thing.body->addeffect(EffectUtil::getEffect(effect));
    });
}
