#pragma once
#include "base/owner.h"
#include "platform/HTTPParser.h"
#include "platform/Socket.h"

#include <fstream>
#include <list>

// Shows folders to browsers: lists them, and sends their files, also in parts. It changes nothing and never leaves its
// folders. Whoever owns it calls step() as often as it likes.
class HTTPServer : public Owner {
public:
    // Throws when the port can't be had.
    explicit HTTPServer(int port, ServerSocket::Reach reach = ServerSocket::ThisMachine) : listener_(port, reach) {}

    std::string webroot;
    std::chrono::steady_clock::duration patience = std::chrono::minutes(1);  // with who asks for nothing
    // Shows another folder below "/name/".
    void addFile(const std::string& name, const std::string& folder) { files_[name] = folder; }

    void step();
    int port() const { return listener_.port(); }
    void add(SocketWait& sockets) const;

protected:
    // What is no file: the JSON for this path.
    virtual std::optional<std::string> page(const HTTPRequest&) { return {}; }

private:
    struct Link {
        Socket socket;
        std::ifstream file;  // being sent
        size_t left = 0;     // of it
        size_t owed = 0;     // of all that he asked for
        std::chrono::steady_clock::time_point heard = std::chrono::steady_clock::now();
    };

    void answer(Link& link, const HTTPRequest& request);
    void sendFile(Link& link, const HTTPRequest& request, const std::string& path);
    void sendMore(Link& link);
    std::string find(const std::string& path) const;
    std::string listing(const std::string& path, const std::string& folder) const;

    ServerSocket listener_;
    std::map<std::string, std::string> files_;
    std::list<Link> links_;
    int parts_ = 0;  // of files that may still go out in this step
};
