#include "world/entities/ClinetAnimal.h"

#include "engine/effects/EffectUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

constexpr int behind = 2, places = 2;  // cells; and besides that place one at each side
constexpr size_t longestQueue = 10;

// Behind the player; with his back to a wall, wherever there is room around him.
Cell placeFor(size_t index) {
    const Animal& leader = avatar();
    for (int turn = 7; turn < 15; ++turn) {
        auto cells = MapUtil::getpetendpoint((leader.Dir() + turn) % 8 + 1, leader.pathPosition, behind, places);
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
    if (std::exchange(isNew_, false)) body->addeffect(EffectUtil::getEffect("yidaoguang"));
}

// Whoever falls too far behind is at the player's side again.
void ClinetAnimal::follow() {
    const Animal& leader = avatar();
    if (!inView || !leader.inView || animalMove.walkingPath.size() > longestQueue) return standBy();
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

void ClientPets::comeAlong() {
    if (MapUtil::here() == MAP_KELUMEN) AnimalArr_.clear();  // nobody helps him there
    auto& things = session<ThingSprite>();
    std::vector<Thing*> before;
    things.eachThing([&](Thing& thing) {
        if (thing.data().kind == AnKind::C_PET) before.push_back(&thing);
    });
    for (Thing* pet : before) things.removeThing(*pet);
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
    MoreUtil::robot(*data, false);
    data->hp = data->maxhp = 100;
    data->spd = 200;
    return data;
}
