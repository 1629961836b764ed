#include "Bag.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"

using namespace demo;

namespace {

struct RealName {
    static constexpr const char* saved = "realname";
    int32_t awardTaken = 0;
};

// Nobody's time is limited here, but who gives his real name gets the award, once.
const OnCommand report(100019, [](Role& role, const WallowReport& report) {
    auto& own = role.get<RealName>();
    if (report.userType && report.award && !std::exchange(own.awardTaken, 1)) {
        const Value& award = table("fangchenmi");
        int i = 0;
        for (const Value& item : award["award_item"].items())
            role.get<Bag>().add(item.i(), award["award_num"][i++].i(), Came::Reward);
    }
    return WallowState{0, 0, own.awardTaken};
});

}  // namespace
