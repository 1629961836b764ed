#pragma once
#include "platform/Socket.h"

#include <list>

namespace demo {

class Server;

// A port through which tests control the server. Each line is an order, and the answer is "ok" as soon as it has been
// carried out. For example, "advance 16" moves the clock by 16 milliseconds, after the server has answered all commands
// that had arrived before.
class Control {
public:
    Control(Server& server, int port) : server_(server), listener_(port) {}
    void step();
    int port() const { return listener_.port(); }
    void add(SocketWait& sockets) const;

private:
    void answerLines(Socket& socket);
    std::string obey(std::string_view line);  // the answer

    Server& server_;
    ServerSocket listener_;
    std::list<Socket> sockets_;
};

}  // namespace demo
