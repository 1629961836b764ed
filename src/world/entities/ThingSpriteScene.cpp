#include "base/lists.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/map/MapUtil.h"

namespace {

constexpr const char* gate = "vz_csm";          // the effect that marks an exit
constexpr const char* safetyMark = "anquanqu";  // the effect that marks a cell of a safe zone

// Creates the record of a thing that the client adds by itself. `place` is a cell, or for effects a point in pixels.
template <class Data>
std::shared_ptr<Data> record(AnKind::Kind kind, int64_t id, const std::string& model, Cell place) {
    auto data = std::make_shared<Data>();
    data->kind = kind;
    data->id = id;
    data->model = model;
    data->px = static_cast<int16_t>(place.x);
    data->py = static_cast<int16_t>(place.y);
    return data;
}

Cell placeOf(const Value& row) { return {row.i("posX"), row.i("posY")}; }

// Whether an NPC is in the scene today. Visitors come only on certain days after the server was opened or merged.
bool standsToday(const Value& npc) {
    constexpr int32_t visitor = 378;
    if (npc.i("type") != visitor) return true;
    const Value& days = table("post")[visitor][DateUtil::isHeOrOpen() ? "hefu_zhiqian" : "kaifu_zhiqian"];
    return any(days.items(), [](const Value& day) { return day.i() == DateUtil::openday() + 1; });
}

// Whether the scene is one of the halls of a guild, which are numbered 23600 to 23699 from the outer to the inner ones.
bool isGuildHall(int32_t scene) { return scene / 100 == 236; }

}  // namespace

void ThingSprite::sceneChanged() {
    dispose();
    isGateOpen_.reset();
    addNpcs();
    addExits();
    genrateEffect();
    if (player_) player_->updateInViewState();
}

// Adds the NPCs that stand in the scene today, and removes those that were here only yesterday. Also called at
// midnight.
void ThingSprite::addNpcs() {
    for (const Value::Field& entry : MapUtil::getScene()["npc"].fields()) {
        int32_t cid = entry.value.i("srcId");  // the row of the NPC, which is also his id in the scene
        const Value& row = table("robot")[cid];
        Thing* present = getThing({AnKind::T_THING, cid});
        if (present && !standsToday(row)) removeThing(*present);
        if (present || row.isNull() || !standsToday(row)) continue;
        auto data = record<NpcData>(AnKind::NPC, cid, "", placeOf(entry.value));
        data->cid = cid;
        data->dir = static_cast<int8_t>(std::max(1, entry.value.i("dir")));
        data->hp = 100;
        data->npcType = row.i("type");
        MoreUtil::robot(*data, false);
        addAnimal(data);
    }
}

// Adds the exits of the scene. An exit's id consists of a running number and the scene that it leads to, because
// several exits may lead into the same scene.
void ThingSprite::addExits() {
    int32_t here = MapUtil::here();
    int64_t number = 0;
    for (const Value& row : MapUtil::getScene()["exits"].items()) {
        int32_t target = row.i("id");
        if (isGuildHall(here) && target < here) continue;  // no exit leads back towards the first hall
        ++number;
        auto data = record<ThingData>(AnKind::EXIT, number << 32 | target, gate, placeOf(row));
        data->index = row.i("show");
        data->nickname = MapUtil::getScene(target).s("name");
        addThing(make<SceneExit>(data));
    }
    if (here == MAP_TOLVEK_B) {
        constexpr Cell castleGate{46, 62};
        addThing(make<SceneExit>(record<ThingData>(AnKind::EXIT, SceneExit::CastleGate, gate, castleGate)));
    }
    if (SceneExit::isMaze()) addMazeExits();
    visExit();
}

// Adds the exits of the maze. Only the server knows where they lead, so all of them have the same text.
void ThingSprite::addMazeExits() {
    constexpr int32_t goNow = 170017;  // the text over the exits of the maze
    const Value& cells = table("battle")[MAP_MOFANG]["puzzle_entry"];
    for (int32_t i = 0; i < static_cast<int32_t>(cells.size()); ++i) {
        auto data = record<ThingData>(AnKind::EXIT, MAP_MOFANG + i, gate, {cells[i][0].i(), cells[i][1].i()});
        data->nickname = language(goNow);
        addThing(make<SceneExit>(data));
    }
}

void ThingSprite::visExit() {
    things_.eachValue([&](Thing& thing) {
        if (thing.data().kind != AnKind::EXIT) return;
        // While the castle's gate is closed, only the exit to the throne is open. Scenes without a gate have all exits
        // open.
        bool isOpen = isGateOpen_.value_or(true) || static_cast<SceneExit&>(thing).target() == MAP_THRONE;
        if (thing.key.id == SceneExit::CastleGate) isOpen = isGateOpen_ == true;
        thing.setVisible(isOpen && MapUtil::showExit(thing.data().index));
    });
}

void ThingSprite::visTolveKexit(bool isOpen) {
    if (isGateOpen_ != isOpen) {
        isGateOpen_ = isOpen;
        visExit();
    }
}

// Shows a mark on the ground, moves it, or removes it if `place` is empty. With `lies` it is an animated picture,
// otherwise a particle effect.
void ThingSprite::addMapeff(int64_t id, const std::string& name, std::optional<MapPoint> place, bool lies) {
    Thing* mark = getThing({AnKind::T_EFFECT, id});
    if (!place) {
        if (mark) removeThing(*mark);
        return;
    }
    Cell pixel{static_cast<int>(place->x), static_cast<int>(place->y)};
    bool isThere = mark && MapPoint{mark->x(), mark->y()} == MapPoint(pixel.x, pixel.y);
    if (isThere) return;
    auto data = record<ThingData>(AnKind::EFFECT, id, name, pixel);
    data->actiontype = lies;
    addThing(make<SceneEffect>(data));
}

// Adds the effects that the table lists for the scene, and marks the edges of its safe zones.
void ThingSprite::genrateEffect() {
    int64_t id = 0;
    for (const Value& row : table("scene_effect")[MapUtil::here()].items()) {
        std::string name = row.s("cid");
        if (name == safetyMark) continue;  // these are added below
        ++id;
        addThing(make<SceneEffect>(record<ThingData>(AnKind::EFFECT, id, name, {row.i("px"), row.i("py")})));
    }
    id = SceneEffect::firstMark;
    for (Cell cell : MapUtil::getAnquan()) {
        MapPoint middle = MapUtil::getRealPosition(cell);
        Cell pixel{static_cast<int>(middle.x), static_cast<int>(middle.y)};
        addThing(make<SceneEffect>(record<ThingData>(AnKind::EFFECT, id++, safetyMark, pixel)));
    }
}
