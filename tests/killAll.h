#pragma once
#include "Fighter.h"
#include "Scene.h"

// Monsters of his scene fall by his hand: all, or those that are meant.
inline void killAll(
    demo::Player& player, bool (*isMeant)(const demo::Monster&) = [](const demo::Monster&) { return true; }) {
    for (const auto& thing : std::vector(player.scene->things))
        if (auto* monster = thing->as<demo::Monster>(); monster && isMeant(*monster))
            demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
}
inline bool isBoss(const demo::Monster& monster) { return monster.row.i("boss"); }
