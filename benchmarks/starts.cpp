// Measures the time from the start of the client to the login screen, compared with the client of another game (DDNet)
// up to its menu, and the time from the login until the character stands in the scene. Both clients run as separate
// programs without a network.
#include "started.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

const std::string work = fs::temp_directory_path() / "bench-starts";
const Started programs{work};

// A copy of the demo world without the splash screens, which are shown for a fixed time. Each run makes a new copy,
// because an old one may lack files that the game needs today.
std::string packageWithoutSplash() {
    static const std::string package = [] {
        fs::remove_all(work);
        fs::create_directories(work);
        fs::copy(PACKAGE, work + "/package", fs::copy_options::recursive);
        fs::remove_all(work + "/package/icons");
        return work + "/package";
    }();
    return package;
}

std::vector<std::string> client(const demo::Server& server) {
    return programs.client(CLIENT, packageWithoutSplash(), server);
}

// Measures a function that returns seconds, or nothing after a failure. The first call isn't counted, because it fills
// caches.
template <class F> void measure(benchmark::State& state, F run) {
    run();
    for (auto _ : state) {
        std::optional<double> seconds = run();
        if (!seconds) return state.SkipWithError(programs.output().c_str());
        state.SetIterationTime(*seconds);
    }
}

void StartToLogin(benchmark::State& state) {
    demo::Server server(Value::object({{"files", packageWithoutSplash()}}));
    measure(state, [&] { return programs.run(client(server), &server); });
}
BENCHMARK(StartToLogin)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// Measures the seconds that the client prints in the last line of its output. `what` is the argument that tells it what
// to do.
void measurePrintedTime(benchmark::State& state, const std::string& what) {
    demo::Server server(Value::object({{"files", packageWithoutSplash()}}));
    auto command = client(server);
    command.insert(command.end(), {"account=bench", what});
    measure(state, [&]() -> std::optional<double> {
        if (!programs.run(command, &server)) return {};
        std::string output = programs.output();
        size_t lastLine = output.find_last_of('\n', output.size() - 2) + 1;
        return std::atof(output.c_str() + lastLine);
    });
}
void LoginToScene(benchmark::State& state) { measurePrintedTime(state, "tour=0"); }
BENCHMARK(LoginToScene)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// The processor time of the longest frame while the client opens all windows.
void LongestFrame(benchmark::State& state) { measurePrintedTime(state, "tour=1"); }
BENCHMARK(LongestFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void WatchAFrame(benchmark::State& state) { measurePrintedTime(state, "watch=1"); }
BENCHMARK(WatchAFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// DDNet looks up the address of a server at every start. Without a network (`unshare -rn`) this takes no time.
void StartOfDDNet(benchmark::State& state) {
    fs::create_directories(work);
    measure(state, [] {
        return programs.run({"timeout", "60", "unshare", "-rn", "/usr/games/DDNet", "gfx_fullscreen 0",
                             "gfx_screen_width 1280", "gfx_screen_height 720", "quit"});
    });
}
BENCHMARK(StartOfDDNet)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
