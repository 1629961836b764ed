#include "platform/Socket.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <deque>
#include <map>
#include <stdexcept>
#include <thread>

struct Socket::Lookup {
    struct Address {
        sockaddr_storage bytes;
        socklen_t size;
    };
    void run(const std::string& host, int port, int flags);

    std::vector<Address> addresses;
    std::string error;
    std::atomic<bool> done = false;
};

void Socket::Lookup::run(const std::string& host, int port, int flags) {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_flags = flags | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    int failed = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found);
    if (failed) error = gai_strerror(failed);
    for (addrinfo* at = found; at; at = at->ai_next) {
        Address address{{}, at->ai_addrlen};
        std::memcpy(&address.bytes, at->ai_addr, at->ai_addrlen);
        addresses.push_back(address);
    }
    if (found) freeaddrinfo(found);
    done = !addresses.empty() || flags != AI_NUMERICHOST;
}

namespace {

constexpr size_t mostWaiting = 32u << 20;  // whoever takes so little of what is sent won't take the rest
constexpr size_t mostUntaken = 4u << 20;   // more than that waits on the wire

std::string reason(int error) { return std::strerror(error); }

// Ports of this same program, with those who came to them. Both ends of such a link stand in one thread and take turns,
// so it does without the network: what one has sent is there when the other looks.
std::map<int, std::deque<int>>& ownPorts() {
    static std::map<int, std::deque<int>> all;
    return all;
}

bool connectWithin(const sockaddr_storage& address, int& file) {
    const auto& to = reinterpret_cast<const sockaddr_in&>(address);
    auto own = ownPorts().find(ntohs(to.sin_port));
    int ends[2];
    if (to.sin_family != AF_INET || to.sin_addr.s_addr != htonl(INADDR_LOOPBACK) || own == ownPorts().end() ||
        socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, ends))
        return false;
    file = ends[0];
    own->second.push_back(ends[1]);
    return true;
}

bool wouldBlock() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

void sendAtOnce(int file) {
    int on = 1;
    setsockopt(file, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

}  // namespace

Socket::Socket(Socket&& other) noexcept { *this = std::move(other); }

Socket& Socket::operator=(Socket&& other) noexcept {
    if (this == &other) return *this;
    close();
    file_ = std::exchange(other.file_, -1);
    state_ = std::exchange(other.state_, Closed);
    finishing_ = other.finishing_;
    deadline_ = other.deadline_;
    tried_ = other.tried_;
    lookup_ = std::move(other.lookup_);
    in_ = std::move(other.in_);
    out_ = std::move(other.out_);
    error_ = std::move(other.error_);
    taken_ = std::exchange(other.taken_, 0);
    sent_ = std::exchange(other.sent_, 0);
    return *this;
}

Socket::~Socket() { close(); }

void Socket::connect(const std::string& host, int port, std::chrono::milliseconds timeout) {
    close();
    error_.clear();
    state_ = Connecting;
    deadline_ = std::chrono::steady_clock::now() + timeout;
    lookup_ = std::make_shared<Lookup>();
    lookup_->run(host, port, AI_NUMERICHOST);
    if (!lookup_->done)  // a name, and the server for names may take its time
        std::thread([lookup = lookup_, host, port] { lookup->run(host, port, 0); }).detach();
}

void Socket::close() {
    if (file_ >= 0) ::close(file_);
    file_ = -1;
    state_ = Closed;
    finishing_ = false;
    lookup_.reset();
    in_.clear();
    out_.clear();
    taken_ = sent_ = tried_ = 0;
}

// The other side still reads what is under way if this one only stops sending: closing at once could destroy it.
void Socket::finish() {
    if (state_ != Connected) return close();
    finishing_ = true;
    in_.clear();
    taken_ = 0;
    deadline_ = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    flush();
}

void Socket::fail(std::string why) {
    std::string untaken(received());
    close();
    in_ = std::move(untaken);
    error_ = std::move(why);
}

void Socket::poll() {
    if (state_ == Connecting) {
        if (file_ >= 0) finishConnecting();
        else if (lookup_->done) lookup_->addresses.empty() ? fail(lookup_->error) : tryNext();
    }
    if ((state_ == Connecting || finishing_) && std::chrono::steady_clock::now() > deadline_) fail("no answer");
    if (state_ == Connected) flush();
    if (state_ == Connected) receive();
}

void Socket::tryNext() {
    if (file_ >= 0) ::close(file_);
    const Lookup::Address& address = lookup_->addresses[tried_++];
    if (connectWithin(address.bytes, file_)) {
        state_ = Connected;
        return;
    }
    file_ = ::socket(address.bytes.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (file_ < 0) return fail(reason(errno));
    sendAtOnce(file_);
    if (::connect(file_, reinterpret_cast<const sockaddr*>(&address.bytes), address.size) == 0) state_ = Connected;
    else if (errno != EINPROGRESS) {
        if (tried_ == lookup_->addresses.size()) fail(reason(errno));
        else tryNext();
    }
}

void Socket::finishConnecting() {
    pollfd wanted{file_, POLLOUT, 0};
    if (::poll(&wanted, 1, 0) <= 0) return;
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(file_, SOL_SOCKET, SO_ERROR, &error, &size);
    if (!error) state_ = Connected;
    else if (tried_ < lookup_->addresses.size()) tryNext();
    else fail(reason(error));
}

void Socket::send(std::string_view bytes) {
    if (state_ != Connected || finishing_) return;
    // Whoever always has something to send would otherwise keep all that he ever sent.
    if (sent_ > out_.size() / 2) out_.erase(0, std::exchange(sent_, 0));
    out_.append(bytes);
    flush();
}

void Socket::flush() {
    while (sent_ < out_.size()) {
        ssize_t size = ::send(file_, out_.data() + sent_, out_.size() - sent_, MSG_NOSIGNAL);
        if (size < 0 && wouldBlock()) break;
        if (size < 0) return fail(reason(errno));
        sent_ += static_cast<size_t>(size);
    }
    if (sent_ == out_.size()) {
        out_.clear();
        sent_ = 0;
        if (finishing_) shutdown(file_, SHUT_WR);
    } else if (out_.size() - sent_ > mostWaiting) fail("the other side takes nothing");
}

void Socket::take(size_t bytes) {
    taken_ += bytes;
    if (taken_ == in_.size()) {
        in_.clear();
        taken_ = 0;
    }
}

void Socket::receive() {
    in_.erase(0, std::exchange(taken_, 0));
    char bytes[16384];
    for (size_t room = mostUntaken - std::min(in_.size(), mostUntaken); room;) {
        ssize_t size = recv(file_, bytes, std::min(sizeof bytes, room), 0);
        if (size < 0 && wouldBlock()) return;
        if (size <= 0) return finishing_ ? close() : fail(size ? reason(errno) : "closed by the other side");
        room -= static_cast<size_t>(size);
        if (!finishing_) in_.append(bytes, static_cast<size_t>(size));
    }
}

ServerSocket::ServerSocket(int port, Reach reach) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(reach == Network ? INADDR_ANY : INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(port));
    auto* bytes = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    int on = 1;
    file_ = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    setsockopt(file_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (bind(file_, bytes, size) || listen(file_, SOMAXCONN) || getsockname(file_, bytes, &size)) {
        std::string why = reason(errno);
        ::close(file_);
        throw std::runtime_error("Port " + std::to_string(port) + " can't be opened: " + why);
    }
    port_ = ntohs(address.sin_port);
    ownPorts()[port_];
}

ServerSocket::ServerSocket(ServerSocket&& other) noexcept : file_(std::exchange(other.file_, -1)), port_(other.port_) {}

ServerSocket::~ServerSocket() {
    if (file_ < 0) return;
    ::close(file_);
    auto own = ownPorts().extract(port_);
    for (int came : own.mapped()) ::close(came);
}

Socket ServerSocket::accept() {
    Socket socket;
    if (auto& came = ownPorts()[port_]; !came.empty()) {
        socket.file_ = came.front();
        came.pop_front();
    } else {
        socket.file_ = accept4(file_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket.file_ >= 0) sendAtOnce(socket.file_);
    }
    if (socket.file_ >= 0) socket.state_ = Socket::Connected;
    return socket;
}

void SocketWait::add(const Socket& socket) { files_.emplace_back(socket.file_, socket.sent_ < socket.out_.size()); }
void SocketWait::add(const ServerSocket& socket) { files_.emplace_back(socket.file_, false); }

void SocketWait::wait(std::chrono::milliseconds longest) {
    std::vector<pollfd> files;
    for (auto [file, sends] : files_) files.push_back({file, static_cast<short>(sends ? POLLIN | POLLOUT : POLLIN), 0});
    ::poll(files.data(), files.size(), static_cast<int>(longest.count()));
    files_.clear();
}
