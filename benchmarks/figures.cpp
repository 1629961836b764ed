// Measures the processor time of a frame in which 200 players run about on the screen, each with clothes, a weapon and
// a name.
#include "animations/AnmationdataManger.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/tasks.h"
#include "base/timers.h"
#include "engine/core/Engine3D.h"
#include "engine/io/IO.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "login/GateNet.h"
#include "net/ConnectionManager.h"
#include "platform/Folders.h"
#include "platform/Window.h"
#include "velm/StageObj.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/map/Grid.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int players = 200;
constexpr int sceneSize = 40, middle = sceneSize / 2;  // in cells
constexpr int reach = 6;                               // the players stay within this distance from the middle

// A connection without a server: the game takes itself for logged in, and what it sends is discarded.
struct Link {
    Link() { ConnectionManager::setManager(make<GateNet>()); }
    ~Link() { ConnectionManager::dispose(); }
};

// A scene without obstacles, with all players in its middle.
struct Scene {
    Window window{"bench", 1280, 720};
    BasicEngine3D engine{1280, 720};
    IO io;
    Link link;
    Session game;

    Scene() {
        Folders::package = PACKAGE;
        UrlManager::init();
        Definitions::onResCompleteHandlerOBJ(readFile(Folders::package + "/assets/config/res.dat").value());
        Grid grid{sceneSize, sceneSize, sceneSize * Grid::cellWidth, sceneSize * Grid::cellHeight,
                  std::string(sceneSize * sceneSize, '\0')};
        session<MapData>().setPathDataBa(grid.write());
        session<MapData>().currPoint = {middle, middle};
        for (int i = 0; i < players; ++i) addPlayer(i);
    }
    ~Scene() { AnmationdataManger::dispose(); }
    // The players stand in a square in the middle of the scene. Every second one is a woman.
    static void addPlayer(int number) {
        constexpr int32_t sword = 101100001, clothesOfMen = 102000001;
        constexpr int playersInRow = 12;
        auto data = std::make_shared<UsData>();
        data->kind = AnKind::USER;
        data->id = number + 1;
        data->nickname = "侠客" + std::to_string(number);
        data->gender = 1 + number % 2;
        data->hp = 1;
        data->spd = 250;
        data->px = int16_t(middle - reach + number % playersInRow);
        data->py = int16_t(middle - reach + number / playersInRow % playersInRow);
        data->equips = {{EqConst::WEAPON, sword}, {EqConst::CLOTHING, clothesOfMen + number % 2}};
        session<ThingSprite>().addUser(data);
    }
    // Sends each player who stands still three cells further in a random direction.
    void walk() {
        for (int i = 0; i < players; ++i) {
            auto& user = static_cast<User&>(*session<ThingSprite>().getThing({AnKind::T_THING, i + 1}));
            if (!user.animalMove.isIdle()) continue;
            Cell cell = user.pathPosition, step = MapUtil::STEPS[1 + std::rand() % 8];
            std::vector<Cell> path;
            for (int k = 0; k < 3; ++k) {
                cell = {cell.x + step.x, cell.y + step.y};
                bool isInReach = std::abs(cell.x - middle) <= reach && std::abs(cell.y - middle) <= reach;
                if (isInReach) path.push_back(cell);
            }
            session<ThingSprite>().thingMove(i + 1, path, 250);
        }
    }
    void frame() {
        CacheTimer::stamp(CacheTimer::time + 1000.0 / 60);
        Task::poll();
        io.update();
        TimerManager::pass();
        engine.update();
        buryDead();
    }
};

// The players run for 600 frames before the measurement begins, so that all pictures are loaded.
void RunningPlayers(benchmark::State& state) {
    constexpr int framesBefore = 600, framesToLoad = 300;
    Scene scene;
    for (int i = 0; i < framesBefore; ++i) {
        scene.walk();
        scene.frame();
        bool isLoading = i < framesToLoad;  // pictures are loaded in the background, which takes real time
        usleep(isLoading ? 2000 : 0);
    }
    state.counters["drawn"] = double(scene.engine.instance.drawTriangleCounter);
    state.counters["draws"] = double(scene.engine.instance.drawCounter);
    for (auto _ : state) {
        state.PauseTiming();
        scene.walk();
        state.ResumeTiming();
        scene.frame();
    }
}
BENCHMARK(RunningPlayers)->Unit(benchmark::kMicrosecond);

}  // namespace
