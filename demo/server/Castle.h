#pragma once
#include <cstdint>

namespace demo {

class Server;

// Who leads the guild that holds the castle; 0 for nobody.
int64_t lordOfCastle(Server& server);

}  // namespace demo
