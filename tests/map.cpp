#include "base/amf.h"
#include "base/compress.h"
#include "base/CRC32.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "script/session.h"
#include "world/map/floyd.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

#include <gtest/gtest.h>

#include <random>

namespace {

// Makes the grid of a scene from a drawing: "#" is a closed cell, "~" a cell behind a building, where figures are
// translucent, and "." an open one.
Grid gridOf(const std::vector<std::string>& rows) {
    Grid grid{static_cast<int>(rows[0].size()), static_cast<int>(rows.size())};
    grid.width = grid.xLen * Grid::cellWidth;
    grid.height = grid.yLen * Grid::cellHeight;
    for (int x = 0; x < grid.xLen; ++x)
        for (const std::string& row : rows)
            grid.flags += static_cast<char>(row[x] == '#'   ? Grid::FLAG_CLOSE
                                            : row[x] == '~' ? Grid::FLAG_ALPHA
                                                            : Grid::FLAG_WALK);
    return grid;
}

// The steps of a path as text, one digit from 1 to 8 for the direction of each step: "33" are two steps to the right.
// An empty path is "none".
std::string steps(const std::vector<Cell>& path) {
    std::string directions = path.empty() ? "none" : "";
    for (size_t i = 1; i < path.size(); ++i)
        directions += static_cast<char>('0' + MapUtil::getDirection(path[i - 1], path[i]));
    return directions;
}

// The file of a scene's grid may be compressed or not, and more bytes may follow. Cells outside of the grid are closed.
TEST(MapFile, ComesPlainOrDeflated) {
    Grid grid = gridOf({"..#", "~.."});
    std::string plain = *inflate(grid.write(), Deflate::Zlib);
    EXPECT_EQ(plain.substr(0, 20), std::string("\0\0\0\0\0\0\0\3\0\0\0\2\0\0\0\xB4\0\0\0\x50", 20));
    EXPECT_EQ(plain.substr(64), std::string("\0\2\0\0\1\0", 6)) << "the cells are stored column by column";
    for (const std::string& file : {plain, grid.write(), plain + "more"}) {
        auto read = Grid::read(file);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->flag({0, 1}), Grid::FLAG_ALPHA);
        EXPECT_FALSE(read->isOpen({2, 0}));
        for (Cell outside : {Cell{3, 0}, {0, 2}, {0, -1}, {-1, 1}}) EXPECT_FALSE(read->isOpen(outside));
    }
}

TEST(MapFile, IsRefusedWhenItIsNotWhole) {
    std::string plain = *inflate(gridOf({"..#", "..."}).write(), Deflate::Zlib);
    for (size_t size = 0; size < plain.size(); ++size) EXPECT_FALSE(Grid::read(plain.substr(0, size))) << size;
    for (size_t number : {4, 8, 12, 16}) {
        std::string negative = plain;
        negative[number] = '\xFF';
        EXPECT_FALSE(Grid::read(negative)) << number;
    }
}

// If the goal can't be reached, the path ends at the nearest reachable cell and findPath() returns false. The digits
// are the directions of the steps: 1 is up, 3 right, 5 down and 7 left.
TEST(Paths, LeadToTheGoalOrAsNearAsTheyCan) {
    AStar finder(gridOf({"....#....",  //
                         ".##.#.##.",  //
                         ".#..#.#..",  //
                         "..#...#.#",  //
                         "#....##.."}));
    const std::vector<Cell> gate{{4, 3}, {4, 4}, {0, 0}, {90, -1}};
    struct {
        const char* name;
        Cell from, to;
        int maxStep;
        std::span<const Cell> closed;
        bool isReached;
        const char* steps;
    } cases[] = {
        {"where it begins", {0, 0}, {0, 0}, 0, {}, true, ""},
        {"around a wall", {0, 0}, {5, 0}, 0, {}, true, "33454211"},
        {"between two corners", {2, 2}, {0, 3}, 0, {}, true, "67"},
        {"to a closed cell", {3, 0}, {6, 1}, 0, {}, false, "55421"},
        {"beyond the edge", {3, 0}, {3, 9}, 0, {}, false, "5555"},
        {"not for long", {0, 0}, {5, 0}, 9, {}, false, "333"},
        {"through a gate that is closed just now", {0, 0}, {5, 0}, 0, gate, false, "333"},
        {"and open again", {0, 0}, {5, 0}, 0, {}, true, "33454211"},
        {"from a closed cell", {4, 0}, {5, 0}, 0, {}, false, "none"},
        {"from nowhere", {-5, 0}, {5, 0}, 0, {}, false, "none"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(finder.findPath(c.from, c.to, c.maxStep, c.closed), c.isReached) << c.name;
        EXPECT_EQ(steps(finder.path), c.steps) << c.name;
    }
}

// The servers use the same search, so both must find the same paths. The test searches 1,000 random paths and compares
// the length and the checksum of all results with the known ones: a faster search must not change them.
TEST(Paths, AreTheSameAsEver) {
    std::mt19937 random(1);
    auto cellIn = [&](int size) { return Cell{int(random() % size), int(random() % size)}; };
    std::string allSteps;
    for (int size = 10; size < 60; ++size) {
        Grid grid{size, size, 1, 1, std::string(size * size, '\0')};
        auto closedPercent = unsigned(size - 10);
        for (char& flag : grid.flags) flag = random() % 100 < closedPercent;
        AStar finder(grid);
        for (int i = 0; i < 20; ++i) {
            Cell from = cellIn(size), to = cellIn(size);
            const Cell closed[] = {cellIn(size), cellIn(size)};
            int maxStep = i % 2 * 300;  // every second search has no limit
            finder.findPath(from, to, maxStep, closed);
            allSteps += steps(finder.path) + "\n";
        }
    }
    EXPECT_EQ(allSteps.size(), 13551u);
    EXPECT_EQ(CRC32(allSteps), 1310795788u);
}

// A wall divides a large scene, with a gate at the upper end, and the path leads from one side of the wall to the
// other.
TEST(Paths, AreFoundInTimeOnTheLargestScenes) {
    constexpr int size = 600;
    Grid grid{size, size, 1, 1, std::string(size * size, '\0')};
    for (int y = 1; y < size; ++y) grid.flags[grid.index({size / 2, y})] = Grid::FLAG_CLOSE;
    Cell from{size / 2 - 1, size - 1}, to{size / 2 + 1, size - 1};
    AStar finder(grid);
    EXPECT_TRUE(finder.findPath(from, to));
    EXPECT_EQ(finder.path.front(), from);
    EXPECT_EQ(finder.path.back(), to);
    for (size_t i = 1; i < finder.path.size(); ++i) {
        EXPECT_EQ(MapUtil::getPathDistance(finder.path[i - 1], finder.path[i]), 1);
        EXPECT_TRUE(grid.isOpen(finder.path[i]));
    }
    const Cell gate[] = {{size / 2, 0}};
    EXPECT_FALSE(finder.findPath(from, to, 0, gate));
    EXPECT_EQ(finder.path.size(), 1u) << "with a closed gate the start is the nearest cell";
}

// floyd() leaves only the corners of a path. cellsOnLine() lists the cells that a straight line touches.
TEST(Paths, AreStraightenedWhereNothingIsInTheWay) {
    using Cells = std::vector<Cell>;
    EXPECT_EQ(cellsOnLine({0, 0}, {4, 1}), Cells({{0, 0}, {1, 0}, {1, 1}, {2, 0}, {2, 1}, {3, 0}, {3, 1}, {4, 1}}));
    EXPECT_EQ(cellsOnLine({0, 0}, {-2, 2}), Cells({{0, 0}, {0, 1}, {-2, 1}, {-1, 1}, {-1, 2}, {-1, 0}, {-2, 2}}));
    Grid grid = gridOf({".......",  //
                        "...#...",  //
                        "......."});
    AStar finder(grid);
    EXPECT_TRUE(finder.findPath({0, 1}, {6, 1}));
    EXPECT_EQ(floyd(finder.path, grid), Cells({{0, 1}, {2, 1}, {3, 0}, {6, 1}}));
    EXPECT_EQ(floyd({}, grid), Cells({}));
}

// The directions 1 to 8 go clockwise, and begin with up. The angle 0 points up, too.
TEST(Geometry, DirectionsGoWithTheClock) {
    for (int direction = 1; direction <= 8; ++direction) {
        Cell step = MapUtil::STEPS[direction];
        EXPECT_EQ(MapUtil::getDirection({5, 5}, {5 + step.x * 3, 5 + step.y}), direction);
    }
    EXPECT_EQ(MapUtil::getDirection({5, 5}, {5, 5}), 2);
    EXPECT_DOUBLE_EQ(MapUtil::walkStepDistance(6), std::sqrt(60 * 60 + 40 * 40));
    struct {
        int degrees, direction;
    } cases[] = {{0, 1},   {22, 1},   {23, 2},   {67, 2},   {68, 3},   {112, 3}, {113, 4}, {157, 4}, {158, 5},
                 {180, 5}, {-158, 5}, {-157, 6}, {-113, 6}, {-112, 7}, {-68, 7}, {-67, 8}, {-23, 8}, {-22, 1}};
    for (const auto& c : cases) {
        // The angle lies in the middle of a degree, because getRotation() cuts off the fraction. Below -90 degrees it
        // is calculated from the angle plus 360.
        double angle = (c.degrees < -90 ? c.degrees + 360.5 : c.degrees < 0 ? c.degrees - 0.5 : c.degrees + 0.5);
        MapPoint to{1000 * std::sin(angle * M_PI / 180), -1000 * std::cos(angle * M_PI / 180)};
        EXPECT_EQ(MapUtil::getRotation({}, to), c.degrees);
        EXPECT_EQ(MapUtil::getDirByPixel({}, to), c.direction) << c.degrees;
    }

    // Special cases, the directions from which a figure can be attacked, and the cells of three followers.
    EXPECT_EQ(MapUtil::getRotation({}, {0, 9}), 180);
    EXPECT_EQ(MapUtil::getRotation({}, {-9, 0}), -90);
    EXPECT_EQ(MapUtil::getDirByPixel({}, {}), 3);
    EXPECT_EQ(MapUtil::getArrowRotation({}, {10, 0}), 90);
    EXPECT_EQ(MapUtil::getCanAttackDir(1), (std::array{8, 1, 2, 3}));
    EXPECT_EQ(MapUtil::getCanAttackDir(8), (std::array{7, 8, 1, 2}));
    EXPECT_EQ(MapUtil::getpetendpoint(5, {10, 10}, 2, 3), (std::vector<Cell>{{8, 8}, {6, 10}, {10, 6}, {10, 6}}));
}

TEST(Geometry, CellsAndPixels) {
    EXPECT_EQ(MapUtil::getRealPosition({0, 0}), (MapPoint{30, 20}));
    EXPECT_EQ(MapUtil::getPosition({59.9, 39}), (Cell{0, 0}));
    EXPECT_EQ(MapUtil::getPosition({60, 40}), (Cell{1, 1}));
    EXPECT_EQ(MapUtil::getPosition({-1, -1}), (Cell{-1, -1}));
    // The map is moved so that the player is in the middle of the view, but its edge never comes into the view. This
    // map is lower than the view, so it is centred vertically.
    MapPoint map{2000, 500}, view{1000, 600};
    EXPECT_EQ(MapUtil::GetMapOffPoint(map, {1100, 100}, view), (MapPoint{-600, 50}));
    EXPECT_EQ(MapUtil::GetMapOffPoint(map, {100, 400}, view), (MapPoint{0, 50}));
    EXPECT_EQ(MapUtil::GetMapOffPoint(map, {1900, 400}, view), (MapPoint{-1000, 50}));
}

// A session whose tables have only three scenes, two monsters and one floor of a tower.
struct SceneRules : testing::Test {
    static constexpr int32_t village = 10100, battle = 30100;
    static constexpr int32_t wood = 10110;   // players don't block the way here, and its ground is that of the village
    static constexpr int32_t field = 10120;  // neither players nor monsters block the way here
    static constexpr int32_t duel = 30600;   // players of several servers meet here

    Session game;
    MapData& map = session<MapData>();

    SceneRules() {
        add("scene", R"({"10100": {"safety": [{"posX": 5, "posY": 5, "rangeX": 2, "rangeY": 1},
                                              {"posX": 9, "posY": 9, "rangeX": 3, "show": 1}],
                                   "range_music": [{"posX": 1, "posY": 1, "rangeX": 1, "rangeY": 1, "music": "lake"}]},
                         "10110": {"is_player": 1, "loopTo": 10100, "monster": {"1": {}, "2": {}}},
                         "10120": {"is_player": 1, "is_monster": 1, "loopTo": 12345}})");
        add("robot", R"({"1": {"boss": 20}, "2": {"boss": 3, "name": "bear"}})");
        add("tongguan", R"({"4": {"loopTo": 10100}})");
        ErrorUtil::init("1001399=30600,10110");
    }
    static void add(const char* name, const char* rows) {
        Definitions::onResCompleteHandlerOBJ(writeAmf(Value::object({{name, *parseJson(rows)}})));
    }
};

// Questions about a scene, which are answered from lists in the code or from the tables of the session. getEnterid() is
// the scene whose ground is shown.
TEST_F(SceneRules, ComeFromListsAndTables) {
    // Scenes with a countdown, battles, scenes without the tasks of the open world, and duels against the computer.
    map.currSceneId = battle;
    EXPECT_TRUE(MapUtil::isDaojishi() && MapUtil::isZhanChangIn() && MapUtil::isXianYou());
    EXPECT_FALSE(MapUtil::isDaojishi(village) || MapUtil::isZhanChangIn(30602) || MapUtil::isXianYou(village));
    EXPECT_TRUE(MapUtil::isAi1V1(24899) && !MapUtil::isAi1V1(24900) && !MapUtil::isAi1V1(24399));
    EXPECT_EQ(MapUtil::getParentScene(10203), 10200);
    EXPECT_EQ(MapUtil::getParentScene(20701), 20701);
    EXPECT_EQ(MapUtil::isMapBoss(wood).s("name"), "bear");
    EXPECT_TRUE(MapUtil::isMapBoss(village).isNull());

    EXPECT_EQ(MapUtil::getEnterid(), battle);
    map.currSceneId = field;
    EXPECT_EQ(MapUtil::getEnterid(), field)
        << "the scene has its own ground, because the scene in `loopTo` doesn't exist";
    map.currSceneId = wood;
    EXPECT_EQ(MapUtil::getEnterid(), village);
    constexpr int32_t tower = 19900;
    map.currSceneId = tower;
    map.dangguan = 4;  // the floor, whose ground is in the table "tongguan"
    EXPECT_EQ(MapUtil::getEnterid(), village);
}

TEST_F(SceneRules, NamesChangeWhereWorldsMeet) {
    map.currSceneId = village;
    EXPECT_EQ(MapUtil::getKfName(1200345, "abc"), "abc");
    map.currSceneId = duel;
    EXPECT_EQ(MapUtil::getKfName(1200345, "abc"), "s12.abc");
    EXPECT_EQ(MapUtil::getKfName(1200345, "s3.abc"), "s3.abc");
}

TEST_F(SceneRules, ZonesLieAroundACell) {
    map.currSceneId = village;
    EXPECT_TRUE(MapUtil::issafety({7, 4}));
    EXPECT_FALSE(MapUtil::issafety({7, 3}));
    EXPECT_EQ(MapUtil::getAnquan(), (std::vector<Cell>{{5, 4}, {5, 6}}));
    EXPECT_EQ(MapUtil::getMapmusic(), "lake");
    map.currPoint = {3, 1};
    EXPECT_EQ(MapUtil::getMapmusic(), "");
    EXPECT_TRUE(MapUtil::isInview({5, 0}, 2, 1));
}

// The player walks along a corridor in which another figure stands or walks. Figures that block the way end his path in
// front of them, unless they will have walked on.
TEST_F(SceneRules, WhoStandsInTheWayIsWalkedAround) {
    Grid corridor = gridOf({".....",  //
                            "#####"});
    ASSERT_TRUE(map.setPathDataBa(corridor.write()));
    EXPECT_FALSE(map.setPathDataBa("damaged"));
    static std::vector<Standing> figures;
    map.standing = [] { return std::span<const Standing>(figures); };
    struct {
        const char* name;
        int32_t scene;
        Standing figure;
        bool isWalk;
        const char* steps;
    } cases[] = {
        {"a monster", village, {{2, 0}, {2, 0}, Standing::Other}, false, "3"},
        {"a monster that walks on", village, {{2, 0}, {4, 0}, Standing::Other}, false, "333"},
        {"a monster that comes to the player", village, {{2, 0}, {0, 0}, Standing::Other}, false, "3333"},
        {"a hero", village, {{2, 0}, {2, 0}, Standing::Hero}, false, "3333"},
        {"a player", village, {{2, 0}, {2, 0}, Standing::User}, false, "3"},
        {"a player in a scene where players don't block the way", wood, {{2, 0}, {2, 0}, Standing::User}, true, "3333"},
        {"a monster in that scene", wood, {{2, 0}, {2, 0}, Standing::Other}, false, "3"},
        {"a monster in a scene where nobody blocks the way", field, {{2, 0}, {2, 0}, Standing::Other}, true, "3333"},
    };
    for (const auto& c : cases) {
        map.currSceneId = c.scene;
        figures = {c.figure};
        EXPECT_EQ(map.isWalk({2, 0}), c.isWalk) << c.name;
        EXPECT_EQ(steps(map.findPath({0, 0}, {4, 0})), c.steps) << c.name;
    }
    figures.clear();
    map.barriers = {{3, 0}};
    EXPECT_EQ(steps(map.findPath({0, 0}, {4, 0})), "33");
    EXPECT_EQ(steps(map.petFindPath({3, 0}, {4, 0})), "3") << "a pet that stands on a closed cell can leave it";
    EXPECT_EQ(MapUtil::getNearest({4, 0}, {0, 1}), (Cell{2, 0}));
    EXPECT_TRUE(map.isWalk(*map.getWalkRandom()));
}

}  // namespace
