// Measures the game's hot paths, beside the best library that one could pick instead, and holds it to the limits below.
#include "base/Log.h"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <map>
#include <string>

namespace {

// Both in the same run, so that a busy machine slows both.
struct Ratio {
    const char *what, *ours, *theirs;
    double atMost;
};
constexpr Ratio ratios[] = {
    {"sprites, beside SDL's renderer", "MovingSprites", "SdlRenderer", 1},
    {"text, beside Dear ImGui", "ChangingTexts", "DearImGui", 1},
    {"a way on 200 x 200 cells, beside libtcod", "Wood/200", "WoodWithLibtcod/200", 0.5},
    {"a way on 400 x 400 cells, beside libtcod", "Wood/400", "WoodWithLibtcod/400", 0.5},
    {"a way on 1000 x 1000 cells, beside libtcod", "Wood/1000", "WoodWithLibtcod/1000", 0.5},
    {"50 records of a message, beside FlatBuffers", "ReadBodies", "ReadFlatBuffers", 1},
    {"tables, beside inflating with libdeflate", "ReadTables", "InflateAlone", 10},
    {"a screen of 200 components, beside MyGUI", "ScreenOf200Components", "ScreenWithMyGui", 1},
    {"from the start to the login, beside DDNet", "StartToLogin", "StartOfDDNet", 1},
    {"a list of 10,000 rows, beside one of 16", "ScrolledList/10000", "ScrolledList/16", 1.2},
};

// In microseconds, with room for a busy machine.
struct Limit {
    const char *what, *ours;
    double atMost;
};
constexpr Limit limits[] = {
    {"a message arrives", "DeliverMessage", 2},
    {"an event with one listener", "RaiseEvent", 0.1},
    {"a frame of a still screen", "StillScreen", 300},
    {"a line against 5,000 banned words", "FindBannedWords", 50},
    {"a frame with 200 running players", "RunningPlayers", 4000},
    {"from the login into the scene", "LoginToScene", 3000000},
    {"a frame of looking up what follows from the state", "WatchAFrame", 100},
    {"the longest frame while one opens all windows", "LongestFrame", 8000},
};

class Collector : public benchmark::ConsoleReporter {
public:
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs) {
            hasFailed |= run.error_occurred;
            if (run.error_occurred) continue;
            bool isWatched = run.run_name.time_type == "manual_time";  // other programs
            double seconds = isWatched ? run.real_accumulated_time : run.cpu_accumulated_time;
            std::string name = run.run_name.function_name + (run.run_name.args.empty() ? "" : "/" + run.run_name.args);
            times[name] = seconds / double(run.iterations) * 1e6;
        }
    }
    std::map<std::string, double> times;  // in microseconds
    bool hasFailed = false;
};

bool isHeld(double value, double atMost) {
    std::printf("%8.2f  %s\n", atMost, value <= atMost ? "" : "MISSED");
    return value <= atMost;
}

}  // namespace

int main(int count, char** arguments) {
    Log::level = 0;
    benchmark::Initialize(&count, arguments);
    Collector collector;
    benchmark::RunSpecifiedBenchmarks(&collector);
    auto& times = collector.times;
    bool held = !collector.hasFailed;
    std::printf("\n%-46s %12s %12s %8s %8s\n", "what (microseconds)", "ours", "theirs", "ratio", "at most");
    for (const Ratio& row : ratios) {
        if (!times.count(row.ours) || !times.count(row.theirs)) continue;
        double ours = times[row.ours], theirs = times[row.theirs];
        std::printf("%-46s %12.2f %12.2f %8.2f ", row.what, ours, theirs, ours / theirs);
        held &= isHeld(ours / theirs, row.atMost);
    }
    for (const Limit& row : limits) {
        if (!times.count(row.ours)) continue;
        std::printf("%-46s %12.3f %12s %8s ", row.what, times[row.ours], "", "");
        held &= isHeld(times[row.ours], row.atMost);
    }
    return held ? 0 : 1;
}
