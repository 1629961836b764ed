#pragma once
#include "base/Tell.h"
#include "base/value.h"
#include "gamedata/Cell.h"
#include "world/map/SceneRule.h"

#include <algorithm>
#include <array>
#include <optional>

// What everyone asks about scenes, and how places on the map lie to each other. Where no scene is named, the one is
// meant that the player is in.
struct MapUtil {
    static const SceneRule isBaseScene, isDuplicate, isTower, isXianYou, isKuaFu, isZhanChangIn;
    static const SceneRule isLongcheng, isLongchengZC, isMofang, isFengMoMap;
    static const SceneRule isTeShuMap, isShowkfBoss, isAi1V1, iswakuang, isGuoZhan, isDaojishi, notClickMap,
        isNotRemoveSc;

    static int32_t here();
    static const Value& getScene(int32_t scene = here());  // its row
    static int32_t getScenceType(int32_t scene = here()) { return scene / 10000; }
    // Fields come in groups of a hundred that share a server.
    static int32_t getParentScene(int32_t scene) { return isBaseScene(scene) ? scene / 100 * 100 : scene; }
    // The one whose ground is shown: scenes may share it, and a tower has another on each floor.
    static int32_t getEnterid();
    static const Value& getCurrObj();  // the next floor of the tower
    static int32_t isShowJinYing(int32_t scene = here()) { return std::max(0, getScene(scene).i("day_type")); }
    static bool isActivityMap(int32_t scene = here());
    // Tasks of their own are done there.
    static bool tsMapIsboo(int32_t scene = here());
    static bool isGuaji(int32_t scene = here()) { return getScene(scene).b("onhook"); }
    static bool isExitShow() { return getScene().b("kuafu"); }
    static bool isCanAddzuoji();
    static bool isBossScene();  // for scripts
    static bool isKFmap(int32_t scene = here());
    static bool isTuanDuiFu(int32_t scene = here());  // teams fight there
    // Whether other players stand in the way, or else all other living things.
    static bool ISaddCLOSE(bool users) { return !getScene().b(users ? "is_player" : "is_monster"); }

    static const Value& isMapBoss(int32_t scene);  // the row of its boss, or null
    static bool isPelmarboss(int32_t monster);
    static bool isAddShibei(int32_t monster, int32_t scene);
    static std::string getLongChengShi(int32_t side, int32_t gender);
    // Whoever fights on the island wears a mask there, and his pets don't give him away.
    static std::string masked(const std::string& name);
    // How a role is called here by others.
    static std::string getKfName(int64_t role, const std::string& name);

    // The scenes to be entered one after the other, up to that one; nothing when no way leads there.
    static std::optional<std::vector<int32_t>> findMapPath(int32_t from, int32_t to);
    // Where the way into the other scene lies.
    static std::optional<Cell> getExitPoint(int32_t to, int32_t scene = here());
    // Some ways are open only during a task of the main line.
    static bool showExit(int32_t show);
    // The boss of his main task is fought here.
    static bool iS_Teshu();
    // Whether the player's level is high enough.
    static bool canEnterScence(int32_t scene, Tell tell);

    static bool issafety(Cell cell);
    static std::vector<Cell> getAnquan();  // what marks the edges of the safe zones
    static std::string getMapmusic();
    static bool isInview(Cell cell, int rangeX, int rangeY);  // of the player

    // Each class of a role has its own clothes.
    static int32_t getADDBodyFunSeq(int32_t seq, int32_t faction, const std::vector<int32_t>& funArr);
    static int32_t getBodyFunSeq(int32_t seq) { return seq > 10200 ? seq - 200 : seq > 10100 ? seq - 100 : seq; }

    // Directions go with the clock from 1, which is up. 0 is none.
    static constexpr Cell STEPS[] = {{0, 0}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
    static double walkStepDistance(int direction);  // in pixels
    static int getDirection(Cell from, Cell to);
    static int getRotation(MapPoint from, MapPoint to);  // in degrees from up, -179 to 180
    static int getDirByPixel(MapPoint from, MapPoint to);
    static int getArrowRotation(MapPoint from, MapPoint to);
    static int getFdir(int direction) { return direction > 4 ? direction - 4 : direction + 4; }  // back
    static int getTdir(int direction) { return direction > 6 ? direction - 6 : direction + 2; }  // to the right
    static std::array<int, 4> getCanAttackDir(int direction);

    static MapPoint getRealPosition(Cell cell);  // its middle
    static Cell getPosition(MapPoint point);
    static int getPathDistance(Cell a, Cell b);
    static bool canReach(Cell a, Cell b, int distance) { return getPathDistance(a, b) <= distance; }
    // The first cell that is free on the way from one to the other, or else the other.
    static Cell getNearest(Cell to, Cell from);
    // Where so many followers walk to behind their leader.
    static std::vector<Cell> getpetendpoint(int direction, Cell leader, int behind, int followers, int aside = 2);
    // Where a map lies on the screen so that one sees the point, and nothing beyond the map's edges.
    static MapPoint GetMapOffPoint(MapPoint size, MapPoint point, MapPoint view);
};
