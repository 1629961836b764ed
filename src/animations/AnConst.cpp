#include "animations/AnConst.h"

#include "gamedata/Definitions.h"
#include "script/Offer.h"

#include <array>

namespace {

// The default times for each AnConst::Action, see ActionTimer().
constexpr std::array<double, 15> times = {100, 100, 432, 150, 200, 88, 64, 75, 100, 110, 200, 300, 100, 50, 432};
constexpr std::array<double, 15> mountTimes = {300, 120, 150, 150, 200, 100, 64, 75, 100, 110, 200, 300, 60, 60, 60};

std::vector<double> packageTimes;  // times that a script has set; if there are any, they replace all others

double timeOf(std::span<const double> all, int action) {
    return action >= 0 && action < std::ssize(all) ? all[static_cast<size_t>(action)] : 0;
}

}  // namespace

// The game's table can contain other times than the default ones. Actions on a mount take as long as those on foot.
double AnConst::ActionTimer(int action) {
    if (!packageTimes.empty()) return timeOf(packageTimes, action);
    switch (action) {
        case STAND_M: return timeOf(times, STAND_M);
        case STAND_R: return ActionTimer(STAND);
        case RUN_RM: return ActionTimer(RUN);
        case STAND_RM16: return ActionTimer(STAND_M);
        case RUN_RM16: return ActionTimer(RUN_M);
        default: return table("fight_sundry")[10]["extra_1"][action].d(timeOf(times, action));
    }
}

double AnConst::MountsActionTimer(int action) { return timeOf(mountTimes, action); }

// Scripts read the times as lists: AnConst.ActionTimer[AnConst.RUN].
template <double (*time)(int)> static std::vector<double> timesOf() {
    std::vector<double> all;
    for (int action = AnConst::STAND; action <= AnConst::RUN_RM16; ++action) all.push_back(time(action));
    return all;
}
static const OfferAs timesForScripts[] = {{"AnConst.ActionTimer", Told{timesOf<&AnConst::ActionTimer>}},
                                          {"AnConst.ActionTimer=", [](std::vector<double> all) { packageTimes = all; }},
                                          {"AnConst.MountsActionTimer", Told{timesOf<&AnConst::MountsActionTimer>}}};
