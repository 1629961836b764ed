#include "features/bosses/messages.h"
#include "gamedata/Definitions.h"
#include "OnCommand.h"
#include "Scene.h"
#include "Server.h"

using namespace demo;

namespace {

const OnCommand lives(100194, [](Role& role, int32_t kind) {
    BossLives lives{kind, {}};
    if (kind != BossLives::Ordinary) return lives;
    for (const auto& [id, row] : table("scene_elite").fields()) {
        BossLife boss{id.i(), {}};
        for (const Value& place : row["scene"].items())
            if (auto scene = role.server.world.scene(place.i()))
                boss.arr.push_back({scene->id, scene->bossesBack[boss.id]});
        if (!boss.arr.empty()) lives.bosses.push_back(boss);
    }
    return lives;
});

}  // namespace
