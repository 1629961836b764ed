// Measures how many frames pass until 100 icons are loaded from the device, at 60 frames a second.
#include "base/clock.h"
#include "base/files.h"
#include "base/tasks.h"
#include "engine/io/ATF.h"
#include "engine/io/IO.h"
#include "engine/io/OnCompFuns.h"
#include "platform/Folders.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <thread>

namespace {

constexpr int count = 100;
constexpr auto frameTime = std::chrono::microseconds(16667);

std::string iconName(int number) { return "assets/icon/" + std::to_string(number) + ".atf"; }

// A package with 100 icons in a temporary folder.
struct Icons : Owner {
    const std::string folder = std::filesystem::temp_directory_path() / "bench-icons";
    int loaded = 0;

    Icons() {
        Folders::package = folder + "/package";
        Folders::storage = folder + "/storage";
        std::string pixels(80 * 80 * 4, '\0');
        for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = static_cast<char>(i * i / 1000);  // any picture will do
        std::string file = OnCompFuns::unDoAtf(writeATF({80, 80, pixels}));
        for (int i = 0; i < count; ++i) writeFile(Folders::package + "/" + iconName(i), file);
    }
    ~Icons() override { removeTree(folder); }
};

// Loads all icons anew in each run, and counts the frames until the last one has arrived.
void LocalIcons(benchmark::State& state) {
    Icons icons;
    double frames = 0;
    for (auto _ : state) {
        IO io;
        icons.loaded = 0;
        for (int i = 0; i < count; ++i)
            io.loadAtfTexture(iconName(i), icons.then([icons = &icons] { ++icons->loaded; }));
        auto nextFrame = std::chrono::steady_clock::now();
        while (icons.loaded < count) {
            nextFrame += frameTime;
            std::this_thread::sleep_until(nextFrame);
            CacheTimer::stamp(CacheTimer::time + 17);
            Task::poll();
            io.update();
            ++frames;
        }
        buryDead();
    }
    state.counters["frames"] = frames / static_cast<double>(state.iterations());
}
BENCHMARK(LocalIcons)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
