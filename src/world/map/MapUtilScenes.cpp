#include "base/lists.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "gamedata/SequenceUtil.h"
#include "script/session.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

const Value none;
constexpr int32_t lastBoss = 12;  // classes of monsters behind it are no bosses

bool isWithin(Cell a, Cell b, int rangeX, int rangeY) {
    return std::abs(a.x - b.x) <= rangeX && std::abs(a.y - b.y) <= rangeY;
}

Cell cellOf(const Value& zone) { return {zone.i("posX"), zone.i("posY")}; }
bool covers(const Value& zone, Cell cell) { return isWithin(cellOf(zone), cell, zone.i("rangeX"), zone.i("rangeY")); }

bool lists(const Value& ids, int32_t id) {
    return any(ids.items(), [&](const Value& item) { return item.i() == id; });
}

}  // namespace

int32_t MapUtil::here() { return session<MapData>().currSceneId; }

const Value& MapUtil::getScene(int32_t scene) { return table("scene")[scene]; }

int32_t MapUtil::getEnterid() {
    const Value& floor = here() == MAP_TONGTIAN ? table("tongguan")[session<MapData>().dangguan]
                         : here() == Map_WKTTT  ? getCurrObj()
                                                : none;
    if (int32_t shown = floor.i("loopTo")) return shown;
    int32_t shown = getScene().i("loopTo");
    return shown && !getScene(shown).isNull() ? shown : here();
}

const Value& MapUtil::getCurrObj() { return table("wk_tongguan")[session<GameStatic>().currTTT + 1]; }

bool MapUtil::isActivityMap(int32_t scene) { return isShowJinYing(scene) >= 1 && isShowJinYing(scene) <= 7; }

bool MapUtil::tsMapIsboo(int32_t scene) {
    return scene == MAP_PELMAR || isLongcheng(scene) || isShowJinYing(scene) == 6;
}

bool MapUtil::isCanAddzuoji() { return !lists(table("fight_sundry")[26], here()); }

bool MapUtil::isBossScene() { return !table("scene_elite")[here()].isNull(); }

bool MapUtil::isKFmap(int32_t scene) { return has(split(language(1001399), ','), std::to_string(scene)); }

bool MapUtil::isTuanDuiFu(int32_t scene) {
    constexpr int32_t team = 14;
    int32_t family = isDuplicate(scene) ? scene / 100 * 100 : scene;
    return table("kf_battle")[scene].i("type") == team ||
           any(table("kf_battle").fields(), [&](const Value::Field& row) {
               return row.value.i("type") == team && row.value.i("enter_fb") == family;
           });
}

const Value& MapUtil::isMapBoss(int32_t scene) {
    for (const Value::Field& monster : getScene(scene)["monster"].fields()) {
        const Value& row = table("robot")[monster.name()];
        if (int32_t boss = row.i("boss"); boss > 0 && boss <= lastBoss) return row;
    }
    return none;
}

bool MapUtil::isPelmarboss(int32_t monster) { return monster == table("pmvl_scene")[MAP_PELMAR].i("boss_id"); }

bool MapUtil::isAddShibei(int32_t monster, int32_t scene) {
    const Value& elite = table("scene_elite")[scene];
    return !elite.s("shibei").empty() && lists(elite["id"], monster) && !getScene(scene)["monster"][monster].isNull();
}

std::string MapUtil::getLongChengShi(int32_t side, int32_t gender) {
    return table("battle")[Map_LCZC]["waiguan"][side - 1][gender - 1].s();
}

std::string MapUtil::masked(const std::string& name) { return here() == MAP_BRAWL ? "蒙面人" : name; }

// Where several worlds meet, the number of a role's own world goes before its name.
std::string MapUtil::getKfName(int64_t role, const std::string& name) {
    std::string shown = masked(name);
    if (!isKFmap() || shown.find('.') != shown.npos) return shown;
    return "s" + std::to_string(role / 100000) + "." + shown;
}

bool MapUtil::issafety(Cell cell) {
    return any(getScene()["safety"].items(), [&](const Value& zone) { return covers(zone, cell); });
}

std::vector<Cell> MapUtil::getAnquan() {
    std::vector<Cell> marks;
    for (const Value& zone : getScene()["safety"].items()) {
        if (zone.i("show")) continue;
        auto [x, y] = cellOf(zone);
        int range = zone.i("rangeY") ? zone.i("rangeY") : zone.i("rangeX");
        marks.push_back({x, y - range});
        marks.push_back({x, y + range});
    }
    return marks;
}

std::string MapUtil::getMapmusic() {
    for (const Value& zone : getScene()["range_music"].items())
        if (covers(zone, session<MapData>().currPoint)) return zone.s("music");
    return "";
}

bool MapUtil::isInview(Cell cell, int rangeX, int rangeY) {
    return isWithin(cell, session<MapData>().currPoint, rangeX, rangeY);
}

int32_t MapUtil::getADDBodyFunSeq(int32_t seq, int32_t faction, const std::vector<int32_t>& funArr) {
    auto place = std::ranges::find(funArr, faction) - funArr.begin();
    return place < std::ssize(funArr) ? seq + 100 * static_cast<int32_t>(place) : seq;
}
