#include "gamedata/UrlManager.h"
#include "interface.h"
#include "script/session.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapLayer.h"
#include "world/map/MapMove.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr int columns = 10, rows = 6;  // of the map's tiles

// Paints a rectangle of a map that has rings around its middle and squares like a chess board, so that a tile at a
// wrong place is easy to see. The rectangle is given in tiles. The result has `size` times `size` pixels.
Pixels paint(double left, double top, double width, double height, int size = 256) {
    Pixels pixels{size, size, {}};
    for (int i = 0; i < size * size; ++i) {
        double x = left + width * (i % size + 0.5) / size, y = top + height * (i / size + 0.5) / size;
        double distance = std::hypot(x - columns / 2.0, y - rows / 2.0);
        bool isRing = std::fmod(distance, 0.5) < 0.1;
        bool isDarkSquare = (static_cast<int>(x * 4) + static_cast<int>(y * 4)) % 2;
        double red = isRing ? 0.9 : x / columns, green = isDarkSquare ? 0.4 : 0.6, blue = isRing ? 0.8 : y / rows;
        for (double colour : {red, green, blue, 1.0}) pixels.bytes += static_cast<char>(static_cast<int>(colour * 255));
    }
    return pixels;
}

// The ground of a scene, and the camera that moves over it.
struct Ground : Interface {
    static constexpr int32_t village = 10100, forest = 10110;  // scenes

    Session game;
    std::shared_ptr<MapLayer> ground = make<MapLayer>(engine.rootmap);
    std::shared_ptr<MapMove> camera = make<MapMove>(engine, *ground);

    Ground() : Interface(320, 180) {
        UrlManager::mapURL = "map/";
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) add(tile(row, column), paint(column, row, 1, 1));
        add("map/android/s10100_s.atf", paint(0, 0, columns, rows));
        enter(34, 30);
    }
    void add(const std::string& key, const Pixels& pixels) {
        textures.pushTexture(key, std::make_shared<TextureSet>(pixels));
    }
    static std::string tile(int row, int column) {
        return "map/s10100/s10100_" + std::to_string(row) + "_" + std::to_string(column) + ".atf";
    }
    // Enters a scene whose map has so many columns and rows of cells.
    void enter(int width, int height) {
        Grid grid{width, height, width * Grid::cellWidth, height * Grid::cellHeight, std::string(width * height, '\0')};
        ASSERT_TRUE(session<MapData>().setPathDataBa(grid.write()));
        ground->changeID(village, village);
    }
    // Where the left edge of the map is on the screen.
    int mapX() const { return static_cast<int>(camera->view().x); }
};

// Where a tile is missing, a part of the small picture of the whole map is shown, enlarged.
TEST_F(Ground, IsPutTogetherFromTiles) {
    for (const char* missing : {"2_1", "3_2", "2_4"})
        textures.textures.erase("map/s10100/s10100_" + std::string(missing) + ".atf");
    camera->adjust({900, 500});
    frame();
    expectPicture("ground");
}

// When the camera moves, the tiles ahead are loaded before they come into view.
TEST_F(Ground, LoadsWhatComesNext) {
    camera->adjust({900, 500});
    frame();
    struct {
        const char* name;
        MapPoint to;
        const char* tiles;  // that are requested, as "row_column"
    } cases[] = {
        {"over the same tiles", {905, 505}, ""},
        {"a column further", {960, 505}, "4_2 4_3 4_4 4_5 4_6 4_7 1_8 2_8 3_8 4_8 1_7 2_7 3_7 "},
        {"back to the left", {955, 505}, "4_2 4_3 4_4 4_5 4_6 4_7 1_1 2_1 3_1 4_1 "},
        {"to the corner", {0, 0}, "0_0 1_0 2_0 0_1 1_1 2_1 0_2 0_3 0_4 "},
    };
    for (const auto& c : cases) {
        textures.asked.clear();
        camera->adjust(c.to);
        frame();
        constexpr size_t endLength = 7, tileLength = 3;  // of "3_2.atf", and of "3_2" in it
        std::string tiles;
        for (const std::string& key : textures.asked) tiles += key.substr(key.size() - endLength, tileLength) + " ";
        EXPECT_EQ(tiles, c.tiles) << c.name;
    }
}

// The event that the player has entered a scene is sent two frames after the change, when the loading screen is
// visible.
TEST_F(Ground, ComesWithItsScene) {
    static int32_t enteredScene;
    enteredScene = 0;
    camera->addEvent(Events::sceneenter, [](int32_t scene) { enteredScene = scene; });
    ground->changeID(village, forest);
    frame();
    EXPECT_EQ(enteredScene, 0);
    frame(2);
    EXPECT_EQ(enteredScene, forest);
}

// The camera shows the ground around a point, but nothing outside the map. The screen is 1024 units wide and 576 units
// high. The map has 34 columns of cells, each 60 units wide.
TEST_F(Ground, IsSeenAroundWhomTheCameraFollows) {
    constexpr int screenWidth = 1024, screenHeight = 576, mapWidth = 34 * 60;
    camera->adjust({1000, 500});
    EXPECT_EQ(camera->view(), (MapPoint{screenWidth / 2 - 1000, screenHeight / 2 - 500}));
    EXPECT_EQ(engine.root3d.x(), mapX());
    EXPECT_EQ(engine.rootmap.x(), mapX());
    auto label = make<UIBase3D>();
    camera->lay(label);
    EXPECT_EQ(label->x(), mapX()) << "a label on the map is at its place before the camera moves again";

    camera->adjust({2000, 500});
    EXPECT_EQ(mapX(), screenWidth - mapWidth) << "the view ends at the right edge of the map";
    EXPECT_EQ(label->x(), mapX());

    // With `true` the camera moves there in twenty steps.
    camera->adjust({1128, 500}, true);
    std::string positions;
    for (int i = 0; i < 22; ++i) {
        frame();
        positions += std::to_string(mapX()) + " ";
    }
    EXPECT_EQ(positions,
              "-996 -976 -956 -936 -916 -896 -876 -856 -836 -816 -796 -776 -756 -736 -716 -696 -676 -656 -636 -616 "
              "-616 -616 ");
}

TEST_F(Ground, IsInTheMiddleIfTheScreenIsWider) {
    constexpr int wideScreen = 2048, cellWidth = 60;
    camera->adjust({1128, 500});
    resize(320, 90);
    frame();
    EXPECT_EQ(mapX(), (wideScreen - 34 * cellWidth) / 2);
    enter(10, 30);
    camera->adjust({100, 500});
    EXPECT_EQ(mapX(), (wideScreen - 10 * cellWidth) / 2);
}

// MapDou() shakes the ground for half a second, for example when a boss strikes.
TEST_F(Ground, ShakesForAMoment) {
    camera->adjust({1000, 500});
    std::string heights;  // for each frame "^" if the ground is higher than usual, or else "."
    camera->MapDou();
    for (int i = 0; i < 35; ++i) {
        frame();
        heights += engine.rootmap.y() > camera->view().y ? "^" : ".";
    }
    EXPECT_EQ(heights, "....^^^...^^...^^^...^^^...^^^.....");
    EXPECT_EQ(engine.root3d.y(), camera->view().y) << "figures on the ground don't shake";

    // The player can turn this off in the settings.
    FuzhuDatacontrol::show(FuzhuDatacontrol::shaking, false);
    camera->MapDou();
    frame(5);
    EXPECT_EQ(engine.rootmap.y(), camera->view().y);
    FuzhuDatacontrol::arr = FuzhuDatacontrol::usual;
}

}  // namespace
