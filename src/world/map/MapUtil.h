#pragma once
#include "base/Tell.h"
#include "base/value.h"
#include "gamedata/Cell.h"
#include "world/map/SceneRule.h"

#include <algorithm>
#include <array>
#include <optional>

// Answers questions about scenes, and calculates directions and distances on the map. Functions that are called without
// a scene mean the one that the player is in.
struct MapUtil {
    // Each of these rules tells whether a scene belongs to a certain list, for example to the dungeons. SceneRule.cpp
    // has the lists and says what they mean.
    static const SceneRule isBaseScene, isDuplicate, isTower, isXianYou, isKuaFu, isZhanChangIn;
    static const SceneRule isLongcheng, isLongchengZC, isMofang, isFengMoMap;
    static const SceneRule isTeShuMap, isShowkfBoss, isAi1V1, iswakuang, isGuoZhan, isDaojishi, notClickMap,
        isNotRemoveSc;

    static int32_t here();
    static const Value& getScene(int32_t scene = here());  // the scene's row in the table "scene"
    static int32_t getScenceType(int32_t scene = here()) { return scene / 10000; }  // 2 for dungeons, 3 for battles
    // Groups of up to a hundred scenes of the open world share a server. The first scene of the group stands for it.
    static int32_t getParentScene(int32_t scene) { return isBaseScene(scene) ? scene / 100 * 100 : scene; }
    // The id of the map whose ground is shown. Several scenes may share a map, and each floor of a tower has another
    // one.
    static int32_t getEnterid();
    static const Value& getCurrObj();  // the row of the next floor of the miners' tower
    // The kind of boss area, such as the temple of elites, which decides what the guide beside the tasks shows. 0 if
    // the scene is no boss area.
    static int32_t isShowJinYing(int32_t scene = here()) { return std::max(0, getScene(scene).i("day_type")); }
    // Whether the scene is a boss area that has such a guide.
    static bool isActivityMap(int32_t scene = here());
    // Whether the scene has tasks of its own, which are shown in place of the usual ones.
    static bool tsMapIsboo(int32_t scene = here());
    // Whether the automatic fight starts in this scene without a tap.
    static bool isGuaji(int32_t scene = here()) { return getScene(scene).b("onhook"); }
    static bool isExitShow() { return getScene().b("kuafu"); }  // whether players of several servers meet in this scene
    static bool isCanAddzuoji();                                // whether the player may ride a mount here
    static bool isBossScene();                        // whether the scene has elite bosses; only scripts use it
    static bool isKFmap(int32_t scene = here());      // whether players fight against those of other servers there
    static bool isTuanDuiFu(int32_t scene = here());  // whether it is a dungeon for teams of several servers
    // Whether other players block the way in this scene, or with `false` monsters and pets.
    static bool ISaddCLOSE(bool users) { return !getScene().b(users ? "is_player" : "is_monster"); }

    static const Value& isMapBoss(int32_t scene);             // the row of the scene's boss; null if it has none
    static bool isPelmarboss(int32_t monster);                // whether this monster is the boss of Pelmar (佩尔玛)
    static bool isAddShibei(int32_t monster, int32_t scene);  // whether a stele shows when this boss comes back
    // The clothes of a side in the battle for the guild city.
    static std::string getLongChengShi(int32_t side, int32_t gender);
    // The name that others read. In the brawl, in which all wear masks, it is the same for all players.
    static std::string masked(const std::string& name);
    // The name of a player with the number of his server in front, if players of several servers meet here.
    static std::string getKfName(int64_t role, const std::string& name);

    // The scenes that the player walks through from one scene to another, without the first one. Empty if no way leads
    // there.
    static std::optional<std::vector<int32_t>> findMapPath(int32_t from, int32_t to);
    // The cell of the exit that leads from one scene into another.
    static std::optional<Cell> getExitPoint(int32_t to, int32_t scene = here());
    // Whether an exit is open. `show` is its column in the table: 0 if it is always open, 1 if it never is, or the id
    // of the main task during which it is open.
    static bool showExit(int32_t show);
    // Whether the boss of the player's main task is fought in this scene.
    static bool iS_Teshu();
    // Whether the player's level is high enough for the scene.
    static bool canEnterScence(int32_t scene, Tell tell);

    static bool issafety(Cell cell);       // whether the cell is in a safe zone, where nobody can be attacked
    static std::vector<Cell> getAnquan();  // the cells on which the edges of the safe zones are marked
    static std::string getMapmusic();      // the music at the player's place; empty for none
    static bool isInview(Cell cell, int rangeX, int rangeY);  // whether the player is that near to the cell

    // A player can have several classes, each with its own slots for equipment. `seq` is a slot. getADDBodyFunSeq turns
    // a slot of the first class into the same one of the class `faction`, and getBodyFunSeq does the reverse. `funArr`
    // lists the classes that the player has.
    static int32_t getADDBodyFunSeq(int32_t seq, int32_t faction, const std::vector<int32_t>& funArr);
    static int32_t getBodyFunSeq(int32_t seq) { return seq > 10200 ? seq - 200 : seq > 10100 ? seq - 100 : seq; }

    // The step to the neighbour in each direction. Directions are numbered clockwise from 1, which is up. 0 is none.
    static constexpr Cell STEPS[] = {{0, 0}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
    static double walkStepDistance(int direction);  // the length of such a step in pixels
    static int getDirection(Cell from, Cell to);
    static int getRotation(MapPoint from, MapPoint to);  // the angle from up, clockwise in degrees, from -179 to 180
    static int getDirByPixel(MapPoint from, MapPoint to);
    static int getArrowRotation(MapPoint from, MapPoint to);  // the angle of a projectile's picture, in degrees
    // The opposite direction, and the direction 90 degrees to the right.
    static int getFdir(int direction) { return direction > 4 ? direction - 4 : direction + 4; }
    static int getTdir(int direction) { return direction > 6 ? direction - 6 : direction + 2; }
    static std::array<int, 4> getCanAttackDir(int direction);  // the directions that a swing in this direction covers

    static MapPoint getRealPosition(Cell cell);  // the middle of the cell in pixels of the map
    static Cell getPosition(MapPoint point);     // the cell that contains this point of the map
    static int getPathDistance(Cell a, Cell b);  // the number of steps between two cells, without obstacles
    static bool canReach(Cell a, Cell b, int distance) { return getPathDistance(a, b) <= distance; }
    // The first free cell on the straight line from `from` to `to`. If there is none, it is `to`.
    static Cell getNearest(Cell to, Cell from);
    // The cells for the followers of a leader who looks into this direction: the first one is `behind` cells behind
    // him, the others are `aside` cells to the left and to the right of that one.
    static std::vector<Cell> getpetendpoint(int direction, Cell leader, int behind, int followers, int aside = 2);
    // The position of a map on the screen, so that the point is in the middle, or as near to it as the edges of the map
    // allow. `size` is that of the map and `view` that of the screen.
    static MapPoint GetMapOffPoint(MapPoint size, MapPoint point, MapPoint view);
};
