// Runs what happens once a week, such as sending rewards: see OnWeek.h.
#include "base/report.h"
#include "Deeds.h"
#include "OnWeek.h"

namespace demo {

namespace weeks {

// The week in which OnWeek has run last; 0 before the first time.
struct Week {
    static constexpr const char* saved = "week";
    int32_t number = 0;
};

const OnDeed somebodyIsThere([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered) beginWeek(role.server);
});

}  // namespace weeks

// The number of the present week. The server counts days from 1 January 1970, which was a Thursday. With three days
// more each week begins on Monday.
int32_t weekOf(const Server& server) { return (server.date() + 3) / 7; }

void beginWeek(Server& server) {
    int32_t week = weekOf(server);
    int32_t previousWeek = std::exchange(server.get<weeks::Week>().number, week);
    bool isNew = previousWeek && previousWeek != week;
    if (!isNew) return;
    for (auto run : OnWeek::all()) guarded("a new week", [&] { run(server); });
}

}  // namespace demo
