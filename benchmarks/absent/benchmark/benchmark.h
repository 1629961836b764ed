#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

// In place of the library that measures: what our measures use of it. So ./test notices one that doesn't compile any
// more, and nobody has to install what only ./bench needs.
namespace benchmark {

enum TimeUnit { kMicrosecond, kMillisecond };

struct State {
    struct [[maybe_unused]] Pass {};
    const Pass* begin() const;
    const Pass* end() const;
    int64_t range(size_t which = 0) const;
    int64_t iterations() const;
    void PauseTiming();
    void ResumeTiming();
    void SetItemsProcessed(int64_t items);
    void SetIterationTime(double seconds);
    void SkipWithError(const char* why);
    std::map<std::string, double> counters;
};

struct Measure {
    Measure* Arg(int64_t value);
    Measure* ArgsProduct(const std::vector<std::vector<int64_t>>& values);
    Measure* ArgNames(const std::vector<std::string>& names);
    Measure* Unit(TimeUnit unit);
    Measure* Iterations(int64_t count);
    Measure* UseManualTime();
    Measure* UseRealTime();
};
Measure* enter(void (*measure)(State&));

template <class T> void DoNotOptimize(const T& value);

}  // namespace benchmark

#define BENCHMARK(measure) [[maybe_unused]] static const auto* const measure##Entered = benchmark::enter(measure)
