// What only scripts ask about scenes.
#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"
#include "world/map/Grid.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t fields[] = {12000, 12100, 12200, 10500, 10700, 11400, 11900};
constexpr int32_t lines[] = {10900, 10100, 10300};
constexpr int32_t ofTasks[] = {16001, 17003, 19002, 20701, 21201, 21801};
constexpr int32_t forOne[] = {20600, 20200, 20300, 20400, 20500, 20700, 21800};
const SceneRule withElites{{19700, 19706}, {10900, 10902}, {19800, 19806}, {13000, 13002},
                           {12300, 12305}, {12800, 12802}, {17100, 17104}};

int32_t orHere(int32_t scene) { return scene ? scene : MapUtil::here(); }
bool isClosed(int32_t scene) {
    return MapUtil::isXianYou(scene) || MapUtil::getScenceType(scene) == 2 || MapUtil::getScenceType(scene) == 3;
}
// By day it is light outside, and at special hours everywhere.
bool isShowLight() {
    const Value& scene = MapUtil::getScene();
    return !scene.isNull() && (scene.i("day_type") || any(scene["shadow"].items(), [](const Value& zone) {
                                   Cell middle{zone.i("posX"), zone.i("posY")};
                                   return MapUtil::isInview(middle, zone.i("rangeX"), zone.i("rangeY"));
                               }));
}
// Of a dungeon's scene: to the open world, or to the next floor.
std::optional<Cell> getDUPExitPoint(int32_t scene) {
    for (const Value& exit : MapUtil::getScene(scene)["exits"].items())
        if (exit.s("id").starts_with("1") || exit.i("id") == scene + 1) return Cell{exit.i("posX"), exit.i("posY")};
    return {};
}
bool heroReacLvl(int32_t level) {
    constexpr int32_t ofRebirth = 1000;
    return level > ofRebirth ? myself().trangeLvl >= level % ofRebirth : myself().lvl >= level;
}
std::vector<MapPoint> corners(const std::vector<Cell>& cells) {
    std::vector<MapPoint> all;
    for (Cell cell : cells) all.push_back({1. * cell.x * Grid::cellWidth, 1. * cell.y * Grid::cellHeight});
    return all;
}

// What the game asks as well, each under its own name.
template <const SceneRule*... rules> struct OfferRules {
    OfferRules() {
        (OfferAs("MapUtil." + std::string(nameOf<rules>()), [](int32_t scene) { return (*rules)(orHere(scene)); }),
         ...);
    }
};
const OfferRules<&MapUtil::isBaseScene, &MapUtil::isDuplicate, &MapUtil::isXianYou, &MapUtil::isZhanChangIn,
                 &MapUtil::isLongcheng, &MapUtil::isLongchengZC, &MapUtil::isMofang, &MapUtil::isFengMoMap,
                 &MapUtil::isTeShuMap, &MapUtil::isShowkfBoss, &MapUtil::isAi1V1, &MapUtil::iswakuang,
                 &MapUtil::isDaojishi, &MapUtil::notClickMap, &MapUtil::isNotRemoveSc>
    kinds;
const Offer<&MapUtil::getParentScene, &MapUtil::isExitShow, &MapUtil::isCanAddzuoji, &MapUtil::canEnterScence,
            &MapUtil::findMapPath, &MapUtil::getExitPoint, &MapUtil::getPathDistance, &MapUtil::getDirection,
            &MapUtil::getRealPosition, &MapUtil::getPosition, &MapUtil::issafety>
    asked;

const OfferAs rules[] = {
    {"MapUtil.reachLvl", reachLvl, false},
    {"MapUtil.isBaseScene1", [](int32_t scene) { return !has(fields, scene); }},
    {"MapUtil.isBaseScene2", [](int32_t scene) { return has(fields, scene); }},
    {"MapUtil.isFamilyNave", [](int32_t scene) { return scene / 1000 == 43; }},
    {"MapUtil.isHookScene", [](int32_t scene) { return MapUtil::getScene(scene).b("relive_local"); }},
    {"MapUtil.isNoPKditu",
     [](int32_t scene) { return !MapUtil::isBaseScene(scene) || MapUtil::getScene(scene).i("evil") == 1; }},
    {"MapUtil.isJinYingMoster", [](int32_t scene) { return withElites(scene); }},
    {"MapUtil.isChangeLineMap", [](int32_t scene) { return has(lines, scene); }},
    {"MapUtil.isDupGold", [](int32_t scene) { return orHere(scene) == 11400; }},
    {"MapUtil.isSpecial", [] { return MapUtil::here() == 10267; }},
    {"MapUtil.isCompetition", [] { return MapUtil::here() == 60100 || MapUtil::here() == 60200; }},
    {"MapUtil.isRenwuDupScene", [](int32_t scene) { return has(ofTasks, scene); }},
    {"MapUtil.isSingleDuplicate",
     [](int32_t scene) { return has(forOne, scene) || GameStatic::isPersonalBoss(scene); }},
    {"MapUtil.isGuanBi", isClosed},
    {"MapUtil.isIndoor", [](int32_t scene, int32_t other) { return scene / 100 == other / 100 && scene > other; }},
    {"MapUtil.reacTequan", [](int32_t level) { return myself().tequanLvl >= level; }},
    {"MapUtil.getScenceIDWithNPCId", [](int64_t npc) { return static_cast<int32_t>(npc / 100 % 100000); }},
    {"MapUtil.same_side", [](double x, double y) { return (x > 0 && y > 0) || (x < 0 && y < 0); }},
    {"MapUtil.MapNodeToPoint", corners},
};
const Offer<isShowLight, getDUPExitPoint, heroReacLvl> others("MapUtil");

}  // namespace
