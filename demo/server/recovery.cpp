// Whoever lives regains life and mana by himself, slowly.
#include "Deeds.h"
#include "Fighter.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace recovery {

using namespace demo;

constexpr int32_t pause = 3000, manaChanged = 2;
constexpr int64_t lifeShare = 50, manaShare = 25;

struct Breath {
    static constexpr bool passes = true;
    bool isDrawn = false;
};

void breathe(Role& role) {
    Player& player = role.get<Player>();
    PlayerRecord& record = role.record;
    role.get<Breath>().isDrawn = player.scene;
    if (!player.scene) return;
    role.server.after(pause, role, breathe);
    if (record.hp <= 0) return;
    if (record.hp < record.maxhp) hurt(player, -(1 + record.maxhp / lifeShare), Hurt::Silent, player);
    if (record.mp >= record.maxmp) return;
    record.mp = static_cast<int32_t>(std::min<int64_t>(record.maxmp, record.mp + 1 + record.maxmp / manaShare));
    role.send(valuesChanged, record.id, manaChanged, 0, 0, record.mp);
}

const OnDeed came([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered && !role.get<Breath>().isDrawn) breathe(role);
});

}  // namespace recovery
