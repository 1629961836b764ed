#pragma once
#include "base/Rows.h"
#include "Scene.h"

namespace demo {

// Whoever guards a scene enters himself at the end of his file. He throws Refused for who may not come in:
//   const OnGate siege(42002, [](Role& role, int32_t) { ... });
struct OnGate : Rows<OnGate, int32_t, void (*)(Role& role, int32_t scene)> {
    using Rows::Rows;
};

// The same for whoever guards them all, by what their rows say.
struct OnEachGate : ManyRows<OnEachGate, void (*)(Role& role, int32_t scene)> {
    using ManyRows::ManyRows;
};

}  // namespace demo
