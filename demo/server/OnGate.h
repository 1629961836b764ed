#pragma once
#include "base/Rows.h"
#include "Scene.h"

namespace demo {

// The condition for entering a scene. The function throws Refused{} if the player may not enter:
//   const OnGate siege(42002, [](Role& role, int32_t) { ... });
struct OnGate : Rows<OnGate, int32_t, void (*)(Role& role, int32_t scene)> {
    using Rows::Rows;
};

// Conditions that are checked for every scene, such as those in the scene's row of the table.
struct OnEachGate : ManyRows<OnEachGate, void (*)(Role& role, int32_t scene)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
