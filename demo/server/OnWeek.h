#pragma once
#include "base/Rows.h"
#include "Server.h"

namespace demo {

// Called once a week, on Monday or as soon as a player is in the game after that. The functions pay weekly rewards and
// reset weekly counters.
struct OnWeek : ManyRows<OnWeek, void (*)(Server& server)> {
    using ManyRows::ManyRows;
};

int32_t weekOf(const Server& server);  // the number of the present week
// Calls the functions in OnWeek if a new week has begun. Usually this happens when a player enters a scene. Code that
// needs the new week earlier calls it itself.
void beginWeek(Server& server);

}  // namespace demo
