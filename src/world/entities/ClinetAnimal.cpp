#include "world/entities/ClinetAnimal.h"

#include "engine/effects/EffectUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr size_t longestQueue = 10;  // steps by which a companion may be behind the player

// The cell on which the companion with this number stands: behind the player, or on another side of him if there is a
// wall behind him. If there is no room on any side, it is the player's own cell.
Cell placeFor(size_t index) {
    constexpr int distance = 2, besides = 2;  // the first place is two cells behind the player, two more are beside it
    constexpr int directions = 8;
    const Animal& leader = avatar();
    for (int turns = 0; turns < directions; ++turns) {
        int direction = (leader.Dir() - 1 + turns) % directions + 1;
        auto cells = MapUtil::getpetendpoint(direction, leader.pathPosition, distance, besides);
        Cell cell = MapUtil::getNearest(leader.pathPosition, cells[std::min(index, cells.size() - 1)]);
        if (cell != leader.pathPosition) return cell;
    }
    return leader.pathPosition;
}

}  // namespace

ClinetAnimal::ClinetAnimal(std::shared_ptr<AnData> data, size_t Index) : Animal(std::move(data)), Index_(Index) {
    avatar().onTargetMoved.add(then([this](int64_t) { follow(); }));
}

void ClinetAnimal::onEnterView() {
    Animal::onEnterView();
    showname(true);
    if (isNew_) body->addeffect(EffectUtil::getEffect("yidaoguang"));  // a flash of light
    isNew_ = false;
}

// Lets the companion walk to his place behind the player. If he is too far away, he is put there at once.
void ClinetAnimal::follow() {
    const Animal& leader = avatar();
    bool isTooFar = animalMove.walkingPath.size() > longestQueue;
    if (!inView || !leader.inView || isTooFar) return standBy();
    auto path = session<MapData>().petFindPath(walkEnding(), placeFor(Index_));
    if (path.size() > 1) addWalkSteps(std::span<const Cell>(path).subspan(1));
}

void ClinetAnimal::standBy() {
    Dir(avatar().Dir());
    clearWalkSteps();
    setPathPosition(placeFor(Index_));
}

void ClientPets::addClientAnimal(int32_t cid) {
    AnimalArr_.push_back(cid);
    comeAlong();
}

void ClientPets::removeClientAnimal() {
    AnimalArr_.clear();
    comeAlong();
}

// Places all companions anew beside the player, such as in a scene that he has entered.
void ClientPets::comeAlong() {
    if (MapUtil::here() == MAP_KELUMEN) AnimalArr_.clear();  // companions aren't allowed in this battle
    auto& things = session<ThingSprite>();
    for (Thing* pet : ThingUtil::getThingsByKind(AnKind::C_PET)) things.removeThing(*pet);
    for (size_t i = 0; i < AnimalArr_.size(); ++i)
        things.addThing(make<ClinetAnimal>(record(AnimalArr_[i], placeFor(i)), i));
}

std::shared_ptr<AnData> ClientPets::record(int32_t cid, Cell cell, AnKind::Kind kind) {
    auto data = std::make_shared<AnData>();
    data->kind = kind;
    data->id = ++lastId_;
    data->cid = cid;
    data->px = static_cast<int16_t>(cell.x);
    data->py = static_cast<int16_t>(cell.y);
    MoreUtil::robot(*data, false);  // the values of its row in the table
    data->hp = data->maxhp = 100;
    data->spd = 200;
    return data;
}
