#include "OnCommand.h"

using namespace demo;

namespace {

struct RealName {
    static constexpr const char* saved = "realname";
    explicit RealName(Role&) {}
    template <class S> void body(S& s) { s(awardTaken); }

    int32_t awardTaken = 0;
};

// Nobody's time is limited here.
const OnCommand report(100019, [](Role& role, const WallowReport& report) {
    auto& own = role.get<RealName>();
    if (report.userType && report.award) own.awardTaken = 1;
    return WallowState{0, 0, own.awardTaken};
});

}  // namespace
