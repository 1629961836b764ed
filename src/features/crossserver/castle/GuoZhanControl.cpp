#include "features/crossserver/castle/GuoZhanControl.h"

#include "script/registry.h"

namespace {

struct LeagueTime {  // 502271
    int32_t openTime, unused;
    std::vector<int32_t> servers;
};
struct LeagueLevel {  // 502272
    int32_t id, lvl, exp;
};

}  // namespace

GuoZhanControl::GuoZhanControl() {
    reply<Always>(502271, [this](const LeagueTime& time) {
        openTime = time.openTime;
        servers.insert(servers.end(), time.servers.begin(), time.servers.end());
    });
    reply<Silent>(502270, [this](const GuoZhanTVKVO& owner) { tolvekvo = owner; });
    // The season's own answer, of which only the beginning matters here.
    reply(502269, [this](const Message& answer) {
        if (!answer.refused()) lianFuTime = Reader(answer.body).get<int32_t>();
    });
    reply(500529, [] {});
    reply(502272, [](const std::vector<LeagueLevel>&) {});
}

static const Controller<GuoZhanControl> guoZhanControl;
