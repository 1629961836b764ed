// A living player slowly regains life and mana by himself.
#include "Deeds.h"
#include "Fighter.h"
#include "Server.h"
#include "world/replication/messages.h"

namespace recovery {

using namespace demo;

constexpr int32_t pause = 3000;                    // milliseconds between two steps
constexpr int32_t manaChanged = 2;                 // the message valuesChanged reports this kind of change
constexpr int64_t lifeShare = 50, manaShare = 25;  // a step restores 1/50 of the full life and 1/25 of the mana

struct Recovery {
    static constexpr bool passes = true;
    bool isRunning = false;
};

// Restores a part of the player's life and mana. The function calls itself again after a pause, as long as the player
// is in a scene.
void recover(Role& role) {
    Player& player = role.get<Player>();
    PlayerRecord& record = role.record;
    role.get<Recovery>().isRunning = player.scene;
    if (!player.scene) return;
    role.server.after(pause, role, recover);
    if (record.hp <= 0) return;
    if (record.hp < record.maxhp) hurt(player, -(1 + record.maxhp / lifeShare), Hurt::Silent, player);
    if (record.mp >= record.maxmp) return;
    record.mp = static_cast<int32_t>(std::min<int64_t>(record.maxmp, record.mp + 1 + record.maxmp / manaShare));
    role.send(valuesChanged, record.id, manaChanged, 0, 0, record.mp);
}

const OnDeed came([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Entered && !role.get<Recovery>().isRunning) recover(role);
});

}  // namespace recovery
