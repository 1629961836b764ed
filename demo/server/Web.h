#pragma once
#include "base/Rows.h"
#include "base/value.h"
#include "platform/HTTPServer.h"

#include <deque>
#include <functional>

namespace demo {

class Server;

// Answers requests to the web server for a page that isn't a file. The key is the path. The function returns a value
// that is sent as JSON, and `query` contains the fields of the address.
struct OnPage : Rows<OnPage, std::string_view, std::function<Value(Server& server, const Value& query)>> {
    using Rows::Rows;
    OnPage(std::string_view path, Value (*answer)(Server& server),
           std::source_location at = std::source_location::current())
        : Rows(
              path, [answer](Server& server, const Value&) { return answer(server); }, at) {}
};

// The web server of the game. It answers the services that the client asks, such as the list of servers, and sends the
// files of the demo world.
class Web : public HTTPServer {
public:
    Web(Server& server, int port, const std::string& folder) : HTTPServer(port), server_(server) { webroot = folder; }

private:
    std::optional<std::string> page(const HTTPRequest& request) override;
    std::optional<std::string> voice(const HTTPRequest& request);

    struct Voice {  // a spoken message of a player
        std::string path, sound;
    };

    Server& server_;
    std::deque<Voice> voices_;  // the latest one first
};

}  // namespace demo
