#pragma once
#include "base/value.h"
#include "platform/Socket.h"

#include <list>

namespace demo {

class Server;

// Answers a page that isn't a file, with what becomes its JSON.
struct OnPage {
    using Answer = Value (*)(Server& server);
    OnPage(std::string_view path, Answer answer);
};

// The web server beside the game: the services that the client asks, and the files of the demo world.
class Web {
public:
    Web(Server& server, int port, std::string folder) : server_(server), listener_(port), folder_(std::move(folder)) {}
    void step();
    int port() const { return listener_.port(); }
    void add(SocketWait& sockets) const;

private:
    bool answer(Socket& socket);
    std::string page(std::string_view path) const;

    Server& server_;
    ServerSocket listener_;
    std::string folder_;
    std::list<Socket> sockets_;
};

}  // namespace demo
