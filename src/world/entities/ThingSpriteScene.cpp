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

constexpr const char* gate = "vz_csm";
constexpr const char* safetyMark = "anquanqu";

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

// Some NPCs come on certain days of the server only.
bool standsToday(const Value& npc) {
    constexpr int32_t visitor = 378;
    if (npc.i("type") != visitor) return true;
    const Value& days = table("post")[visitor][DateUtil::isHeOrOpen() ? "hefu_zhiqian" : "kaifu_zhiqian"];
    return any(days.items(), [](const Value& day) { return day.i() == DateUtil::openday() + 1; });
}

// Halls of guilds: one only gets further in.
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

// Also on another day: then some come, and others go.
void ThingSprite::addNpcs() {
    for (const Value::Field& entry : MapUtil::getScene()["npc"].fields()) {
        int32_t cid = entry.value.i("srcId");
        const Value& row = table("robot")[cid];
        Thing* known = getThing({AnKind::T_THING, cid});
        if (known && !standsToday(row)) removeThing(*known);
        if (known || row.isNull() || !standsToday(row)) continue;
        auto data = record<NpcData>(AnKind::NPC, cid, "", placeOf(entry.value));
        data->cid = cid;
        data->dir = static_cast<int8_t>(std::max(1, entry.value.i("dir")));
        data->hp = 100;
        data->npcType = row.i("type");
        MoreUtil::robot(*data, false);
        addAnimal(data);
    }
}

// There may be several ways into the same scene, so they are counted.
void ThingSprite::addExits() {
    int32_t here = MapUtil::here();
    int64_t count = 0;
    for (const Value& row : MapUtil::getScene()["exits"].items()) {
        int32_t target = row.i("id");
        if (isGuildHall(here) && target < here) continue;
        auto data = record<ThingData>(AnKind::EXIT, ++count << 32 | target, gate, placeOf(row));
        data->index = row.i("show");
        data->nickname = MapUtil::getScene(target).s("name");
        addThing(make<SceneExit>(data));
    }
    if (here == MAP_TOLVEK_B)
        addThing(make<SceneExit>(record<ThingData>(AnKind::EXIT, SceneExit::CastleGate, gate, {46, 62})));
    const Value& maze = table("battle")[MAP_MOFANG]["puzzle_entry"];
    for (int32_t i = 0; SceneExit::isMaze() && i < static_cast<int32_t>(maze.size()); ++i) {
        auto data = record<ThingData>(AnKind::EXIT, MAP_MOFANG + i, gate, {maze[i][0].i(), maze[i][1].i()});
        data->nickname = language(170017);
        addThing(make<SceneExit>(data));
    }
    visExit();
}

void ThingSprite::visExit() {
    things_.eachValue([&](Thing& thing) {
        if (thing.data().kind != AnKind::EXIT) return;
        bool isFree = isGateOpen_.value_or(true) || static_cast<SceneExit&>(thing).target() == MAP_THRONE;
        bool isShown = thing.key.id == SceneExit::CastleGate ? isGateOpen_ == true : isFree;
        thing.setVisible(isShown && MapUtil::showExit(thing.data().index));
    });
}

void ThingSprite::visTolveKexit(bool isOpen) {
    if (isGateOpen_ != isOpen) {
        isGateOpen_ = isOpen;
        visExit();
    }
}

void ThingSprite::addMapeff(int64_t id, const std::string& name, std::optional<MapPoint> place, bool lies) {
    Thing* mark = getThing({AnKind::T_EFFECT, id});
    if (!place) {
        if (mark) removeThing(*mark);
        return;
    }
    Cell pixel{static_cast<int>(place->x), static_cast<int>(place->y)};
    if (mark && MapPoint{mark->x(), mark->y()} == MapPoint(pixel.x, pixel.y)) return;
    auto data = record<ThingData>(AnKind::EFFECT, id, name, pixel);
    data->actiontype = lies;
    addThing(make<SceneEffect>(data));
}

void ThingSprite::genrateEffect() {
    int64_t id = 0;
    for (const Value& row : table("scene_effect")[MapUtil::here()].items())
        if (std::string name = row.s("cid"); name != safetyMark)
            addThing(make<SceneEffect>(record<ThingData>(AnKind::EFFECT, ++id, name, {row.i("px"), row.i("py")})));
    id = SceneEffect::firstMark;
    for (Cell cell : MapUtil::getAnquan()) {
        MapPoint middle = MapUtil::getRealPosition(cell);
        Cell pixel{static_cast<int>(middle.x), static_cast<int>(middle.y)};
        addThing(make<SceneEffect>(record<ThingData>(AnKind::EFFECT, id++, safetyMark, pixel)));
    }
}
