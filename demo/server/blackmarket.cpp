// A merchant who comes on some days of the week, with news.
#include "base/calendar.h"
#include "features/tasks/exchange/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Server.h"

using namespace demo;

namespace {

const OnCommand news(100641, [](Role& role) {
    int32_t today = Calendar(role.server.now()).weekDay;
    const Value& row = table("heishi")[today];
    BlackMarket offer{row.isNull() ? 0 : today + 1};
    for (const Value& line : row["news"].items()) offer.arr.push_back(line.s());
    return offer;
});

}  // namespace
