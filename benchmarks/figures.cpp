// What 200 players cost the processor who all run about before the player's eyes, with clothes, weapons and names.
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

constexpr int count = 200, size = 40, middle = size / 2, reach = 6;

// As after a login; what is sent goes nowhere.
struct Link {
    Link() { ConnectionManager::setManager(make<GateNet>()); }
    ~Link() { ConnectionManager::dispose(); }
};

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
        Grid grid{size, size, size * Grid::cellWidth, size * Grid::cellHeight, std::string(size * size, '\0')};
        session<MapData>().setPathDataBa(grid.write());
        session<MapData>().currPoint = {middle, middle};
        for (int i = 0; i < count; ++i) {
            auto data = std::make_shared<UsData>();
            data->kind = AnKind::USER;
            data->id = i + 1;
            data->nickname = "侠客" + std::to_string(i);
            data->gender = 1 + i % 2;
            data->hp = 1;
            data->spd = 250;
            data->px = int16_t(middle - reach + i % 12);
            data->py = int16_t(middle - reach + i / 12 % 12);
            data->equips = {{EqConst::WEAPON, 101100001}, {EqConst::CLOTHING, 102000001 + i % 2}};
            session<ThingSprite>().addUser(data);
        }
    }
    ~Scene() { AnmationdataManger::dispose(); }
    void walk() {
        for (int i = 0; i < count; ++i) {
            auto& user = static_cast<User&>(*session<ThingSprite>().getThing({AnKind::T_THING, i + 1}));
            if (!user.animalMove.isIdle()) continue;
            Cell at = user.pathPosition, step = MapUtil::STEPS[1 + std::rand() % 8];
            std::vector<Cell> path;
            for (int k = 0; k < 3; ++k) {
                at = {at.x + step.x, at.y + step.y};
                if (std::abs(at.x - middle) <= reach && std::abs(at.y - middle) <= reach) path.push_back(at);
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

void RunningPlayers(benchmark::State& state) {
    Scene scene;
    for (int i = 0; i < 600; ++i) {
        scene.walk();
        scene.frame();
        usleep(i < 300 ? 2000 : 0);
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
