#pragma once
#include "base/Rows.h"
#include "base/value.h"
#include "platform/HTTPServer.h"

#include <deque>
#include <functional>

namespace demo {

class Server;

// Answers a page that isn't a file, with what becomes its JSON. The query is an object of the fields in the address.
struct OnPage : Rows<OnPage, std::string_view, std::function<Value(Server& server, const Value& query)>> {
    using Rows::Rows;
    OnPage(std::string_view path, Value (*answer)(Server& server),
           std::source_location at = std::source_location::current())
        : Rows(
              path, [answer](Server& server, const Value&) { return answer(server); }, at) {}
};

// The web server beside the game: the services that the client asks, and the files of the demo world.
class Web : public HTTPServer {
public:
    Web(Server& server, int port, const std::string& folder) : HTTPServer(port), server_(server) { webroot = folder; }

private:
    std::optional<std::string> page(const HTTPRequest& request) override;

    struct Voice {  // a message that a player spoke
        std::string path, sound;
    };

    Server& server_;
    std::deque<Voice> voices_;  // the latest one first
};

}  // namespace demo
