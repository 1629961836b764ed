// Scenes that are open only at some hours of the day, and the sea of stars (星辰戏浪), in which players get experience
// by bathing.
#include "Bag.h"
#include "base/calendar.h"
#include "Deeds.h"
#include "Excursion.h"
#include "gamedata/Definitions.h"
#include "gamedata/SceneHours.h"
#include "gamedata/Scenes.h"
#include "gamedata/Spots.h"
#include "Hours.h"
#include "OnCommand.h"
#include "OnGate.h"

namespace domains {

using namespace demo;

enum Refusal { notOpen = -3108 };

bool hasHours(int32_t scene) { return !table("scene")[scene]["open_time"].isNull(); }
// The seconds until the scene is closed, or 0 if it isn't open.
int32_t openLeft(const Server& server, int32_t scene) {
    Calendar now(server.now());
    int32_t secondOfDay = now.hours * 3600 + now.minutes * 60 + now.seconds;
    return ::openLeft(scene, secondOfDay);
}
const OnEachGate gates([](Role& role, int32_t scene) {
    if (hasHours(scene) && !openLeft(role.server, scene)) throw Refused{notOpen};
});
// Brings the player home if the scene is closed. Otherwise it sets a timer for the time when that will happen.
void leaveWhenClosed(Role& role, Scene& scene) {
    if (role.get<Player>().scene != &scene) return;
    int64_t secondsLeft = openLeft(role.server, scene.id);
    if (secondsLeft) role.server.after(secondsLeft * 1000, role, scene, leaveWhenClosed);
    else bringHome(role);
}
const OnDeed stays([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed == Deed::Entered && hasHours(scene)) leaveWhenClosed(role, *role.get<Player>().scene);
});

// The seconds until the sea of stars is closed, or 0 if it isn't open.
int32_t seaLeft(const Server& server) {
    constexpr int32_t bathing = 10;
    return activityLeft(server, table("activity")[bathing]);
}
const OnGate sea(MAP_XINGCHEN, [](Role& role, int32_t) {
    if (!seaLeft(role.server)) throw Refused{notOpen};
});

// The factor for the experience, which is higher on some spots of the sea.
int32_t factorAt(Cell cell) {
    constexpr int32_t factors[] = {1, 2, 4, 8};
    return factors[Spots::kindAt(table("activity_xcxl")[MAP_XINGCHEN]["range_pos"], cell)];
}

struct Bath {
    static constexpr bool passes = true;
    int64_t next = 0;  // when the player gets experience again, by Server::now()
};
void bathe(Role& role);
// Sets the timer that gives the player experience for bathing. It runs when his next experience is due, but not before
// `shortestPause` milliseconds.
void batheSoon(Role& role, int64_t shortestPause = 0) {
    int64_t untilNext = role.get<Bath>().next - role.server.now();
    role.server.after(std::max(untilNext, shortestPause), role, bathe);
}
// Gives experience and prestige to a player in the sea, every five seconds until he leaves or it is closed.
void bathe(Role& role) {
    constexpr int64_t pause = 5000;
    constexpr int32_t fromBath = 16, expPerLevel = 20, prestige = 9;
    Player& player = role.get<Player>();
    bool isInSea = player.scene && player.scene->id == MAP_XINGCHEN;
    if (!isInSea || !role.gate) return;
    role.get<Bath>().next = role.server.now() + pause;
    int32_t factor = factorAt(player.cell());
    gainExp(role, int64_t{role.record.lvl} * expPerLevel * factor, fromBath);
    role.get<Bag>().give(prestige, factor);
    if (seaLeft(role.server)) batheSoon(role);
}

const OnDeed arrived([](Role& role, Deed deed, int32_t scene, int32_t) {
    constexpr int64_t firstPause = 3000;
    if (deed == Deed::Entered && scene == MAP_XINGCHEN) batheSoon(role, firstPause);
});

}  // namespace domains
