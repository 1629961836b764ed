#include "Web.h"

#include "base/files.h"
#include "base/number.h"
#include "base/text.h"
#include "Server.h"

namespace demo {

namespace {

constexpr size_t longestHead = 64u << 10, longestBody = 2u << 20;

std::map<std::string_view, OnPage::Answer>& pages() {
    static std::map<std::string_view, OnPage::Answer> all;
    return all;
}

std::string reply(std::string_view status, std::string_view type, std::string_view body) {
    std::string text = "HTTP/1.1 ";
    text.append(status).append("\r\nContent-Type: ").append(type);
    text.append("\r\nContent-Length: ").append(std::to_string(body.size())).append("\r\n\r\n");
    return text.append(body);
}

size_t bodySize(std::string_view head) {
    std::string lower = toLower(head);
    size_t at = lower.find("\r\ncontent-length:");
    return at == lower.npos ? 0 : static_cast<size_t>(std::max(0, toInt(toNumber(trim(lower.substr(at + 17))))));
}

std::string decoded(std::string_view path) {
    std::string text;
    for (size_t i = 0; i < path.size(); ++i) {
        bool coded = path[i] == '%' && i + 2 < path.size();
        text += coded ? static_cast<char>(toInt(toNumber("0x" + std::string(path.substr(i + 1, 2))))) : path[i];
        if (coded) i += 2;
    }
    return text;
}

}  // namespace

OnPage::OnPage(std::string_view path, Answer answer) { pages()[path] = answer; }

void Web::step() {
    while (true) {
        Socket came = listener_.accept();
        if (came.state() == Socket::Closed) break;
        sockets_.push_back(std::move(came));
    }
    for (Socket& socket : sockets_) {
        socket.poll();
        while (answer(socket))
            ;
    }
    sockets_.remove_if([](const Socket& socket) { return socket.state() == Socket::Closed; });
}

// One request, if it has come whole.
bool Web::answer(Socket& socket) {
    std::string_view arrived = socket.received();
    size_t end = arrived.find("\r\n\r\n");
    if (end == arrived.npos) {
        if (arrived.size() > longestHead) socket.close();
        return false;
    }
    std::string_view head = arrived.substr(0, end);
    size_t size = end + 4 + bodySize(head);
    if (size > longestBody) socket.close();
    if (arrived.size() < size) return false;
    auto words = split(head.substr(0, head.find('\r')), ' ');
    std::string answer = page(words.size() > 1 ? words[1] : "");
    socket.take(size);
    socket.send(answer);
    return true;
}

std::string Web::page(std::string_view path) const {
    path = path.substr(0, path.find('?'));
    if (path.starts_with('/')) path.remove_prefix(1);
    if (auto known = pages().find(path); known != pages().end())
        return reply("200 OK", "application/json", toJson(known->second(server_)));
    auto file = folder_.empty() ? std::nullopt : safeJoin(folder_, decoded(path));
    auto bytes = file ? readFile(*file) : std::nullopt;
    return bytes ? reply("200 OK", "application/octet-stream", *bytes) : reply("404 Not Found", "text/plain", "");
}

void Web::add(SocketWait& sockets) const {
    sockets.add(listener_);
    for (const Socket& socket : sockets_) sockets.add(socket);
}

}  // namespace demo
