// From the program's start to the login screen, beside DDNet's client up to its menu, and from the login until the
// character stands in the scene. Both run as programs of their own, without a network.
#include "base/files.h"
#include "Server.h"

#include <benchmark/benchmark.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

namespace fs = std::filesystem;

namespace {

const std::string work = fs::temp_directory_path() / "bench-starts";

// Seconds until the program has ended, while a server answers it; nothing when it failed.
std::optional<double> run(std::vector<std::string> command, demo::Server* server = nullptr) {
    std::vector<char*> arguments;
    for (std::string& part : command) arguments.push_back(part.data());
    arguments.push_back(nullptr);
    auto began = std::chrono::steady_clock::now();
    pid_t program = fork();
    if (!program) {
        if (!freopen((work + "/output").c_str(), "w", stdout) || dup2(1, 2) < 0) _exit(126);
        setenv("HOME", work.c_str(), 1), setenv("XDG_DATA_HOME", (work + "/data").c_str(), 1);
        execvp(arguments[0], arguments.data());
        _exit(127);
    }
    int status = 0;
    while (!waitpid(program, &status, server ? WNOHANG : 0)) server->wait(std::chrono::milliseconds(2)), server->step();
    std::chrono::duration<double> lasted = std::chrono::steady_clock::now() - began;
    return status ? std::nullopt : std::optional(lasted.count());
}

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
    std::string web = "http://127.0.0.1:" + server.ports().s("web") + "/";
    return {CLIENT,
            "package=" + packageWithoutSplash(),
            "storage=" + work + "/storage",
            "mc_res=" + web,
            "mc_server=" + web,
            "res=" + web,
            "server=127.0.0.1",
            "port=" + std::to_string(server.port(demo::Door::Login)),
            "chatport=" + std::to_string(server.port(demo::Door::Chat)),
            "isp=1"};
}

// The first time is another: what is made then is kept.
template <class F> void measure(benchmark::State& state, F once) {
    once();
    for (auto _ : state) {
        std::optional<double> seconds = once();
        if (!seconds) return state.SkipWithError(readFile(work + "/output").value_or("").c_str());
        state.SetIterationTime(*seconds);
    }
}

void StartToLogin(benchmark::State& state) {
    demo::Server server(Value::object({{"files", packageWithoutSplash()}}));
    measure(state, [&] { return run(client(server), &server); });
}
BENCHMARK(StartToLogin)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

// The seconds that the client tells in its last line.
void measureTold(benchmark::State& state, const std::string& what) {
    demo::Server server(Value::object({{"files", packageWithoutSplash()}}));
    auto command = client(server);
    command.insert(command.end(), {"account=bench", what});
    measure(state, [&]() -> std::optional<double> {
        if (!run(command, &server)) return {};
        std::string said = readFile(work + "/output").value_or("");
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
        return run({"timeout", "60", "unshare", "-rn", "/usr/games/DDNet", "gfx_fullscreen 0", "gfx_screen_width 1280",
                    "gfx_screen_height 720", "quit"});
    });
}
BENCHMARK(StartOfDDNet)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
