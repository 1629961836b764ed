#pragma once
#include "base/owner.h"
#include "world/notices/messages.h"

// Whom the town honours. A package's panel shows them.
struct Statues : Owner {
    std::vector<Statue> diaoxiangArr;
};
