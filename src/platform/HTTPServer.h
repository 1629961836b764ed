#pragma once
#include "base/owner.h"
#include "platform/HTTPParser.h"
#include "platform/Socket.h"

#include <fstream>
#include <list>

// A small web server that shows folders to browsers. It lists their files and sends them. It changes no file, and files
// outside these folders can't be read. The program has to call step() regularly.
class HTTPServer : public Owner {
public:
    // Throws an error if the port can't be opened.
    explicit HTTPServer(int port, ServerSocket::Reach reach = ServerSocket::ThisMachine) : listener_(port, reach) {}

    std::string webroot;  // the folder that is shown at "/"; may be empty
    // Connections that were idle for so long are closed.
    std::chrono::steady_clock::duration patience = std::chrono::minutes(1);
    // Shows another folder at "/name/".
    void addFile(const std::string& name, const std::string& folder) { files_[name] = folder; }

    // Accepts connections, answers requests, and sends parts of files. Never waits.
    void step();
    int port() const { return listener_.port(); }
    // Adds all sockets of the server, so that the caller can wait until there is something to do.
    void add(SocketWait& sockets) const;

protected:
    // Derived classes can answer a request with a JSON text. Nothing means that the path is a file.
    virtual std::optional<std::string> page(const HTTPRequest&) { return {}; }

private:
    struct Link {
        Socket socket;
        std::ifstream file;      // the file that is being sent
        size_t unreadBytes = 0;  // bytes of the file that weren't read and given to the socket yet
        size_t unsentBytes = 0;  // these and the bytes that wait in the socket, as of the last step
        std::chrono::steady_clock::time_point lastActive = std::chrono::steady_clock::now();
    };

    void serve(Link& link);
    void answer(Link& link, const HTTPRequest& request);
    void sendFile(Link& link, const HTTPRequest& request, const std::string& path);
    void sendMore(Link& link);
    std::string find(const std::string& path) const;
    std::string listing(const std::string& path, const std::string& folder) const;

    ServerSocket listener_;
    std::map<std::string, std::string> files_;
    std::list<Link> links_;
    int partsLeft_ = 0;  // how many parts of files may still be sent in this step
};
