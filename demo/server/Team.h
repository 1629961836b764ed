#pragma once
#include "features/social/team/messages.h"
#include "Role.h"

namespace demo {

// A team of players. Its id is that of its leader, who is the first member.
struct Team {
    std::vector<int64_t> members, applicants;
    TeamAims aims{};

    // The team of a player. Null if he is in none.
    static std::shared_ptr<Team> of(Role& role);
    // Removes the player from his team.
    static void leave(Role& role);
    // Sends the player's present life and level to the other members of his team, whose clients list them.
    static void show(Role& role);
};

// Whether `role` gets no requests from `other`, because he is on the blacklist or has asked too often.
bool blocks(Role& role, const Role& other);
// Whether the player has exchanged private messages with the player `id` since he logged in.
bool whispersWith(Role& role, int64_t id);

}  // namespace demo
