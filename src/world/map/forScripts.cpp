// The functions about scenes, the map and the camera that scripts can call.
#include "base/lists.h"
#include "gamedata/Battlefield.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemRecord.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/RouteTarget.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/StageObj.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/Thing.h"
#include "world/map/Grid.h"
#include "world/map/MapData.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"

namespace {

// Lists of scenes that only scripts need.
constexpr int32_t fields[] = {12000, 12100, 12200, 10500, 10700, 11400, 11900};
constexpr int32_t scenesWithLines[] = {10900, 10100, 10300};  // the player can change to another copy of these scenes
constexpr int32_t taskDungeons[] = {16001, 17003, 19002, 20701, 21201, 21801};
constexpr int32_t soloDungeons[] = {20600, 20200, 20300, 20400, 20500, 20700, 21800};
const SceneRule withElites{{19700, 19706}, {10900, 10902}, {19800, 19806}, {13000, 13002},
                           {12300, 12305}, {12800, 12802}, {17100, 17104}};

// Scripts pass 0 for the current scene.
int32_t orHere(int32_t scene) { return scene ? scene : MapUtil::here(); }
// Whether the scene doesn't belong to the open world.
bool isClosed(int32_t scene) {
    constexpr int32_t dungeon = 2, battle = 3;
    int32_t type = MapUtil::getScenceType(scene);
    return MapUtil::isXianYou(scene) || type == dungeon || type == battle;
}
// Whether the scene is darkened and lights are drawn: in boss areas always, elsewhere only in the dark zones of the
// map.
bool isShowLight() {
    const Value& scene = MapUtil::getScene();
    if (scene.isNull()) return false;
    auto isInZone = [](const Value& zone) {
        Cell middle{zone.i("posX"), zone.i("posY")};
        return MapUtil::isInview(middle, zone.i("rangeX"), zone.i("rangeY"));
    };
    return scene.i("day_type") || any(scene["shadow"].items(), isInZone);
}
// The exit of a dungeon's scene that leads to the open world, whose scenes begin with a 1, or to the next floor.
std::optional<Cell> getDUPExitPoint(int32_t scene) {
    for (const Value& exit : MapUtil::getScene(scene)["exits"].items()) {
        bool leadsOut = exit.s("id").starts_with("1"), leadsOn = exit.i("id") == scene + 1;
        if (leadsOut || leadsOn) return Cell{exit.i("posX"), exit.i("posY")};
    }
    return {};
}

// In tables a required level above 1000 means rebirths, and one above 10000 reincarnations.
constexpr int32_t levelsOfRebirth = 1000, levelsOfReincarnation = 10000;

bool heroReacLvl(int32_t level) {
    if (level > levelsOfRebirth) return myself().trangeLvl >= level % levelsOfRebirth;
    return myself().lvl >= level;
}
// Returns 0 if the player's level is within these limits, otherwise the number of the error that tells him which level
// is wrong. The limits can also be levels of rebirth or of reincarnation, and then that level of the player counts.
int32_t gotoBoo(int32_t from, int32_t to) {
    constexpr int32_t wrongLevel = -1305, wrongRebirths = -1307, wrongReincarnations = -1308;
    const PlayerData& me = myself();
    int32_t level = me.lvl, error = wrongLevel;
    if (from > levelsOfReincarnation) {
        level = me.lunlvl + levelsOfReincarnation;
        error = wrongReincarnations;
    } else if (from > levelsOfRebirth) {
        level = me.trangeLvl + levelsOfRebirth;
        error = wrongRebirths;
    }
    return from <= level && level <= to ? 0 : error;
}
void MoveToAuto(int32_t scene, int32_t thing) {
    auto route = RouteTarget{.scene = scene, .thing = thing}.route();
    if (!route) throw ScriptError("AutoMoveerr" + std::to_string(scene) + "  " + std::to_string(thing));
    SendEvent(Events::player_automove, *route);
}
// The ids of all kinds of monsters that the table lists for the scene.
std::vector<int32_t> getMonstersId() {
    std::vector<int32_t> ids;
    for (const Value::Field& monster : MapUtil::getScene()["monster"].fields())
        if (!table("robot")[monster.key.i()].isNull()) ids.push_back(monster.key.i());
    return ids;
}
std::vector<std::string> getMonstersName() {
    std::vector<int32_t> ids = getMonstersId();
    std::ranges::sort(ids);
    std::vector<std::string> names;
    for (int32_t id : ids) names.push_back(table("robot")[id].s("name"));
    return names;
}
// Writes the place into the point that the script has passed. That is how scripts get a result that consists of two
// numbers.
template <class P> void put(const ScriptValue& point, P place) {
    if (!point.object()) shapes::wrong(point, "a point");
    point.object()->set("x", place.x);
    point.object()->set("y", place.y);
}
// The upper left corners of the cells, in pixels of the map.
std::vector<MapPoint> corners(const std::vector<Cell>& cells) {
    std::vector<MapPoint> points;
    for (Cell cell : cells) points.push_back({1. * cell.x * Grid::cellWidth, 1. * cell.y * Grid::cellHeight});
    return points;
}

// Offers functions of MapUtil that take a scene. Scripts call them by the same names.
template <auto... rules> struct OfferRules {
    OfferRules() {
        (OfferAs("MapUtil." + std::string(nameOf<rules>()), [](int32_t scene) { return (*rules)(orHere(scene)); }),
         ...);
    }
};
const OfferRules<&MapUtil::isBaseScene, &MapUtil::isDuplicate, &MapUtil::isXianYou, &MapUtil::isZhanChangIn,
                 &MapUtil::isLongcheng, &MapUtil::isLongchengZC, &MapUtil::isMofang, &MapUtil::isFengMoMap,
                 &MapUtil::isTeShuMap, &MapUtil::isShowkfBoss, &MapUtil::isAi1V1, &MapUtil::iswakuang,
                 &MapUtil::isDaojishi, &MapUtil::notClickMap, &MapUtil::isNotRemoveSc, &MapUtil::isKFmap,
                 &MapUtil::isGuaji, &MapUtil::tsMapIsboo, &MapUtil::isShowJinYing, &MapUtil::getScenceType>
    kinds;
const Offer<&MapUtil::getParentScene, &MapUtil::isExitShow, &MapUtil::isCanAddzuoji, &MapUtil::canEnterScence,
            &MapUtil::findMapPath, &MapUtil::getExitPoint, &MapUtil::getPathDistance, &MapUtil::issafety,
            &MapUtil::canReach, &MapUtil::isInview, &MapUtil::getRotation, &MapUtil::getDirByPixel,
            &MapUtil::getArrowRotation, &MapUtil::getFdir, &MapUtil::getTdir, &MapUtil::getAnquan,
            &MapUtil::getMapmusic, &MapUtil::getEnterid, &MapUtil::getCurrObj, &MapUtil::getKfName, &MapUtil::isMapBoss,
            &MapUtil::isPelmarboss, &MapUtil::isAddShibei, &MapUtil::getLongChengShi, &MapUtil::ISaddCLOSE,
            &MapUtil::showExit, &MapUtil::getBodyFunSeq>
    asked;

const OfferAs rules[] = {
    {"MapUtil.reachLvl", reachLvl, false},
    {"MapUtil.reachHangHuiLvl", reachHangHuiLvl, false},
    {"MapUtil.zhuanHuan", zhuanHuan},
    {"MapUtil.getDirectionBy", &MapUtil::getDirection},
    {"MapUtil.getDirection",
     [](int32_t x1, int32_t y1, int32_t x2, int32_t y2) {
         return MapUtil::getDirection({x1, y1}, {x2, y2});
     }},
    {"MapUtil.getRealPosition",
     [](int32_t x, int32_t y, ScriptValue point) {
         put(point, MapUtil::getRealPosition({x, y}));
     }},
    {"MapUtil.getPosition",
     [](double x, double y, ScriptValue cell) {
         put(cell, MapUtil::getPosition({x, y}));
     }},
    {"MapUtil.getNearest",
     [](Cell to, ScriptValue cell) { put(cell, MapUtil::getNearest(to, fromScript<Cell>(cell))); }},
    {"MapUtil.getNpcs", [](int32_t scene) -> Value { return MapUtil::getScene(scene)["npc"]; }},
    {"MapUtil.getExits", [](int32_t scene) -> Value { return MapUtil::getScene(scene)["exits"]; }},
    {"MapUtil.getEffects", [](int32_t scene) -> Value { return table("scene_effect")[scene]; }},
    {"MapUtil.isKf", [](int32_t scene) { return MapUtil::getScene(scene).b("kuafu"); }},
    {"MapUtil.isInBaseScene", [] { return MapUtil::isBaseScene(); }},
    {"MapUtil.OneDieboo", [](int32_t scene) { return MapUtil::isTeShuMap(scene); }},
    {"MapUtil.isDuoBao", [] { return MapUtil::here() == MAP_DUOBAO; }},
    {"MapUtil.isJIANGSHI", [] { return MapUtil::here() == MAP_JIANGSHI; }},
    {"MapUtil.isDupPata", [] { return MapUtil::here() / 100 == MAP_SHENWEI / 100; }},
    {"MapUtil.isDupPata1", [](int32_t scene) { return orHere(scene) / 100 == MAP_SHENWEI / 100; }},
    {"MapUtil.isMofangNo", [](int32_t scene) { return scene != MAP_MOFANGBOSS && scene != MAP_MOFANGSHI; }},
    {"MapUtil.isMOfangJihao", [](int32_t scene) { return scene != MAP_MOFANGBOSS; }},
    {"MapUtil.canTeam", [] { return true; }},
    {"MapUtil.isBaseScene1", [](int32_t scene) { return !has(fields, scene); }},
    {"MapUtil.isBaseScene2", [](int32_t scene) { return has(fields, scene); }},
    {"MapUtil.isFamilyNave", [](int32_t scene) { return scene / 1000 == 43; }},  // the camps of guilds
    {"MapUtil.isHookScene", [](int32_t scene) { return MapUtil::getScene(scene).b("relive_local"); }},
    {"MapUtil.isNoPKditu",
     [](int32_t scene) { return !MapUtil::isBaseScene(scene) || MapUtil::getScene(scene).i("evil") == 1; }},
    {"MapUtil.isJinYingMoster", [](int32_t scene) { return withElites(scene); }},
    {"MapUtil.isChangeLineMap", [](int32_t scene) { return has(scenesWithLines, scene); }},
    {"MapUtil.isDupGold", [](int32_t scene) { return orHere(scene) == 11400; }},
    {"MapUtil.isSpecial", [] { return MapUtil::here() == 10267; }},
    {"MapUtil.isCompetition", [] { return MapUtil::here() == 60100 || MapUtil::here() == 60200; }},
    {"MapUtil.isRenwuDupScene", [](int32_t scene) { return has(taskDungeons, scene); }},
    {"MapUtil.isSingleDuplicate",
     [](int32_t scene) { return has(soloDungeons, scene) || GameStatic::isPersonalBoss(scene); }},
    {"MapUtil.isGuanBi", isClosed},
    {"MapUtil.isIndoor", [](int32_t scene, int32_t other) { return scene / 100 == other / 100 && scene > other; }},
    {"MapUtil.reacTequan", [](int32_t level) { return myself().tequanLvl >= level; }},
    {"MapUtil.getScenceIDWithNPCId", [](int64_t npc) { return static_cast<int32_t>(npc / 100 % 100000); }},
    {"MapUtil.same_side", [](double x, double y) { return (x > 0 && y > 0) || (x < 0 && y < 0); }},
    {"MapUtil.MapNodeToPoint", corners},
};
// Whether the player is in this battle and its preparation is over.
template <int32_t scene> bool isFought() {
    const auto& battle = session<Battlefield>();
    bool isPrepared = battle.isTold() && battle.phase.type == 0;
    return MapUtil::here() == scene && isPrepared;
}
MapData& ground() { return session<MapData>(); }
const OfferAs grounds[] = {
    {"MapUtil.isMult", Told{isFought<MAP_DUOBAO>}},
    {"MapUtil.isWu", Told{isFought<MAP_ZHENGFENG>}},
    {"MapUtil.isZhen", Told{isFought<MAP_BENZHEN>}},
    // In the zombies' siege the player has a separate bag and separate equipment, whose slots have other numbers.
    {"MapUtil.getBagSeq", usualSlot},
    {"MapUtil.getBodySeq", usualSlot},
    {"MapUtil.getAddSeq", [](int32_t seq) { return OwnSlot(seq).told; }},
    {"MapUtil.getCanAttackDir",
     [](int direction) {
         auto directions = MapUtil::getCanAttackDir(direction);
         return std::vector<int>(directions.begin(), directions.end());
     }},
    {"MapUtil.getADDBodyFunSeq",
     [](int32_t seq) { return MapUtil::getADDBodyFunSeq(seq, myself().faction, session<UserData>().funArr); }},
    {"MapUtil.GetMapOffPoint",
     [](double width, double height, double x, double y, double viewWidth, double viewHeight) {
         return MapUtil::GetMapOffPoint({width, height}, {x, y}, {viewWidth, viewHeight});
     }},
    {"MapConfig.cellLen", Told{[] { return std::hypot(Grid::cellWidth, Grid::cellHeight); }}},
    {"MapConfig.xLen", Told{[] { return ground().grid().xLen; }}},
    {"MapConfig.yLen", Told{[] { return ground().grid().yLen; }}},
    {"MapConst.width", Told{[] { return ground().grid().width; }}},
    {"MapConst.height", Told{[] { return ground().grid().height; }}},
    {"MapConst.V_WIDTH", &StageObj::mobileWidth},
    {"MapConst.V_HEIGHT", &StageObj::mobileHeight},
    {"MapData.getFlag", [](Cell cell) { return ground().grid().flag(cell); }},
    {"MapData.contains", [](Cell cell) { return ground().grid().contains(cell); }},
    {"MapData.isWalkBy", [](MapPoint place) { return ground().isWalk(MapUtil::getPosition(place)); }},
    {"MapData.findPath", [](Cell to, Cell from, int maxStep) { return ground().findPath(from, to, maxStep); }, 0},
    {"MapData.petFindPath", [](Cell to, Cell from) { return ground().petFindPath(from, to); }},
    {"MapSprite.mousePoint", &MapSprite::mousePoint},
    {"MapSprite.getClickPoint", [] { return session<MapSprite>().getClickPoint(UIMouseMgr::place(UIMouseMgr::last)); }},
    // The cell at a place of the screen, or without a place the cell that was tapped last.
    {"MapSprite.getMousePoint",
     [](std::optional<MapPoint> place) {
         MapPoint view = session<MapSprite>().mapMove.view();
         if (!place) return session<MapSprite>().mousePoint;
         return std::optional(MapUtil::getPosition({place->x - view.x, place->y - view.y}));
     }},
    {"MapSprite.mapMove", Told{[] { return Script::getDef("MapMove"); }}},
    {"MapSprite.maplayer2", Told{[] { return Script::getDef("MapLayer"); }}},
    {"MapMove.adjust",
     [](double x, double y, bool rides) {
         session<MapSprite>().mapMove.adjust({x, y}, rides);
     },
     false},
    {"MapMove.MapDou", [] { session<MapSprite>().mapMove.MapDou(); }},
    {"MapLayer.setThing",
     [](const Thing* thing, bool rides, bool moves) {
         if (thing && moves) session<MapSprite>().mapMove.adjust({thing->x(), thing->y()}, rides);
     },
     false, true},
    {"MapLayer.restId", [](int32_t map) { session<MapSprite>().maplayer2.restId(map); }},
};
const Offer<&Grid::cellWidth, &Grid::cellHeight, Grid::FLAG_WALK, Grid::FLAG_CLOSE, Grid::FLAG_ALPHA> cells(
    "MapConfig");
const Offer<&MapData::isWalkData, &MapData::isWalkpoint, &MapData::isWalk, &MapData::isAlpha, &MapData::getWalkRandom,
            &MapData::currSceneId, &MapData::currPoint>
    places;
const OfferRecord<Cell> pathCell("Node");
const Offer<isShowLight, getDUPExitPoint, heroReacLvl, gotoBoo, MoveToAuto> others("MapUtil");
const Offer<getMonstersId, getMonstersName> monsters("ThingUtil");

}  // namespace
