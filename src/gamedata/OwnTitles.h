#pragma once
#include "base/lists.h"
#include "base/owner.h"

#include <cstdint>

struct OwnTitle {
    int32_t id = 0;
    int32_t time = 0;  // when the player loses the title again, in seconds of the server's time
};

// All titles that the player owns, whether he wears them or not. When they change, the event "TitleChange" is sent.
struct OwnTitles : Owner {
    std::vector<OwnTitle> all;
    bool has(int32_t id) const {
        return any(all, [&](const OwnTitle& title) { return title.id == id; });
    }
};
