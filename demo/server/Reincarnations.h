#pragma once
#include "features/character/reincarnation/messages.h"

namespace demo {

// A character's progress in reincarnation (轮回).
struct Reincarnations {
    static constexpr const char* saved = "reincarnation";
    Reincarnation now{};
};

}  // namespace demo
