// Measures the time of the game's most frequent work, and compares it with other libraries and programs that do the
// same. The program fails when one of the limits below is exceeded.
#include "base/Log.h"

#include <benchmark/benchmark.h>

#include <cstdio>
#include <map>
#include <string>

namespace {

// A limit for the game's time divided by that of the other library. Both are measured in the same run, so that a busy
// machine slows down both.
struct Ratio {
    const char *what, *ours, *theirs;  // a description, and the names of both benchmarks
    double atMost;
};
constexpr Ratio ratios[] = {
    {"sprites, compared with SDL's renderer", "MovingSprites", "SdlRenderer", 1},
    {"text, compared with Dear ImGui", "ChangingTexts", "DearImGui", 1},
    {"a path on 200 x 200 cells, with libtcod", "Wood/200", "WoodWithLibtcod/200", 0.5},
    {"a path on 400 x 400 cells, with libtcod", "Wood/400", "WoodWithLibtcod/400", 0.5},
    {"a path on 1000 x 1000 cells, with libtcod", "Wood/1000", "WoodWithLibtcod/1000", 0.5},
    {"50 records of a message, with FlatBuffers", "ReadBodies", "ReadFlatBuffers", 1},
    {"tables, compared with only inflating them", "ReadTables", "InflateAlone", 10},
    {"a screen of 200 components, with MyGUI", "ScreenOf200Components", "ScreenWithMyGui", 1},
    {"from the start to the login, with DDNet", "StartToLogin", "StartOfDDNet", 1},
    {"a list of 10,000 rows, with one of 16", "ScrolledList/10000", "ScrolledList/16", 1.2},
};

// A limit for the time of a benchmark in microseconds. There is a reserve for a busy machine.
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
    {"all watched conditions, in each frame", "WatchAFrame", 100},
    {"the longest frame while all windows are opened", "LongestFrame", 8000},
};

// Prints the results as usual, and collects them for the comparison.
class Collector : public benchmark::ConsoleReporter {
public:
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (const Run& run : runs) {
            if (run.error_occurred) {
                hasFailed = true;
                continue;
            }
            // The work of another program isn't processor time of this one, so its benchmarks measure the real time.
            bool isOtherProgram = run.run_name.time_type == "manual_time";
            double seconds = isOtherProgram ? run.real_accumulated_time : run.cpu_accumulated_time;
            std::string name = run.run_name.function_name + (run.run_name.args.empty() ? "" : "/" + run.run_name.args);
            times[name] = seconds / double(run.iterations) * 1e6;
        }
    }
    std::map<std::string, double> times;  // in microseconds, by the name of the benchmark
    bool hasFailed = false;
};

// Prints the end of a line. Returns whether the value keeps the limit.
bool checkLimit(double value, double atMost) {
    bool isKept = value <= atMost;
    std::printf("%8.2f  %s\n", atMost, isKept ? "" : "MISSED");
    return isKept;
}

}  // namespace

int main(int count, char** arguments) {
    Log::level = 0;
    benchmark::Initialize(&count, arguments);
    Collector collector;
    benchmark::RunSpecifiedBenchmarks(&collector);
    auto& times = collector.times;
    bool areAllKept = !collector.hasFailed;
    std::printf("\n%-46s %12s %12s %8s %8s\n", "what (microseconds)", "ours", "theirs", "ratio", "at most");
    for (const Ratio& row : ratios) {
        bool isMeasured = times.count(row.ours) && times.count(row.theirs);
        if (!isMeasured) continue;
        double ours = times[row.ours], theirs = times[row.theirs];
        std::printf("%-46s %12.2f %12.2f %8.2f ", row.what, ours, theirs, ours / theirs);
        if (!checkLimit(ours / theirs, row.atMost)) areAllKept = false;
    }
    for (const Limit& row : limits) {
        if (!times.count(row.ours)) continue;
        std::printf("%-46s %12.3f %12s %8s ", row.what, times[row.ours], "", "");
        if (!checkLimit(times[row.ours], row.atMost)) areAllKept = false;
    }
    return areAllKept ? 0 : 1;
}
