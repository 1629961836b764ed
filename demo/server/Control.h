#pragma once
#include "platform/Socket.h"

#include <list>

namespace demo {

class Server;

// The port of whoever tests: a line is an order, and "ok" comes back when it has been carried out. "advance 16" moves
// the clock, after everything that had arrived until then was answered.
class Control {
public:
    Control(Server& server, int port) : server_(server), listener_(port) {}
    void step();
    int port() const { return listener_.port(); }
    void add(SocketWait& sockets) const;

private:
    std::string obey(std::string_view line);

    Server& server_;
    ServerSocket listener_;
    std::list<Socket> sockets_;
};

}  // namespace demo
