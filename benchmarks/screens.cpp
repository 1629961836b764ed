// Measures the processor time of a screen: from its layout to the first frame, while a list is scrolled, and while
// nothing happens.
#include "base/clock.h"
#include "base/timers.h"
#include "config/Config.h"
#include "engine/core/Engine3D.h"
#include "engine/io/IO.h"
#include "platform/Window.h"
#include "velm/Label.h"
#include "velm/List.h"
#include "velm/PackMgr.h"
#include "velm/ScrollBar.h"
#include "velm/StageObj.h"
#include "velm/UI3D.h"
#include "velm/ViewBuilder.h"

#include <benchmark/benchmark.h>

#include <numeric>

namespace {

// Each benchmark creates its own Interface, which sets up the window, engine and root of the user
// interface and adds the layouts of the views "full" and "row". The benchmark adds components
// below the main interface, and frame() then takes them through one complete frame: clock, timers,
// rendering, engine, removal of dead objects.
struct Interface {
    // Members are built in this order and destroyed in reverse, so the window outlives the engine.
    Window window{"bench", 1280, 720};
    IO textures;
    BasicEngine3D engine{1280, 720};

    Interface() {
        PackMgr::init();
        Config::touchScrollEnable = true;
        StageObj::changeStage(1280, 720);
        UI3D::initRoot(engine.newui2, window);
        Layouts::add("test/full.xml", fullScreen());
        Layouts::add("test/row.xml", "<View width='300' height='50'><Label var='number'/></View>");
    }
    ~Interface() {
        // Runs before the members are destroyed, while the engine and window still exist.
        UI3D::dispose();
        buryDead();
    }
    // The layout of a screen with 40 groups of a picture, two texts and a button.
    static std::string fullScreen() {
        std::string xml = "<View width='1280' height='720'>";
        for (int i = 0; i < 40; ++i) {
            // Eight columns and five rows: group 39 is at x = 7 * 150 = 1050, y = 4 * 140 = 560.
            std::string x = std::to_string(i % 8 * 150), y = std::to_string(i / 8 * 140);
            xml += "<Box x='" + x + "' y='" + y + "'><Image skin='1' width='140' height='130' sizeGrid='1,1,1,1'/>" +
                   "<Label text='名字 " + x + "' size='18' x='10' y='10' width='120' height='24'/>" +
                   "<Label text='说明文字' size='14' color='0xFFC617' x='10' y='40' width='120' height='24'/>" +
                   "<Button var='b" + std::to_string(i) +
                   "' skin='1' label='确定' x='20' y='80' width='100' height='40'/></Box>";
        }
        return xml + "</View>";
    }
    void frame() {
        // A fixed step, so that the simulated time doesn't depend on how fast the frames run.
        CacheTimer::stamp(CacheTimer::time + 17);
        TimerManager::pass();
        RenderManager::renderAll();
        engine.update();
        buryDead();
    }
};

// 40 groups of five components (box, picture, two texts, button) make 200.
void ScreenOf200Components(benchmark::State& state) {
    Interface interface;
    for (auto _ : state) {
        auto& screen = UI3D::wrapperMainui().add<View>("full");
        interface.frame();
        // Without this cleanup outside the measured time, screens would pile up and frame() would
        // have to bury the old one.
        state.PauseTiming();
        screen.removeSelf();
        buryDead();
        state.ResumeTiming();
    }
}
BENCHMARK(ScreenOf200Components)->Unit(benchmark::kMicrosecond);

struct Row : View {
    // The base class is constructed first, so the layout's label can be looked up here.
    Label& number = part("number");
    Row() : View("row") {}
    void dataSource(int value) { number.text(std::to_string(value)); }
};

// The time must not depend on the number of records, because a list only has rows for the visible ones.
void ScrolledList(benchmark::State& state) {
    constexpr double step = 20, end = 200;  // pixels
    Interface interface;
    auto& list = UI3D::wrapperMainui().add<List>();
    list.setSize(300, 500);
    list.vScrollBarSkin("1");
    std::vector<int> records(state.range(0));
    std::iota(records.begin(), records.end(), 0);
    list.array<Row>(records);
    double position = 0;
    for (auto _ : state) {
        // Runs through 20, 40, ... 200, 0, so the position changes in each frame.
        position = position < end ? position + step : 0;
        list.scrollBar()->value(position);
        interface.frame();
    }
}
BENCHMARK(ScrolledList)->Arg(16)->Arg(10000)->Unit(benchmark::kMicrosecond);

void ScreenAtRest(benchmark::State& state) {
    Interface interface;
    UI3D::wrapperMainui().add<View>("full");
    // The first frame of the new screen stays outside the measurement.
    interface.frame();
    for (auto _ : state) interface.frame();
}
BENCHMARK(ScreenAtRest)->Unit(benchmark::kMicrosecond);

}  // namespace
