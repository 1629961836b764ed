#include "base/lists.h"
#include "base/Log.h"
#include "base/number.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/MoreUtil.h"
#include "world/entities/Animal.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/map/MapUtil.h"

namespace {

constexpr const char* gate = "vz_csm";
constexpr const char* safetyMark = "anquanqu";
constexpr int64_t firstMark = 500;
constexpr int32_t hidden = 1;  // as exits say whether they are shown; other numbers are tasks

template <class Data> std::shared_ptr<Data> record(AnKind::Kind kind, int64_t id, const std::string& cid, Cell place) {
    auto data = std::make_shared<Data>();
    data->kind = kind, data->id = id, data->cid = cid;
    data->px = static_cast<int16_t>(place.x), data->py = static_cast<int16_t>(place.y);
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
    addNpcs();
    addExits();
    genrateEffect();
}

void ThingSprite::addNpcs() {
    for (const Value::Field& entry : MapUtil::getScene()["npc"].fields()) {
        std::string cid = entry.value.s("srcId");
        const Value& row = table("robot")[cid];
        if (row.isNull() || !standsToday(row)) continue;
        auto data = record<NpcData>(AnKind::NPC, static_cast<int64_t>(toNumber(cid)), cid, placeOf(entry.value));
        if (getThing({AnKind::T_THING, data->id})) Log::warn("ThingSprite: the scene has an NPC twice", cid);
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
    visExit(0);
}

void ThingSprite::visExit(int32_t task) {
    things_.eachValue([&](Thing& thing) {
        int32_t shown = thing.data().index;
        if (thing.data().kind == AnKind::EXIT) thing.setVisible(!shown || (shown != hidden && shown == task));
    });
}

void ThingSprite::genrateEffect() {
    if (!isShowScene || std::exchange(effectCreate_, true)) return;
    int64_t id = 0;
    for (const Value& row : table("scene_effect")[MapUtil::here()].items())
        if (std::string name = row.s("cid"); name != safetyMark)
            addThing(make<SceneEffect>(record<ThingData>(AnKind::EFFECT, ++id, name, {row.i("px"), row.i("py")})));
    id = firstMark;
    for (Cell cell : MapUtil::getAnquan()) {
        MapPoint middle = MapUtil::getRealPosition(cell);
        Cell pixel{static_cast<int>(middle.x), static_cast<int>(middle.y)};
        addThing(make<SceneEffect>(record<ThingData>(AnKind::EFFECT, id++, safetyMark, pixel)));
    }
}
