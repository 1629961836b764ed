// From the program's start to the login screen, beside DDNet's client up to its menu, and from the login until the
// character stands in the scene. Both run as programs of their own, without a network.
#include "started.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

const std::string work = fs::temp_directory_path() / "bench-starts";
const Started programs{work};

// The demo world without its splash pictures, which stand there for a fixed time. Copied anew by each run: the one of
// before may lack what the game shows today.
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

// The first time is another: what is made then is kept.
template <class F> void measure(benchmark::State& state, F once) {
    once();
    for (auto _ : state) {
        std::optional<double> seconds = once();
        if (!seconds) return state.SkipWithError(programs.output().c_str());
        state.SetIterationTime(*seconds);
    }
}

void StartToLogin(benchmark::State& state) {
    demo::Server server(Value::object({{"files", packageWithoutSplash()}}));
    measure(state, [&] { return programs.run(client(server), &server); });
}
BENCHMARK(StartToLogin)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// The seconds that the client tells in its last line.
void measureTold(benchmark::State& state, const std::string& what) {
    demo::Server server(Value::object({{"files", packageWithoutSplash()}}));
    auto command = client(server);
    command.insert(command.end(), {"account=bench", what});
    measure(state, [&]() -> std::optional<double> {
        if (!programs.run(command, &server)) return {};
        std::string said = programs.output();
        return std::atof(said.c_str() + said.find_last_of('\n', said.size() - 2) + 1);
    });
}
void LoginToScene(benchmark::State& state) { measureTold(state, "tour=0"); }
BENCHMARK(LoginToScene)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// The work in the longest frame of a visit with all windows.
void LongestFrame(benchmark::State& state) { measureTold(state, "tour=1"); }
BENCHMARK(LongestFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

void WatchAFrame(benchmark::State& state) { measureTold(state, "watch=1"); }
BENCHMARK(WatchAFrame)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

// It looks up a host at every start; where there is no network that costs no time.
void StartOfDDNet(benchmark::State& state) {
    fs::create_directories(work);
    measure(state, [] {
        return programs.run({"timeout", "60", "unshare", "-rn", "/usr/games/DDNet", "gfx_fullscreen 0",
                             "gfx_screen_width 1280", "gfx_screen_height 720", "quit"});
    });
}
BENCHMARK(StartOfDDNet)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
