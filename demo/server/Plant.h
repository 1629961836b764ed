#pragma once
#include "Scene.h"
#include "world/replication/messages.h"

namespace demo {

struct PlantState {
    ProduceEnters record;
};

// What can be gathered: a herb, or a vein of ore.
class Plant : PlantState, public Thing {
public:
    Plant(int64_t id, int32_t cid, Cell cell);
    void enter(Role& viewer) const override { viewer.send(plantCame, record); }
    // Everybody near reads who is busy with it. Without a name he has let it go.
    void gather(const Player& player, const std::string& name);

    using PlantState::record;
    int64_t gatherer = 0, since = 0;  // who is busy with it
    int64_t last = 0, held = 0;       // who took it up last, and since when he has gone back to it again and again
};

}  // namespace demo
