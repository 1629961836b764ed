#pragma once
#include "Scene.h"
#include "world/replication/messages.h"

namespace demo {

// The data of a plant. They are in a base class, because the base class Thing refers to them and is created after it.
struct PlantState {
    ProduceEnters record;
};

// Something in a scene that players can gather: a herb, a vein of ore or a chest.
class Plant : PlantState, public Thing {
public:
    Plant(int64_t id, int32_t cid, Cell cell);
    void enter(Role& viewer) const override { viewer.send(plantCame, record); }
    // Stores and shows who is gathering the plant. An empty name means that the player has stopped.
    void gather(const Player& player, const std::string& name);

    using PlantState::record;
    int64_t gatherer = 0, since = 0;  // the player who is gathering it, or 0, and the time at which he has begun
    // `last` is the player who has begun to gather it last. `held` is the time since which he has been occupying the
    // plant, apart from short breaks.
    int64_t last = 0, held = 0;
};

}  // namespace demo
