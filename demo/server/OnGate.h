#pragma once
#include "Scene.h"

namespace demo {

// Whoever guards a scene enters himself at the end of his file. He throws Refused for who may not come in:
//   const OnGate siege(42002, [](Role& role, int32_t) { ... });
struct OnGate {
    using Check = void (*)(Role& role, int32_t scene);
    OnGate(int32_t scene, Check check) { all()[scene] = check; }
    static std::map<int32_t, Check>& all() {
        static std::map<int32_t, Check> all;
        return all;
    }
};

}  // namespace demo
