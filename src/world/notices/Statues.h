#pragma once
#include "base/owner.h"
#include "world/notices/messages.h"

// The players whose statues stand in the town. Only scripts read them, for a window of theirs.
struct Statues : Owner {
    std::vector<Statue> diaoxiangArr;
};
