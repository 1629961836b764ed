#pragma once
#include "Fighter.h"
#include "Scene.h"

// Lets the player kill the monsters of his scene for which `isChosen` is true, by default all of them.
inline void killAll(
    demo::Player& player, bool (*isChosen)(const demo::Monster&) = [](const demo::Monster&) { return true; }) {
    const auto things = player.scene->things;  // a copy: dead monsters disappear from the scene
    for (const auto& thing : things)
        if (auto* monster = thing->as<demo::Monster>(); monster && isChosen(*monster))
            demo::hurt(*monster, monster->hp, demo::Hurt::Plain, player);
}
inline bool isBoss(const demo::Monster& monster) { return monster.row.i("boss"); }
