// Some grounds let everybody in for so long a day only.
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "OnGate.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace stays {

using namespace demo;

struct Stays {
    static constexpr const char* saved = "stays";
    template <class S> void body(S& s) { s(day, spent); }

    // Up to now. What he was there for before midnight belongs to another day.
    void count(const Server& server) {
        int32_t now = server.seconds(), today = server.date();
        if (day != today) {
            day = today;
            spent.clear();
            since = std::max(since, Server::startOf(today));
        }
        if (scene) spent[scene] += now - since;
        since = now;
    }

    int32_t day = 0;
    std::map<int32_t, int32_t> spent;  // seconds of that day, by the scene
    int32_t scene = 0, since = 0;      // where he is now, when his time there runs
};

void tell(Role& role, int32_t left) {
    constexpr int32_t times = 14;  // what the push appearanceChanged is about
    role.send(appearanceChanged, role.record.id, times, 0, left);
}

int32_t mostIn(int32_t scene) { return table("scene")[scene].i("stay"); }

void awaitEnd(Role& role) {
    Stays& stays = role.get<Stays>();
    int32_t left = std::max(mostIn(stays.scene) - stays.spent[stays.scene], 0);
    tell(role, left);
    // A new day may have begun by then.
    role.server.after(int64_t{left} * 1000, role, [](Role& role) {
        Stays& stays = role.get<Stays>();
        if (!stays.scene || !role.get<Player>().scene) return;
        stays.count(role.server);
        if (stays.spent[stays.scene] < mostIn(stays.scene)) awaitEnd(role);
        else role.get<Player>().travel(MAP_CAMP, {29, 22});
    });
}

const OnEachGate hasTime([](Role& role, int32_t scene) {
    constexpr int32_t noneLeft = -2107;
    Stays& stays = role.get<Stays>();
    stays.count(role.server);
    if (mostIn(scene) && stays.spent[scene] >= mostIn(scene)) throw Refused{noneLeft};
});

const OnDeed came([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered && deed != Deed::Lost) return;
    Stays& stays = role.get<Stays>();
    stays.count(role.server);
    if (stays.scene) tell(role, 0);
    stays.scene = deed == Deed::Entered && mostIn(scene) ? scene : 0;
    if (stays.scene) awaitEnd(role);
});

}  // namespace stays
