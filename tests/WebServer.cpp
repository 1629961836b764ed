/*
 * Answers HTTP requests on the loopback interface with texts from a callback. One thread accepts
 * connections and starts a further thread for each, which collects bytes until a request is
 * complete and then sends the callback's reply. The callback runs on these threads, so calls for
 * different connections can overlap. The destructor ends the accepting thread first, then the
 * others.
 */
#include "WebServer.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// Whether the head has arrived, and as many bytes of the body as its Content-Length announces.
bool isComplete(const std::string& request) {
    constexpr std::string_view headEnd = "\r\n\r\n", lengthField = "Content-Length: ";
    size_t headSize = request.find(headEnd), lengthAt = request.find(lengthField);
    if (headSize == request.npos) return false;
    // Without the field, lengthAt is npos, so there is no body; a match behind the head doesn't
    // count either.
    bool hasBody = lengthAt < headSize;
    size_t bodySize = hasBody ? std::stoul(request.substr(lengthAt + lengthField.size())) : 0;
    // With headSize 50 and a length of 7, 50 + 4 + 7 = 61 bytes are needed.
    return request.size() >= headSize + headEnd.size() + bodySize;
}

}  // namespace

WebServer::WebServer(std::function<std::string(const std::string&)> answer) : answer_(std::move(answer)) {
    listener_ = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    // The port is still 0, so the system picks a free one, which getsockname() then reads.
    bind(listener_, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    listen(listener_, 16);
    accepting_ = std::thread([this] { accept(); });
}

WebServer::~WebServer() {
    shutdown(listener_, SHUT_RDWR);
    // After this join nothing is added to connections_ and threads_, so the loops below can walk
    // them.
    accepting_.join();
    for (int connection : connections_) shutdown(connection, SHUT_RDWR);  // ends the threads, which wait in recv()
    for (std::thread& thread : threads_) thread.join();
    // Closed only after the joins, so that no thread uses a descriptor number that has been given
    // away again.
    for (int connection : connections_) close(connection);
    close(listener_);
}

void WebServer::accept() {
    while (true) {
        int connection = ::accept(listener_, nullptr, nullptr);
        if (connection < 0) break;
        connections_.push_back(connection);
        threads_.emplace_back([this, connection] { serve(connection); });
    }
}

// Answers the requests of one connection until it is closed.
void WebServer::serve(int connection) {
    char bytes[16384];
    std::string request;
    while (true) {
        ssize_t received = recv(connection, bytes, sizeof bytes, 0);
        if (received <= 0) break;
        request.append(bytes, static_cast<size_t>(received));
        if (!isComplete(request)) continue;
        std::string reply = answer_(request);
        request.clear();
        if (reply.empty()) continue;  // the test wants to see what happens without an answer
        // MSG_NOSIGNAL: if the client has gone, send() fails instead of raising SIGPIPE, which
        // would end the process.
        send(connection, reply.data(), reply.size(), MSG_NOSIGNAL);
        // The next recv() then returns 0 and ends the loop; the destructor closes the descriptor.
        if (reply.find("Connection: close") != reply.npos) shutdown(connection, SHUT_RDWR);
    }
}

std::string WebServer::address(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(port_) + path;
}

std::string WebServer::reply(const std::string& body, const std::string& status) {
    return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}
