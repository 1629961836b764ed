#pragma once
#include "features/character/reincarnation/messages.h"

namespace demo {

struct Reincarnations {
    static constexpr const char* saved = "reincarnation";
    Reincarnation now{};
};

}  // namespace demo
