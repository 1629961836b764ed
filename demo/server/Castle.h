#pragma once
#include <cstdint>

namespace demo {

class Server;

// The id of the player whose guild holds the castle. 0 if no guild holds it.
int64_t lordOfCastle(Server& server);

}  // namespace demo
