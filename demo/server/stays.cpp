// Scenes with a time limit: a player can be there only for some time each day. After it he is taken to the camp.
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

    // Adds the time up to now. The time before midnight belongs to the previous day, which is forgotten.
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
    int32_t scene = 0;                 // the scene with a time limit in which the player is now; 0 for none
    int32_t since = 0;                 // the second up to which his time there was added
};

// Shows the player how many seconds he can still stay; 0 hides it.
void tellTimeLeft(Role& role, int32_t secondsLeft) {
    constexpr int32_t timeLeftChanged = 14;  // the message appearanceChanged reports this kind of change
    role.send(appearanceChanged, role.record.id, timeLeftChanged, 0, secondsLeft);
}

// How many seconds a day a player can stay in the scene; 0 for no limit.
int32_t longestStayIn(int32_t scene) { return table("scene")[scene].i("stay"); }

// Takes the player to the camp when his time is over.
void awaitEnd(Role& role) {
    Stays& stays = role.get<Stays>();
    int32_t secondsLeft = std::max(longestStayIn(stays.scene) - stays.spent[stays.scene], 0);
    tellTimeLeft(role, secondsLeft);
    // The timer checks again how long he has been there, because a new day may have begun in the meantime.
    role.server.after(int64_t{secondsLeft} * 1000, role, [](Role& role) {
        Stays& stays = role.get<Stays>();
        if (!stays.scene || !role.get<Player>().scene) return;
        stays.count(role.server);
        if (stays.spent[stays.scene] < longestStayIn(stays.scene)) awaitEnd(role);
        else role.get<Player>().travel(MAP_CAMP, {29, 22});
    });
}

const OnEachGate timeLimit([](Role& role, int32_t scene) {
    constexpr int32_t noTimeLeftToday = -2107;
    Stays& stays = role.get<Stays>();
    stays.count(role.server);
    int32_t limit = longestStayIn(scene);
    if (limit && stays.spent[scene] >= limit) throw Refused{noTimeLeftToday};
});

const OnDeed came([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed != Deed::Entered && deed != Deed::Lost) return;
    Stays& stays = role.get<Stays>();
    stays.count(role.server);
    if (stays.scene) tellTimeLeft(role, 0);
    stays.scene = deed == Deed::Entered && longestStayIn(scene) ? scene : 0;
    if (stays.scene) awaitEnd(role);
});

}  // namespace stays
