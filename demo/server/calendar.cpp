#include "base/calendar.h"
#include "gamedata/DateUtil.h"
#include "OnActivity.h"
#include "OnCommand.h"
#include "OnOrder.h"
#include "Server.h"
#include "session/events.h"

namespace calendar {

using namespace demo;

OpenData dates(const Server& server) {
    auto date = [&](int32_t day) {
        Calendar then(server.now() - (day - 1) * 86400000LL);
        return then.year * 10000 + then.month * 100 + then.day;
    };
    OpenData dates{.opendate = date(server.day()), .myday = date(server.day())};
    if (server.mergeDay()) dates.hedate = date(server.mergeDay());
    return dates;
}

const OnCommand calendar(Events::s_opendtimenums, [](Role& role) { return dates(role.server); });

const OnOrder day("day", [](Role& role, const OnOrder::Numbers& numbers) {
    role.server.setDay(std::max(1, numbers[0]));
    role.send(Events::s_opendtimenums, dates(role.server));
    tellActivities(role);
});

}  // namespace calendar
