// Places that are open for some hours of the day only, and the sea of stars, where it is enough to be.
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
int32_t openLeft(const Server& server, int32_t scene) {
    Calendar now(server.now());
    return ::openLeft(scene, now.hours * 3600 + now.minutes * 60 + now.seconds);
}
const OnEachGate gates([](Role& role, int32_t scene) {
    if (hasHours(scene) && !openLeft(role.server, scene)) throw Refused{notOpen};
});
// Whoever is still there by then is led out.
void awaitClosing(Role& role, Scene& scene) {
    if (role.get<Player>().scene != &scene) return;
    if (int32_t left = openLeft(role.server, scene.id))
        role.server.after(left * int64_t{1000}, role, scene, awaitClosing);
    else bringHome(role);
}
const OnDeed stays([](Role& role, Deed deed, int32_t scene, int32_t) {
    if (deed == Deed::Entered && hasHours(scene)) awaitClosing(role, *role.get<Player>().scene);
});

int32_t seaLeft(const Server& server) { return activityLeft(server, table("activity")[10]); }
const OnGate sea(MAP_XINGCHEN, [](Role& role, int32_t) {
    if (!seaLeft(role.server)) throw Refused{notOpen};
});

int32_t rateAt(Cell cell) {
    constexpr int32_t rates[] = {1, 2, 4, 8};
    return rates[Spots::kindAt(table("activity_xcxl")[MAP_XINGCHEN]["range_pos"], cell)];
}

struct Bath {
    static constexpr bool passes = true;
    int64_t next = 0;  // by Server::now()
};
// Every few seconds, as long as he stays.
void bathe(Role& role);
void batheSoon(Role& role, int64_t soonest = 0) {
    int64_t now = role.server.now();
    role.server.after(std::max(role.get<Bath>().next - now, soonest), role, bathe);
}
void bathe(Role& role) {
    constexpr int64_t pause = 5000;
    constexpr int32_t bath = 16, expForLevel = 20, prestige = 9;
    Player& player = role.get<Player>();
    if (!player.scene || player.scene->id != MAP_XINGCHEN || !role.gate) return;
    role.get<Bath>().next = role.server.now() + pause;
    int32_t rate = rateAt(player.cell());
    gainExp(role, int64_t{role.record.lvl} * expForLevel * rate, bath);
    role.get<Bag>().give(prestige, rate);
    if (seaLeft(role.server)) batheSoon(role);
}

const OnDeed arrived([](Role& role, Deed deed, int32_t scene, int32_t) {
    constexpr int64_t undress = 3000;
    if (deed == Deed::Entered && scene == MAP_XINGCHEN) batheSoon(role, undress);
});

}  // namespace domains
