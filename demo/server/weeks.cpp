#include "base/report.h"
#include "Deeds.h"
#include "OnWeek.h"

namespace demo {

namespace weeks {

struct Week {
    static constexpr const char* saved = "week";
    int32_t number = 0;
};

const OnDeed somebodyIsThere([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered) beginWeek(role.server);
});

}  // namespace weeks

int32_t weekOf(const Server& server) { return (server.date() + 3) / 7; }

void beginWeek(Server& server) {
    int32_t now = weekOf(server), before = std::exchange(server.get<weeks::Week>().number, now);
    if (before && before != now)
        for (auto run : OnWeek::all()) guarded("a new week", [&] { run(server); });
}

}  // namespace demo
