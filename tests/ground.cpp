#include "gamedata/UrlManager.h"
#include "interface.h"
#include "script/session.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapLayer.h"
#include "world/map/MapMove.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

constexpr int columns = 10, rows = 6;  // tiles of the map

// A ground of rings around its middle, on a board of fields. This is one of its parts, with so many pixels.
Pixels paint(double left, double top, double width, double height, int size = 256) {
    Pixels pixels{size, size, {}};
    for (int i = 0; i < size * size; ++i) {
        double x = left + width * (i % size + 0.5) / size, y = top + height * (i / size + 0.5) / size;
        bool isRing = std::fmod(std::hypot(x - columns / 2.0, y - rows / 2.0), 0.5) < 0.1;
        bool isDark = (static_cast<int>(x * 4) + static_cast<int>(y * 4)) % 2;
        for (double part : {isRing ? 0.9 : x / columns, isDark ? 0.4 : 0.6, isRing ? 0.8 : y / rows, 1.0})
            pixels.bytes += static_cast<char>(static_cast<int>(part * 255));
    }
    return pixels;
}

struct Ground : Interface {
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
    // A scene of so many cells.
    void enter(int width, int height) {
        Grid grid{width, height, width * Grid::cellWidth, height * Grid::cellHeight, std::string(width * height, '\0')};
        ASSERT_TRUE(session<MapData>().setPathDataBa(grid.write()));
        ground->changeID(10100, 10100);
    }
    int x() const { return static_cast<int>(camera->view().x); }
};

TEST_F(Ground, IsPutTogetherFromTiles) {
    for (const char* missing : {"2_1", "3_2", "2_4"})
        textures.textures.erase("map/s10100/s10100_" + std::string(missing) + ".atf");
    camera->adjust({900, 500});
    frame();
    expectPicture("ground");
}

TEST_F(Ground, LoadsWhatComesNext) {
    camera->adjust({900, 500});
    frame();
    struct {
        const char* name;
        MapPoint to;
        const char* asked;  // rows and columns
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
        std::string asked;
        for (const std::string& key : textures.asked) asked += key.substr(key.size() - 7, 3) + " ";
        EXPECT_EQ(asked, c.asked) << c.name;
    }
}

TEST_F(Ground, ComesWithItsScene) {
    static int32_t entered;
    entered = 0;
    camera->addEvent(Events::sceneenter, [](int32_t scene) { entered = scene; });
    ground->changeID(10100, 10110);
    frame();
    EXPECT_EQ(entered, 0);
    frame(2);
    EXPECT_EQ(entered, 10110);
}

TEST_F(Ground, IsSeenAroundWhomTheCameraFollows) {
    camera->adjust({1000, 500});
    EXPECT_EQ(camera->view(), (MapPoint{512 - 1000, 288 - 500}));
    EXPECT_EQ(engine.root3d.x(), x());
    EXPECT_EQ(engine.rootmap.x(), x());
    auto words = make<UIBase3D>();
    camera->lay(words);
    EXPECT_EQ(words->x(), x()) << "also while he stands still";
    camera->adjust({2000, 500});
    EXPECT_EQ(x(), 1024 - 34 * 60);
    EXPECT_EQ(words->x(), x());

    camera->adjust({1128, 500}, true);
    std::string ride;
    for (int i = 0; i < 22; ++i) {
        frame();
        ride += std::to_string(x()) + " ";
    }
    EXPECT_EQ(ride,
              "-996 -976 -956 -936 -916 -896 -876 -856 -836 -816 -796 -776 -756 -736 -716 -696 -676 -656 -636 -616 "
              "-616 -616 ");

    resize(320, 90);
    frame();
    EXPECT_EQ(x(), (2048 - 34 * 60) / 2) << "a wider view shows the whole map in its middle";
    enter(10, 30);
    camera->adjust({100, 500});
    EXPECT_EQ(x(), (2048 - 10 * 60) / 2);
}

TEST_F(Ground, ShakesForAMoment) {
    camera->adjust({1000, 500});
    std::string heights;
    camera->MapDou();
    for (int i = 0; i < 35; ++i) {
        frame();
        heights += engine.rootmap.y() > camera->view().y ? "^" : ".";
    }
    EXPECT_EQ(heights, "....^^^...^^...^^^...^^^...^^^.....");
    EXPECT_EQ(engine.root3d.y(), camera->view().y);
    FuzhuDatacontrol::show(FuzhuDatacontrol::shaking, false);
    camera->MapDou();
    frame(5);
    EXPECT_EQ(engine.rootmap.y(), camera->view().y);
    FuzhuDatacontrol::arr = FuzhuDatacontrol::usual;
}

}  // namespace
