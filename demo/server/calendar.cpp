// Tells the client how old the server is. Many activities depend on that.
#include "base/calendar.h"
#include "gamedata/DateUtil.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "Server.h"
#include "session/events.h"

namespace calendar {

using namespace demo;

// Returns the dates on which the server was opened and merged, as numbers such as 20260131.
OpenData dates(const Server& server) {
    constexpr int64_t dayMilliseconds = 86400000;
    auto firstDate = [&](int32_t dayNumber) {
        Calendar date(server.now() - (dayNumber - 1) * dayMilliseconds);
        return date.year * 10000 + date.month * 100 + date.day;
    };
    OpenData dates{.opendate = firstDate(server.day()), .myday = firstDate(server.day())};
    if (server.mergeDay()) dates.hedate = firstDate(server.mergeDay());
    return dates;
}

const OnCommand calendar(Events::s_opendtimenums, [](Role& role) { return dates(role.server); });

// The chat command "@day 30" for testers makes today the 30th day since the opening.
const OnOrder day("day", [](Role& role, const OnOrder::Numbers& numbers) {
    role.server.setDay(std::max(1, numbers[0]));
    role.send(Events::s_opendtimenums, dates(role.server));
    tellActivities(role);
});

}  // namespace calendar
