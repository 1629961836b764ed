/*
 * Answers questions about scenes, zones and shown names by reading rows of the game's tables anew
 * on each call. Most answers start from here(), the scene id kept in MapData, and those about
 * places also use the player's cell there. Nothing here changes that state, so an answer holds
 * only until the scene, the floor or the player's cell changes.
 */
#include "base/lists.h"
#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Scenes.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/serverOfRole.h"
#include "script/session.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

namespace {

// Stands for a missing row. It has to outlive the calls, because isMapBoss returns a reference to
// it.
const Value none;
constexpr int32_t lastBoss = 12;  // the kinds of monsters from 1 up to this one are bosses

bool isWithin(Cell a, Cell b, int rangeX, int rangeY) {
    return std::abs(a.x - b.x) <= rangeX && std::abs(a.y - b.y) <= rangeY;
}

// A zone is a rectangle in a table: the cell in its middle and its range to each side.
Cell cellOf(const Value& zone) { return {zone.i("posX"), zone.i("posY")}; }
bool covers(const Value& zone, Cell cell) { return isWithin(cellOf(zone), cell, zone.i("rangeX"), zone.i("rangeY")); }

bool lists(const Value& ids, int32_t id) {
    return any(ids.items(), [&](const Value& item) { return item.i() == id; });
}

}  // namespace

int32_t MapUtil::here() { return session<MapData>().currSceneId; }

const Value& MapUtil::getScene(int32_t scene) { return table("scene")[scene]; }

// The map of the tower's floor goes first, then the map that the scene shares, then the scene's
// own id. Outside the two towers `floor` stays the null row, so its "loopTo" counts as 0 and the
// next step decides.
int32_t MapUtil::getEnterid() {
    const Value* floor = &none;
    if (here() == MAP_TONGTIAN) floor = &table("tongguan")[session<MapData>().dangguan];
    if (here() == Map_WKTTT) floor = &getCurrObj();
    if (int32_t mapOfFloor = floor->i("loopTo")) return mapOfFloor;
    int32_t sharedMap = getScene().i("loopTo");
    // A shared map counts only if the table "scene" has a row for it.
    return sharedMap && !getScene(sharedMap).isNull() ? sharedMap : here();
}

const Value& MapUtil::getCurrObj() { return table("wk_tongguan")[session<GameStatic>().currTTT + 1]; }

bool MapUtil::isActivityMap(int32_t scene) {
    constexpr int32_t lastKind = 7;
    return isShowJinYing(scene) >= 1 && isShowJinYing(scene) <= lastKind;
}

bool MapUtil::tsMapIsboo(int32_t scene) {
    constexpr int32_t withOwnTasks = 6;
    return scene == MAP_PELMAR || isLongcheng(scene) || isShowJinYing(scene) == withOwnTasks;
}

bool MapUtil::isCanAddzuoji() {
    constexpr int32_t scenesWithoutMounts = 26;
    return !lists(table("fight_sundry")[scenesWithoutMounts], here());
}

bool MapUtil::isBossScene() { return !table("scene_elite")[here()].isNull(); }

bool MapUtil::isKFmap(int32_t scene) {
    constexpr int32_t sharedScenes = 1001399;  // a text that lists their ids
    return has(split(language(sharedScenes), ','), std::to_string(scene));
}

// A dungeon's stages differ in the last two digits, so stage 20103 is looked up as 20100.
bool MapUtil::isTuanDuiFu(int32_t scene) {
    constexpr int32_t teamDungeon = 14;
    int32_t firstStage = isDuplicate(scene) ? scene / 100 * 100 : scene;  // the dungeon's entrance names only this one
    auto leadsHere = [&](const Value::Field& row) {
        return row.value.i("type") == teamDungeon && row.value.i("enter_fb") == firstStage;
    };
    // The scene's own row is read with the full id, while the search through all rows compares the
    // rounded one.
    return table("kf_battle")[scene].i("type") == teamDungeon || any(table("kf_battle").fields(), leadsHere);
}

// The first monster with a kind from 1 to 12 wins. The keys of the scene's "monster" field are the
// ids in the table "robot".
const Value& MapUtil::isMapBoss(int32_t scene) {
    for (const Value::Field& monster : getScene(scene)["monster"].fields()) {
        const Value& row = table("robot")[monster.name()];
        int32_t kind = row.i("boss");
        if (kind > 0 && kind <= lastBoss) return row;
    }
    return none;
}

bool MapUtil::isPelmarboss(int32_t monster) { return monster == table("pmvl_scene")[MAP_PELMAR].i("boss_id"); }

bool MapUtil::isAddShibei(int32_t monster, int32_t scene) {
    const Value& elites = table("scene_elite")[scene];
    bool hasSteles = !elites.s("shibei").empty();
    return hasSteles && lists(elites["id"], monster) && !getScene(scene)["monster"][monster].isNull();
}

// Both numbers count from 1, the lists in the table from 0.
std::string MapUtil::getLongChengShi(int32_t side, int32_t gender) {
    return table("battle")[Map_LCZC]["waiguan"][side - 1][gender - 1].s();
}

std::string MapUtil::masked(const std::string& name) { return here() == MAP_BRAWL ? "蒙面人" : name; }

std::string MapUtil::getKfName(int64_t role, const std::string& name) {
    std::string shown = masked(name);
    // A dot means that the name already has its number: "s12.Ana" stays as it is, while "Ana" from
    // server 12 becomes "s12.Ana".
    bool hasServer = shown.find('.') != shown.npos;
    if (!isKFmap() || hasServer) return shown;
    return "s" + std::to_string(serverOfRole(role)) + "." + shown;
}

bool MapUtil::issafety(Cell cell) {
    return any(getScene()["safety"].items(), [&](const Value& zone) { return covers(zone, cell); });
}

std::vector<Cell> MapUtil::getAnquan() {
    std::vector<Cell> marks;
    for (const Value& zone : getScene()["safety"].items()) {
        // Such a zone is still safe for issafety; only its marks are left out.
        bool isUnmarked = zone.i("show");
        if (isUnmarked) continue;
        auto [x, y] = cellOf(zone);
        // Each zone gets two marks, above and below its middle: (20, 25) and (20, 35) for the
        // middle (20, 30) and a range of 5.
        int range = zone.i("rangeY") ? zone.i("rangeY") : zone.i("rangeX");
        marks.push_back({x, y - range});
        marks.push_back({x, y + range});
    }
    return marks;
}

std::string MapUtil::getMapmusic() {
    // Where zones overlap, the first one in the table decides.
    for (const Value& zone : getScene()["range_music"].items())
        if (covers(zone, session<MapData>().currPoint)) return zone.s("music");
    return "";
}

bool MapUtil::isInview(Cell cell, int rangeX, int rangeY) {
    return isWithin(cell, session<MapData>().currPoint, rangeX, rangeY);
}

// Each place in `funArr` shifts the slot by 100: with {3, 1, 2}, slot 10005 of class 2 becomes
// 10205. A class that isn't in the list leaves the slot unchanged.
int32_t MapUtil::getADDBodyFunSeq(int32_t seq, int32_t faction, const std::vector<int32_t>& funArr) {
    auto place = std::ranges::find(funArr, faction) - funArr.begin();
    return place < std::ssize(funArr) ? seq + 100 * static_cast<int32_t>(place) : seq;
}
