// A fire burns in the camp, and whoever rests at it learns from the others' stories.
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

struct Warmth {
    static constexpr const char* saved = "warmth";
    explicit Warmth(Role& role) : role(role) {}
    template <class S> void body(S& s) { s(day, gained); }
    int32_t& today() {
        if (role.server.updateDay(day)) gained = 0;
        return gained;
    }

    Role& role;
    int32_t day = 0, gained = 0;
};

struct BonfireState {
    ToolFalls record;
};
class Bonfire : BonfireState, public Thing {
public:
    static constexpr int32_t cid = 18;
    static constexpr Cell place{25, 25};

    explicit Bonfire(int64_t id) : BonfireState{{id, place.x, place.y, cid, 1, 0, 0, 0}}, Thing(record) {}
    void enter(Role& viewer) const override { viewer.send(itemFell, record); }

    void warm() {
        constexpr int64_t pause = 5000;
        constexpr int reach = 2, source = 15;
        for (Player* player : scene->near<Player>(cell(), reach)) {
            int32_t gain = table("paodian")[player->role.record.lvl].i("worship_exp");
            player->role.get<Warmth>().today() += gain;
            gainExp(player->role, gain, source);
        }
        scene->server.after(pause, *this, [](Bonfire& fire) { fire.warm(); });
    }
};

const OnDeed came([](Role& role, Deed deed, int32_t id, int32_t) {
    auto scene = role.get<Player>().scene;
    if (deed != Deed::Entered || id != MAP_CAMP || !scene) return;
    if (scene->near<Bonfire>(Bonfire::place, 0).empty()) scene->add<Bonfire>(role.server.newId()).warm();
});

// The same command asks for gifts that are there for a while, of which there are none.
const OnCommand today(askBonfire, [](Role& role, int32_t, int32_t) { return role.get<Warmth>().today(); });

}  // namespace bonfires
