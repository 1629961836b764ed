#include "base/calendar.h"
#include "gamedata/DateUtil.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "Server.h"

using namespace demo;

namespace {

OpenData dates(const Server& server) {
    Calendar opened(server.now() - (server.day - 1) * 86400000LL);
    int32_t date = opened.year * 10000 + opened.month * 100 + opened.day;
    return {.opendate = date, .myday = date};
}

const OnCommand calendar(100639, [](Role& role) { return dates(role.server); });

const OnOrder day("day", [](Role& role, const OnOrder::Numbers& numbers) {
    role.server.day = std::max(1, numbers[0]);
    role.send(500639, dates(role.server));
});

}  // namespace
