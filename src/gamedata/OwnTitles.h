#pragma once
#include "base/lists.h"
#include "base/owner.h"

#include <cstdint>

struct OwnTitle {
    int32_t id = 0, time = 0;  // until when he has it
};

// The titles that the player has, worn or not. "TitleChange" is raised when there are others.
struct OwnTitles : Owner {
    std::vector<OwnTitle> all;
    bool has(int32_t id) const {
        return any(all, [&](const OwnTitle& title) { return title.id == id; });
    }
};
