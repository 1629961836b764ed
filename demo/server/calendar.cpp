#include "base/calendar.h"
#include "gamedata/DateUtil.h"
#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

// It is always the sixth day: what celebrates the opening still runs, and little has to be waited for.
constexpr int64_t age = 5 * 86400000LL;

const OnCommand calendar(100639, [](Role& role) {
    Calendar opened(role.server.now() - age);
    int32_t date = opened.year * 10000 + opened.month * 100 + opened.day;
    return OpenData{.opendate = date, .myday = date};
});

}  // namespace
