// The bonfire in the camp of the adventurers (篝火): players who stand near it get experience every five seconds.
#include "Deeds.h"
#include "features/character/levels/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace bonfires {

using namespace demo;

// How much experience the player has got at the bonfire today.
struct Warmth {
    static constexpr const char* saved = "warmth";
    explicit Warmth(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, gained); }
    int32_t& gainedToday() {
        if (role.server.updateDay(day)) gained = 0;
        return gained;
    }

    Role& role;
    int32_t day = 0, gained = 0;
};

// The fields of the bonfire. They are in a base class of their own, because the class Thing needs them when it is
// created.
struct BonfireState {
    ToolFalls record;
};
class Bonfire : BonfireState, public Thing {
public:
    static constexpr int32_t cid = 18;
    static constexpr Cell place{25, 25};

    explicit Bonfire(int64_t id) : BonfireState{{id, place.x, place.y, cid, 1, 0, 0, 0}}, Thing(record) {}
    void enter(Role& viewer) const override { viewer.send(itemFell, record); }

    // Gives experience to the players near the fire, now and every five seconds from now on.
    void warm() {
        constexpr int64_t pause = 5000;
        constexpr int reach = 2, fromBonfire = 15;
        for (Player* player : scene->near<Player>(cell(), reach)) {
            Role& role = player->role;
            int32_t gain = table("paodian")[role.record.lvl].i("worship_exp");
            role.get<Warmth>().gainedToday() += gain;
            gainExp(role, gain, fromBonfire);
        }
        scene->server.after(pause, *this, [](Bonfire& fire) { fire.warm(); });
    }
};

// The first player who enters the camp lights the fire.
const OnDeed light([](Role& role, Deed deed, int32_t sceneId, int32_t) {
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Entered || sceneId != MAP_CAMP || !scene) return;
    bool isBurning = !scene->near<Bonfire>(Bonfire::place, 0).empty();
    if (!isBurning) scene->add<Bonfire>(role.server.newId()).warm();
});

// The client also uses this command to ask for temporary gifts, which this server doesn't have.
const OnCommand today(askBonfire, [](Role& role, int32_t, int32_t) { return role.get<Warmth>().gainedToday(); });

}  // namespace bonfires
