// Some grounds let everybody in for so long a day only.
#include "Deeds.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "Server.h"

namespace stays {

using namespace demo;

struct Stays {
    static constexpr const char* saved = "stays";
    template <class S> void body(S& s) { s(day, spent); }

    int32_t day = 0;
    std::map<int32_t, int32_t> spent;  // seconds of that day, by the scene
    int32_t scene = 0, since = 0;      // where he is now, when his time there runs
};

void tell(Role& role, int32_t left) {
    constexpr int32_t times = 14;  // what the push 800004 is about
    role.send(800004, role.record.id, times, 0, left);
}

int32_t mostIn(int32_t scene) { return table("scene")[scene].i("stay"); }

// He may have come anew meanwhile: what counts is how long he was there in all.
void leave(Role& role) {
    Stays& stays = role.get<Stays>();
    if (!stays.scene || !role.get<Player>().scene) return;
    int32_t spent = stays.spent[stays.scene] + role.server.seconds() - stays.since;
    if (spent >= mostIn(stays.scene)) role.get<Player>().travel(MAP_CAMP, {29, 22});
}

const OnDeed came([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered && deed != Deed::Lost) return;
    Stays& stays = role.get<Stays>();
    int32_t now = role.server.seconds(), most = deed == Deed::Entered ? mostIn(scene) : 0;
    if (std::exchange(stays.day, role.server.date()) != role.server.date()) stays.spent.clear();
    if (stays.scene) stays.spent[stays.scene] += now - stays.since, tell(role, 0);
    stays.scene = most ? scene : 0, stays.since = now;
    if (!most) return;
    int32_t left = std::max(most - stays.spent[scene], 1);
    tell(role, left);
    role.server.after(int64_t{left} * 1000, role.get<Player>().weak_from_this(), [role = &role] { leave(*role); });
});

}  // namespace stays
