#pragma once
#include "features/social/team/messages.h"
#include "Role.h"

namespace demo {

// Characters who play together. A team is known by the id of its leader, who stands first.
struct Team {
    std::vector<int64_t> members, applicants;
    TeamAims aims{};

    // Of a role; nothing when he has none.
    static std::shared_ptr<Team> of(Role& role);
    static void leave(Role& role);
    // Wherever the others are, their lists say how he is now.
    static void show(Role& role);
};

// Nobody on his blacklist can ask him for anything, nor who asks again and again.
bool blocks(Role& role, const Role& other);
bool whispersWith(Role& role, int64_t id);  // or has, since he came

}  // namespace demo
