/*
 * Looks up by its code how long an action lasts, with one table for the usual case and one for
 * mounts.
 */
#include "world/entities/AnConst.h"

#include <array>
#include <cstddef>

namespace {

// By action code. Runs are the time of a whole cycle.
constexpr std::array<double, 21> times = {100, 100, 432, 150, 200, 88, 64,  75,  100, 110, 200,
                                          300, 100, 50,  432, 100, 0,  432, 100, 0,   432};
constexpr std::array<double, 15> mountTimes = {300, 120, 150, 150, 200, 100, 64, 75, 100, 110, 200, 300, 60, 60, 60};

// A code outside the table gives 0: 15 gives 100 from times, but 0 from mountTimes, which ends at
// 14.
template <size_t N> double timeOf(const std::array<double, N>& all, int action) {
    return action >= 0 && action < static_cast<int>(N) ? all[static_cast<size_t>(action)] : 0;
}

}  // namespace

double AnConst::ActionTimer(int action) { return timeOf(times, action); }
double AnConst::MountsActionTimer(int action) { return timeOf(mountTimes, action); }
